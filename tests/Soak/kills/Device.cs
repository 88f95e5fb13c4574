using Engine;
using OutGame.Auth;
using OutGame.Backend;

/// <summary>
/// A player's device, whose power fails again and again. Its disk, the time and the server outlast that: each life on
/// it is a new game that goes on with what the last one has left there.
/// </summary>
/// <param name="way">The way to a server, which other devices may share.</param>
sealed class Device(Random chance, WallClock wall, HttpMessageHandler way)
{
    const int PatienceSeconds = 1200;

    GameDriver? _driver;
    int _lives;

    public ForgetfulFiles Files { get; set; } = new();

    /// <summary>The page where the player signs in; without one he is a guest.</summary>
    public ILoginPage? Page { get; init; }

    /// <summary>Called with each error that a game has logged, and whether it still had power at its end.</summary>
    public Action<string, bool>? Hears { get; init; }

    public bool HasPower => Files.CallsLeft > 0;

    /// <summary>How many games were still running when the power failed.</summary>
    public int Cuts { get; private set; }

    GameDriver Driver => _driver ?? throw new InvalidOperationException("No game has begun on this device.");

    /// <summary>Lets the power fail during that change of the disk, counted from now.</summary>
    public void CutAt(int change) => Files.CallsLeft = change;

    /// <summary>Lets the power fail now. What the game has logged until then still counts.</summary>
    public void Cut()
    {
        TellErrors();
        CutAt(0);
    }

    /// <summary>
    /// Sets the clock to the next noon of the game's days. There device and server agree on the date, and keys that
    /// return at midnight aren't mistaken for refunded ones.
    /// </summary>
    public void WaitForNoon()
    {
        const int NoonInUtc = 3;
        DateTime now = wall.GetUtcNow().UtcDateTime;
        wall.Begin += now.Date.AddDays(1).AddHours(NoonInUtc) - now;
    }

    /// <summary>Plays a game and lets the power fail at its end, if it hasn't failed before.</summary>
    public void Live(string scene, int seed, Action<GameDriver> play)
    {
        try
        {
            play(Begin(scene, seed));
        }
        // Without power the game may break in any way: nobody sees it.
        catch (Exception) when (!HasPower) { }
        finally
        {
            BreakOff();
        }
    }

    /// <summary>Plays a game and closes it, unless the trial lets the power fail.</summary>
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
        // If this game fails to start, the one before must not be ended a second time.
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

    /// <summary>Ends the game as a power cut does: the disk keeps only what had reached it by then.</summary>
    public void BreakOff()
    {
        End();
        Files.Restart(chance);
    }

    public void End()
    {
        // When a game couldn't start, its own error has been thrown already.
        if (_driver is null)
            return;
        if (!HasPower)
            Cuts++;
        TellErrors();
        // Without power the last save fails, and the game throws.
        try
        {
            Driver.Dispose();
        }
        catch (Exception) when (!HasPower) { }
    }

    /// <summary>Loads the save of this device and signs in.</summary>
    public void Enter()
    {
        Driver.Find<SaveLoadDataManager>().InitializeFromLocal();
        Driver.SignIn();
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

    /// <summary>Presses something before each step, for a random time or until the power fails.</summary>
    public void Use(int mostSeconds, Action press)
    {
        for (int steps = chance.Next(1, mostSeconds * Clock.StepsPerSecond); steps > 0 && HasPower; steps--)
        {
            press();
            Step();
        }
    }

    /// <summary>
    /// Asks for something again and again, for so long or until the power fails, and shows the player each answer that
    /// he still has power to see.
    /// </summary>
    public void AskOnAndOn<T>(int mostSeconds, Func<Task<T?>> ask, Action<T> see)
        where T : class
    {
        double end = Driver.Game.Clock.RealTime + mostSeconds;
        while (HasPower && Driver.Game.Clock.RealTime < end)
        {
            Task<T?> asked = ask();
            while (!asked.IsCompleted && HasPower && Driver.Game.Clock.RealTime < end)
                Step();
            if (HasPower && asked is { IsCompletedSuccessfully: true, Result: { } answer })
                see(answer);
            for (int rest = chance.Next(4); rest > 0 && HasPower; rest--)
                Step();
        }
    }

    public void Until(Func<bool> happened, int patienceSeconds = PatienceSeconds) =>
        Driver.StepUntil(happened, patienceSeconds, () => Step(), $"The end of life {_lives}");

    public void Finish(Task task) => Until(() => task.IsCompleted);

    /// <summary>How much of the currency the server counts for this player.</summary>
    public int Balance(string currency) => Driver.Balance(currency);

    /// <summary>How many of these things the server counts in his bag.</summary>
    public int InBag(string item) =>
        Driver
            .Ask(static ct => FirebaseHttpClient.Instance.GetAsync<InventoryResponse>("inventoryGetInventory", ct))
            .entries.Find(entry => entry.itemId == item)
            ?.count
        ?? 0;

    void TellErrors()
    {
        foreach (string error in Driver.Log.Errors)
            Hears?.Invoke($"life {_lives}: {error}", HasPower);
        Driver.Log.Errors.Clear();
    }
}
