using Engine;
using OutGame.Auth;
using OutGame.Backend;

/// <summary>
/// Somebody's device, whose power goes again and again. Disk, time and server last; each life is a new game on what the
/// last one has left there.
/// </summary>
/// <param name="way">To a server that may know other devices too.</param>
sealed class Device(Random chance, WallClock wall, HttpMessageHandler way)
{
    const int PatienceSeconds = 1200;

    GameDriver? _driver;
    int _lives;

    public ForgetfulFiles Files { get; set; } = new();

    /// <summary>Where he signs in; left out, he is a guest.</summary>
    public ILoginPage? Page { get; init; }

    /// <summary>Told each error of his games, and whether there was power then.</summary>
    public Action<string, bool>? Hears { get; init; }

    public bool HasPower => Files.CallsLeft > 0;

    /// <summary>How many lives have ended before their time.</summary>
    public int Cuts { get; private set; }

    GameDriver Driver => _driver ?? throw new InvalidOperationException("No game has begun on this device.");

    /// <summary>The power goes with that change of the disk.</summary>
    public void CutAt(int change) => Files.CallsLeft = change;

    public void Cut() => CutAt(0);

    /// <summary>
    /// Waits for the next noon, as the game counts days. Then it is the same day for device and server, and far from
    /// midnight nobody mistakes new keys for those that come back.
    /// </summary>
    public void WaitForNoon()
    {
        const int NoonInUtc = 3;
        DateTime now = wall.GetUtcNow().UtcDateTime;
        wall.Begin += now.Date.AddDays(1).AddHours(NoonInUtc) - now;
    }

    /// <summary>A life at whose end the power goes, if it hasn't gone before.</summary>
    public void Live(string scene, int seed, Action<GameDriver> play)
    {
        try
        {
            play(Begin(scene, seed));
        }
        // Nobody sees what breaks without power.
        catch (Exception) when (!HasPower) { }
        finally
        {
            BreakOff();
        }
    }

    /// <summary>A life that ends with the game, unless the trial takes the power away.</summary>
    public void Play(string scene, int seed, Action<GameDriver> play)
    {
        try
        {
            play(Begin(scene, seed));
        }
        finally
        {
            End();
        }
    }

    public GameDriver Begin(string scene, int seed)
    {
        _lives++;
        // If this game can't begin, the one before must not be ended once more.
        _driver = null;
        return _driver = GameDriver.Start(
            scene,
            seed: seed,
            files: Files,
            server: new LastingServer(way),
            wallClock: wall,
            page: Page
        );
    }

    /// <summary>The game goes with the power, and the disk keeps what it had by then.</summary>
    public void BreakOff()
    {
        End();
        Files.Restart(chance);
    }

    public void End()
    {
        // A game that couldn't begin has said why.
        if (_driver is null)
            return;
        if (!HasPower)
            Cuts++;
        foreach (string error in Driver.Log.Errors)
            Hears?.Invoke($"life {_lives}: {error}", HasPower);
        Driver.Log.Errors.Clear();
        // Without power the last save of the game fails, and says so.
        try
        {
            Driver.Dispose();
        }
        catch (Exception) when (!HasPower) { }
    }

    /// <summary>Signs in, and reads the save of this device.</summary>
    public void Enter()
    {
        Driver.SignIn();
        Driver.Find<SaveLoadDataManager>().InitializeFromLocal();
    }

    /// <summary>Steps the game, and the clock on the wall with it.</summary>
    public void Step(int steps = 1)
    {
        for (; steps > 0; steps--)
        {
            Driver.Step();
            wall.Begin += TimeSpan.FromSeconds(Clock.StepSeconds);
        }
    }

    /// <summary>Plays with a press before each step, until the player is tired of it or the power goes.</summary>
    public void Use(int mostSeconds, Action press)
    {
        for (int steps = chance.Next(1, mostSeconds * Clock.StepsPerSecond); steps > 0 && HasPower; steps--)
        {
            press();
            Step();
        }
    }

    public void Until(Func<bool> happened, int patienceSeconds = PatienceSeconds) =>
        Driver.StepUntil(happened, patienceSeconds, () => Step(), $"The end of life {_lives}");

    public void Finish(Task task) => Until(() => task.IsCompleted);

    /// <summary>How much of the currency the server counts.</summary>
    public int Balance(string currency) => Driver.Balance(currency);
}
