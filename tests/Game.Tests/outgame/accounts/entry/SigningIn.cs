/*
 * Gives the sign-in tests a disk, a clock and a server that live as long as the test, while games
 * on them are started and ended. Start joins a new game to these, so accounts and saves made in
 * one game are found by the next; Dispose ends the server.
 */
using System.Text;
using Engine;
using OutGame.Auth;

/// <summary>One device, and the real server, which outlives the games.</summary>
public abstract class SigningIn : IDisposable
{
    /// <summary>
    /// Field initialisers run before this body, so Wall is already set.
    /// </summary>
    protected SigningIn() => Host = new(Wall);

    protected ForgetfulFiles Disk { get; } = new();
    protected WallClock Wall { get; } = new(WallClock.SomeDay);
    protected OwnServer Host { get; }

    protected static AuthManager Auth => AuthManager.Instance;
    protected static string? Uid => AuthRuntimeContext.Instance.FirebaseUid;

    public void Dispose()
    {
        Host.Dispose();
        GC.SuppressFinalize(this);
    }

    protected static SaveLoadDataManager Save(GameDriver driver) => driver.Find<SaveLoadDataManager>();

    protected GameDriver Start(string scene = "dim", WallClock? wall = null)
    {
        GameDriver driver = GameDriver.Start(scene, files: Disk, server: new LastingServer(Host), wallClock: wall);
        // A clock can be given its game only after the start; without a clock the assignment is
        // skipped.
        wall?.Game = driver.Game;
        return driver;
    }

    /// <summary>Makes a guest account on this device.</summary>
    protected string? Join()
    {
        using GameDriver driver = Start();
        driver.SignIn();
        // The save must be written before the game ends, or the next start would miss it.
        driver.FinishSaving();
        return Uid;
    }

    protected string Text(string file) => Encoding.UTF8.GetString(Disk.Read(file));

    protected void Put(string file, string text) => Disk.Write(file, Encoding.UTF8.GetBytes(text));
}
