/*
 * Checks where a player's saves are kept and that none are lost on the way there. PlayerFolder.In
 * returns the folder with today's name and first moves an older one there if it holds a save,
 * while Find only tells where the saves are now. Creating a PlayerFolder also claims the folder
 * until it is disposed. Each test works in a home of its own, in which Old and New are the two
 * folders that matter.
 */
using System.Runtime.Versioning;
using Xunit;

public sealed class PlayerFolderTests : IDisposable
{
    readonly TestFolder _home = new();

    public void Dispose() => _home.Dispose();

    /// <summary>
    /// A name the game had before, which PlayerFolder still looks for.
    /// </summary>
    string Old => _home["game"];
    string New => _home[GameName.Id];

    [Fact]
    public void Saves_of_a_time_when_the_game_had_another_name_move_along_once()
    {
        // With no older folder there is nothing to move, and the new one is still the answer.
        Assert.Equal(New, PlayerFolder.In(_home.FullPath));
        Keep(Old, "a long run");
        Assert.Equal(New, PlayerFolder.In(_home.FullPath));
        Assert.Equal("a long run", File.ReadAllText(Path.Combine(New, SaveLoadDataManager.FileName)));
        Assert.False(Directory.Exists(Old));
        // An old copy of the game was played since: neither save may replace the other.
        Keep(Old, "a short run");
        // Now both folders hold a save, so nothing is moved and the game goes on with the new one.
        Assert.Equal(New, PlayerFolder.In(_home.FullPath));
        Assert.Equal(
            ["a short run", "a long run"],
            new[] { Old, New }.Select(folder => File.ReadAllText(Path.Combine(folder, SaveLoadDataManager.FileName)))
        );
    }

    /// <summary>
    /// Whoever gives the game a new name adds it there. Otherwise the name after that would leave players without their
    /// saves.
    /// </summary>
    [Fact]
    public void The_games_name_of_today_is_known_when_it_gets_another() =>
        Assert.Equal(GameName.Id, PlayerFolder.Names[^1]);

    [Fact]
    public void A_folder_of_another_program_stays_where_it_is()
    {
        Directory.CreateDirectory(Old);
        // The folder has the right name but no save in it, and only a save shows that it belongs
        // to the game.
        File.WriteAllText(Path.Combine(Old, "settings.json"), "{}");
        Assert.Equal((New, true), (PlayerFolder.In(_home.FullPath), Directory.Exists(Old)));
    }

    [Fact]
    [UnsupportedOSPlatform("windows")]
    public void A_folder_of_that_name_may_be_closed_to_all_others()
    {
        // Such a user can read the folder whatever its rights are, so the test would prove
        // nothing.
        Assert.SkipWhen(Environment.IsPrivilegedProcess, "Nothing is closed to this user.");
        Assert.SkipWhen(OperatingSystem.IsWindows(), "Folders have other rights there.");
        Directory.CreateDirectory(Old);
        UnixFileMode open = File.GetUnixFileMode(Old);
        File.SetUnixFileMode(Old, UnixFileMode.None);
        try
        {
            Assert.Equal(New, PlayerFolder.In(_home.FullPath));
        }
        finally
        {
            // The rights have to come back, or the test folder could not be cleared away
            // afterwards.
            File.SetUnixFileMode(Old, open);
        }
    }

    [Fact]
    public void Saves_stay_while_an_older_game_is_running_on_them()
    {
        Keep(Old, "a run");
        // An open file that nobody else may share stands for the older game that is still running.
        using (File.Open(Path.Combine(Old, "in-use"), FileMode.Create, FileAccess.ReadWrite, FileShare.None))
            Assert.Equal(
                "The game is already running.",
                Assert.Throws<CannotStartException>(() => PlayerFolder.In(_home.FullPath)).Message
            );
        // The refusal must come before anything is moved or created.
        Assert.False(Directory.Exists(New));
        // There it also reads in which language to say so.
        Assert.Equal(Old, PlayerFolder.Find(_home.FullPath));
    }

    [Fact]
    public async Task Whoever_starts_the_game_while_it_is_still_closing_can_play()
    {
        Options options = Options.Parse(["--data", _home.FullPath], out _);
        var closing = new PlayerFolder(options);
        // The constructor blocks while the folder is taken, so it runs on another thread.
        Task<PlayerFolder> next = Task.Run(() => new PlayerFolder(options), TestContext.Current.CancellationToken);
        // After 300 milliseconds the delay must have won, which shows that the second start waits
        // instead of failing. It gets the folder once the first lets go.
        Assert.NotEqual(next, await Task.WhenAny(next, Task.Delay(300, TestContext.Current.CancellationToken)));
        closing.Dispose();
        (await next).Dispose();
    }

    /// <summary>
    /// A start with `sudo` leaves such files. The test puts a folder in their place, which not even `root` can read.
    /// </summary>
    [Theory]
    [InlineData("identity.json")]
    [InlineData("gameSave.json")]
    public void Nobody_begins_anew_because_a_file_belongs_to_somebody_else(string name)
    {
        string file = _home[name];
        Directory.CreateDirectory(file);
        Options options = Options.Parse(["--data", _home.FullPath, "--locale", "ko"], out _);
        // The second start must fail just like the first. If the first had put something new in
        // the file's place, the next would begin without the player's saves.
        for (int start = 0; start < 2; start++)
            Assert.StartsWith(
                $"{file} 파일을 열 수 없습니다.",
                PlayersWords.Say(Assert.Throws<CannotStartException>(() => new PlayerFolder(options)).Sentence, options)
            );
        Assert.True(Directory.Exists(file));
    }

    /// <summary>
    /// Makes a folder that counts as the game's own, because it holds a save file.
    /// </summary>
    static void Keep(string folder, string run)
    {
        Directory.CreateDirectory(folder);
        File.WriteAllText(Path.Combine(folder, SaveLoadDataManager.FileName), run);
    }
}
