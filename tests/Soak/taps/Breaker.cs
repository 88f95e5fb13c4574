using System.Diagnostics;
using System.Numerics;
using Engine;

/// <summary>
/// Tries to break every scene and screen of the game: any key and finger at any time, a clock that jumps, no
/// connection, a failing disk, damaged files. No finished save may be lost, and the game may log no errors except those
/// about the disk.
/// </summary>
sealed class Breaker(int seed)
{
    const double LongestRoundSeconds = 12,
        LongestStepMilliseconds = 2000;
    const float SettlingSeconds = 1;

    readonly Random _chance = new(seed);
    readonly ForgetfulFiles _disk = new();
    readonly WallClock _clock = new(new DateTimeOffset(2026, 6, 1, 12, 0, 0, TimeSpan.Zero));
    readonly HashSet<string> _mistakes = [];
    int _finished,
        _lost,
        _damaged,
        _cuts,
        _diskErrors,
        _longSteps;
    double _played;

    [Trial(
        "--break",
        "tries to break whatever the content holds, with damaged files, power cuts, a jumping clock and random input"
    )]
    public static int Run(double minutes = 1, int seed = 1) => new Breaker(seed).Run(minutes);

    int Run(double minutes)
    {
        long start = Stopwatch.GetTimestamp();
        string[] screens = FindAll();
        int rounds = 0;
        // All screens have their turn before one comes again.
        for (; Stopwatch.GetElapsedTime(start).TotalMinutes < minutes; rounds++)
        {
            if (rounds % screens.Length == 0)
                _chance.Shuffle(screens);
            Play(screens[rounds % screens.Length], rounds);
        }
        foreach (string mistake in _mistakes)
            Console.Error.WriteLine(mistake);
        Trials.Tell(
            new
            {
                minutes,
                seed,
                rounds,
                screens = screens.Length,
                playedSeconds = Math.Round(_played),
                damagedFiles = _damaged,
                powerCuts = _cuts,
                diskErrors = _diskErrors,
                lostSaves = _lost,
                longSteps = _longSteps,
                mistakes = _mistakes.Count,
            }
        );
        return _lost + _longSteps + _mistakes.Count == 0 ? 0 : 1;
    }

    /// <summary>
    /// All scenes, and all templates that fill the whole canvas. The developer panel doesn't work without its manager,
    /// and has trials of its own.
    /// </summary>
    static string[] FindAll()
    {
        using GameDriver driver = GameDriver.Start("ground");
        var names = new List<string>();
        foreach (Template one in driver.Content.All<Template>())
            if (
                IsScene(one.Name)
                || (one.Make().Object.Get<Box>()?.fill == default(Edges) && one.Get<CheatScreen>() is null)
            )
                names.Add(one.Name);
        return [.. names];
    }

    void Play(string screen, int round)
    {
        // Only one of the two copies of a save is ever damaged, and the other is at most one save older.
        bool isDamaged = round > 0 && _chance.Next(2) == 0 && Damage();
        GameDriver? driver = null;
        try
        {
            driver = GameDriver.Start(
                IsScene(screen) ? NameOf(screen) : "ground",
                _chance.Next(),
                _disk,
                _chance.Next(2) == 0 ? Texts.Korean : Texts.English,
                // Playgrounds give things that the server refuses to players.
                server: new OwnServer(isForDevelopers: true),
                wallClock: _clock
            );
            _clock.Follow(driver.Game);
            SaveLoadDataManager save = driver.Find<SaveLoadDataManager>();
            save.InitializeFromLocal();
            if (save.Local.runCount < _finished - (isDamaged ? 1 : 0))
            {
                _lost++;
                _mistakes.Add($"{screen}: save {_finished} was finished, and {save.Local.runCount} was found");
            }
            if (!IsScene(screen))
                Open(driver, screen);
            PressAnything(driver);
            driver.Server.IsCut = false;
            _disk.CallsLeft = int.MaxValue;
            // What the last presses have begun comes to its end.
            driver.Run(SettlingSeconds);
            if (driver.Game.Application.RestartScene is not null)
                // Perhaps with another account, which has a save of its own.
                _finished = 0;
            else
            {
                // Saves twice, so that both copies are newer than the one that was damaged.
                Save(driver, save);
                Save(driver, save);
            }
        }
        catch (Exception problem)
        {
            _mistakes.Add($"{screen}: {problem}");
        }
        if (driver is not null)
            End(driver, screen);
    }

    void PressAnything(GameDriver driver)
    {
        double end = _chance.NextDouble() * LongestRoundSeconds;
        // The program ends a game that wants to begin anew.
        while (driver.Game.Clock.RealTime < end && driver.Game.Application.RestartScene is null)
        {
            if (_chance.Next(4) == 0)
                Press(driver);
            if (_chance.Next(400) == 0)
                Shake(driver);
            TimeSpan start = Environment.CpuUsage.TotalTime;
            driver.Step();
            // Only the time of this program counts: others may have kept the processor busy.
            if ((Environment.CpuUsage.TotalTime - start).TotalMilliseconds > LongestStepMilliseconds)
                _longSteps++;
        }
    }

    void End(GameDriver driver, string screen)
    {
        _played += driver.Game.Clock.RealTime;
        if (_chance.Next(3) == 0)
        {
            // The power fails while the game is still writing.
            _disk.CallsLeft = _chance.Next(1, 6);
            _cuts++;
        }
        // Half of the games are closed by the player, the others just end; either may happen while a scene is loading.
        if (_chance.Next(2) == 0)
            Quit(driver);
        driver.Game.Dispose();
        foreach ((string error, string? place) in driver.Log.Errors.Zip(driver.Log.Places))
            if (IsOfDisk(error))
                _diskErrors++;
            else
                _mistakes.Add($"{screen}: {error}\n{place}");
        driver.Log.Errors.Clear();
        driver.Dispose();
        if (_disk.CallsLeft != int.MaxValue)
            _disk.Restart(_chance);
    }

    /// <summary>
    /// Whoever writes a file says that it could not be written. An error of the disk that comes from anywhere else has
    /// broken something on its way.
    /// </summary>
    static bool IsOfDisk(string error) =>
        error.StartsWith("[save] ")
        || error.StartsWith("[storage] ")
        || error.EndsWith($" could not be written: {ForgetfulFiles.NoPower}")
        || (error.StartsWith("[task] writing ") && error.EndsWith($" failed: {ForgetfulFiles.NoPower}"));

    static bool IsScene(string screen) => screen.StartsWith("scene-");

    static string NameOf(string scene) => scene["scene-".Length..];

    static void Open(GameDriver driver, string screen)
    {
        // Some screens need a hero.
        driver.Put<Player>("warrior", 4, 4);
        var canvas = new SceneObject(screen, driver.Game.Scenes.Active);
        canvas.Add(new Box { fill = new(0, 0, 0, 0) });
        canvas.Add(new Canvas());
        SceneObject made = driver.Content.Get<Template>(screen).Copy(canvas);
        if (made.Get<PopupUI>() is { } popup)
            popup.Open();
        else
            made.IsOn = true;
    }

    void Save(GameDriver driver, SaveLoadDataManager save)
    {
        // Whoever practises plays with a copy of the run, and nothing is saved meanwhile.
        save.Checkpoints.TakeBack();
        save.Local.runCount = _finished + 1;
        save.SaveGame();
        driver.FinishSaving();
        _finished = save.Local.runCount;
    }

    /// <summary>Sends any key, touch or text, in an order that no real keyboard would send.</summary>
    void Press(GameDriver driver)
    {
        double time = (driver.Game.Clock.Step + 0.5) / Clock.StepsPerSecond;
        Vector2 place = new(_chance.Next((int)CanvasFit.Width), _chance.Next((int)CanvasFit.Height));
        int pointer = _chance.Next(3);
        Key key = Any<Key>();
        driver.Input.Feed(
            _chance.Next(12) switch
            {
                < 3 => new(time, InputKind.KeyDown, key),
                < 5 => new(time, InputKind.KeyUp, key),
                < 7 => new(time, InputKind.PointerDown, Pointer: pointer, Place: place),
                < 9 => new(time, InputKind.PointerUp, Pointer: pointer, Place: place),
                9 => new(time, InputKind.PointerMove, Pointer: pointer, Place: place),
                10 => new(time, InputKind.Scroll, Place: new(0, _chance.Next(-3, 4))),
                _ => new(time, Any<InputKind>(), key, pointer, place, "<b>가\n\0"),
            }
        );
    }

    T Any<T>()
        where T : struct, Enum => Enum.GetValues<T>()[_chance.Next(Enum.GetValues<T>().Length)];

    /// <summary>Does something that the system may do to a program at any moment.</summary>
    void Shake(GameDriver driver)
    {
        driver.Game.Enter();
        try
        {
            switch (_chance.Next(7))
            {
                case 0:
                    _clock.Begin += TimeSpan.FromHours(_chance.Next(-400, 401));
                    break;
                case 1:
                    driver.Game.Application.SetPaused(!driver.Game.Application.IsPaused);
                    break;
                case 2:
                    driver.Game.Application.SetFocus(!driver.Game.Application.HasFocus);
                    break;
                case 3:
                    driver.Server.IsCut = !driver.Server.IsCut;
                    break;
                case 4:
                    _disk.CallsLeft = _disk.CallsLeft == int.MaxValue ? _chance.Next(1, 20) : int.MaxValue;
                    break;
                case 5:
                    // A playground begins anew when its hero has fallen. Nobody comes from one scene into any other.
                    driver.Game.Scenes.Load(driver.Game.Scenes.ActiveName!); // The driver begins in one.
                    break;
                default:
                    Texts texts = Game.Of<Texts>();
                    texts.Language = texts.Languages[_chance.Next(texts.Languages.Count)];
                    break;
            }
        }
        finally
        {
            driver.Game.Leave();
        }
    }

    void Quit(GameDriver driver)
    {
        driver.Game.Enter();
        Task quitting = driver.Game.Application.Quit();
        driver.Game.Leave();
        for (
            DateTime end = DateTime.UtcNow.AddSeconds(30);
            !quitting.IsCompleted && DateTime.UtcNow < end;
            Thread.Yield()
        )
            driver.Step();
        if (!quitting.IsCompleted)
            _mistakes.Add("the game could not be closed");
    }

    /// <summary>
    /// Damages one file, as an editor, a bad disk or an interrupted copy would. False when there is none.
    /// </summary>
    bool Damage()
    {
        string[] names = [.. _disk.Names().Where(name => !name.Contains("broken"))];
        if (names.Length == 0)
            return false;
        string name = names[_chance.Next(names.Length)];
        byte[] content = _disk.Read(name) ?? [];
        switch (_chance.Next(4))
        {
            case 0:
                content = content[..(content.Length / 2)];
                break;
            // This byte is never valid there. Another digit would still give a valid save, with a wrong number.
            case 1 when content.Length > 0:
                content[_chance.Next(content.Length)] = 1;
                break;
            case 2:
                content = [0xEF, 0xBB, 0xBF, .. content];
                break;
            default:
                content = [];
                break;
        }
        _disk.Write(name, content);
        _damaged++;
        return true;
    }
}
