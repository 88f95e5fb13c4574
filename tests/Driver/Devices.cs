using Engine;
using OutGame.Auth;
using OutGame.Backend;

/// <summary>
/// The devices of one player. Each has a disk of its own, and all play on one server that isn't the game's own.
/// </summary>
public sealed class Devices : IDisposable
{
    readonly List<ForgetfulFiles> _disks = [];

    public Devices() => Server = new(Clock);

    /// <summary>Moves with whichever game is played. The server believes in no run that was too short.</summary>
    public WallClock Clock { get; } = new(new(2026, 1, 5, 3, 0, 0, TimeSpan.Zero));

    public OwnServer Server { get; }

    /// <summary>Null while everybody is a guest.</summary>
    public ILoginPage? Page { get; set; }

    /// <summary>Another device of the player. The key of his account is in its folder, once there is one.</summary>
    /// <param name="copied">A device whose whole folder was copied to this one.</param>
    public ForgetfulFiles Add(ForgetfulFiles? copied = null)
    {
        var disk = new ForgetfulFiles();
        foreach (string name in copied?.Names() ?? [])
            disk.Write(name, copied.Read(name));
        using (var settings = new KeyValueStore(disk))
        {
            settings.SetText(BackendEndpoints.PrefBaseUrl, "http://far.localhost");
            settings.Flush();
        }
        if (_disks.Find(other => other.Has(IdentityService.FileName))?.Read(IdentityService.FileName) is { } key)
            disk.Write(IdentityService.FileName, key);
        _disks.Add(disk);
        return disk;
    }

    /// <summary>The game on that device, as its player finds it.</summary>
    public GameDriver Start(
        ForgetfulFiles disk,
        string scene = "1.Game",
        AccountPassage? accounts = null,
        bool tellsNews = false,
        bool teaches = false
    )
    {
        GameDriver driver = GameDriver.Start(
            scene,
            files: disk,
            server: new LastingServer(Server),
            wallClock: Clock,
            page: Page,
            accounts: accounts,
            tellsNews: tellsNews,
            teaches: teaches
        );
        Clock.Game = driver.Game;
        BackgroundSignIn.SignInAsync().Watch("signing in");
        return driver;
    }

    /// <summary>The player closes the game, which first tells the server all that it still has to say.</summary>
    public void Close(GameDriver driver)
    {
        Task closed = driver.Game.Application.Quit();
        driver.StepUntil(() => closed.IsCompleted, maxSeconds: 10);
        Stop(driver);
    }

    /// <summary>Ends the game at once, as when the power goes.</summary>
    public void Stop(GameDriver driver)
    {
        Clock.Begin = Clock.GetUtcNow();
        Clock.Game = null;
        driver.Dispose();
    }

    public void Dispose() => Server.Dispose();
}
