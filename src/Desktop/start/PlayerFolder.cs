using System.Diagnostics;
using System.Runtime.CompilerServices;
using Engine;
using OutGame.Auth;

/// <summary>
/// Where the player's data lies. Only one game at a time may use it: when a second one closed, its older state would
/// overwrite all that was played in the first.
/// </summary>
sealed class PlayerFolder : IDisposable
{
    /// <summary>
    /// Each <see cref="GameName.Id"/> that the game has had, the newest last. Players may still have their saves under
    /// any of them.
    /// </summary>
    public static IReadOnlyList<string> Names { get; } = ["game", "ten-lamps-down"];

    readonly bool _isThrownAway;
    readonly FileStream? _claim;

    public PlayerFolder(Options options)
    {
        // A demo has to show the same each time, and must not touch the player's own save.
        _isThrownAway = options is { Data: null, Demo: not null };
        Place = _isThrownAway
            ? Directory.CreateTempSubdirectory($"{GameName.Id}-demo-").FullName
            : options.Data ?? (Home is "" ? "" : In(Home));
        try
        {
            Files = Place is "" ? new NoFiles("there is no folder for it") : new FolderFiles(Place);
        }
        catch (Exception problem)
            when (problem is IOException or UnauthorizedAccessException or ArgumentException or NotSupportedException)
        {
            Files = new NoFiles(problem.Message);
        }
        Save = new LocalSaveWriter(Files, SaveLoadDataManager.FileName);
        // Where nothing can be written, the game can still be played, and says that it isn't saved.
        _claim = Files is NoFiles ? null : Claim(Place);
        // Only after the claim, since a game that runs there may just be writing these files.
        CloseToOthers();
        EnsureReadable();
    }

    public string Place { get; }
    public IFiles Files { get; }
    public LocalSaveWriter Save { get; }

    public void Dispose()
    {
        _claim?.Dispose();
        if (_isThrownAway)
            Directory.Delete(Place, recursive: true);
    }

    /// <summary>Where programs keep their data. Empty where the player has no home.</summary>
    public static string Home =>
        Environment.GetFolderPath(
            Environment.SpecialFolder.LocalApplicationData,
            Environment.SpecialFolderOption.DoNotVerify
        );

    /// <summary>Where the player's data lies now, perhaps under an earlier name of the game.</summary>
    public static string Find(string home)
    {
        string folder = Path.Combine(home, GameName.Id);
        return Directory.Exists(folder)
            ? folder
            : Names.Reverse().Select(name => Path.Combine(home, name)).FirstOrDefault(HoldsSaves) ?? folder;
    }

    /// <summary>
    /// The folder of the player's data. Saves that lie under an earlier name of the game are moved there.
    /// </summary>
    public static string In(string home)
    {
        string folder = Path.Combine(home, GameName.Id),
            earlier = Find(home);
        if (earlier == folder)
            return folder;
        try
        {
            // The claim makes sure that no game runs there, which would go on to save into nothing.
            Claim(earlier)?.Dispose();
            Directory.Move(earlier, folder);
        }
        catch (Exception problem) when (problem is IOException or UnauthorizedAccessException)
        {
            // Another start may have moved the folder a moment ago. Otherwise the player goes on where his saves are.
            if (Directory.Exists(folder))
                return folder;
            Log.Warning($"[storage] the saves stay in {earlier}: {problem.Message}");
            return earlier;
        }
        return folder;
    }

    /// <summary>
    /// False for a folder of another program that has the same name. We may not even be allowed to read it.
    /// </summary>
    static bool HoldsSaves(string folder) =>
        Directory.Exists(folder)
        && Directory
            .EnumerateFiles(
                folder,
                SaveLoadDataManager.FileName + "*",
                new EnumerationOptions { IgnoreInaccessible = true }
            )
            .Any();

    /// <summary>
    /// Refuses to start when the player's files are there but can't be read. They may belong to another user, after a
    /// start with `sudo` or out of a backup. Without them the player would begin anew, with a new account.
    /// </summary>
    void EnsureReadable()
    {
        foreach (
            string name in (string[])
                [
                    IdentityService.FileName,
                    SaveLoadDataManager.FileName,
                    KeyValueStore.FileName,
                    .. Save.Queue.All.Select(static file => file.Name),
                ]
        )
            try
            {
                Files.Read(name);
            }
            catch (Exception problem) when (problem is IOException or UnauthorizedAccessException)
            {
                Log.Error($"[storage] {name} can't be read", problem);
                Dispose();
                throw new CannotStartException(
                    FormattableStringFactory.Create(
                        "The file {0} can't be opened. Nothing in it was changed. "
                            + "Check that you may read and write it, then start the game again.",
                        Files.PlaceOf(name)
                    )
                );
            }
    }

    /// <summary>
    /// Lets only the player read the keys to the account. Earlier versions of the game left them open to everybody who
    /// uses this machine.
    /// </summary>
    void CloseToOthers()
    {
        if (OperatingSystem.IsWindows() || Files is NoFiles)
            return;
        try
        {
            foreach (string keys in Directory.EnumerateFiles(Place, IdentityService.FileName + "*"))
                File.SetUnixFileMode(keys, UnixFileMode.UserRead | UnixFileMode.UserWrite);
        }
        catch (Exception problem) when (problem is IOException or UnauthorizedAccessException)
        {
            Log.Warning($"[storage] others may read the player's keys: {problem.Message}");
        }
    }

    /// <summary>Null where nothing can be written.</summary>
    static FileStream? Claim(string folder)
    {
        // Whoever closes the game and starts it at once comes while the old one still saves.
        const int LongestCloseSeconds = 3,
            WaitMilliseconds = 50;
        long begun = Stopwatch.GetTimestamp();
        while (true)
            // The system releases the file even when the game is killed.
            try
            {
                return new FileStream(
                    Path.Combine(folder, "in-use"),
                    FileMode.OpenOrCreate,
                    FileAccess.ReadWrite,
                    FileShare.None
                );
            }
            catch (IOException held) when (IsHeld(held))
            {
                if (Stopwatch.GetElapsedTime(begun).TotalSeconds > LongestCloseSeconds)
                    throw new CannotStartException($"The game is already running.");
                Thread.Sleep(WaitMilliseconds);
            }
            catch (Exception problem) when (problem is IOException or UnauthorizedAccessException)
            {
                return null;
            }
    }

    /// <summary>Whether another program holds the file. Each system has its own number for that.</summary>
    static bool IsHeld(IOException problem)
    {
        const int Windows = unchecked((int)0x80070020),
            Linux = 11,
            Mac = 35;
        return problem.HResult
            == (
                OperatingSystem.IsWindows() ? Windows
                : OperatingSystem.IsMacOS() ? Mac
                : Linux
            );
    }
}
