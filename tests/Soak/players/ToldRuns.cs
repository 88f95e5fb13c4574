/*
 * Checks that telling events neither loses any nor changes the game. Try plays the same seeded
 * runs four times, each time in a new game: first with a working event file, then with three sinks
 * that can't write, and compares the texts that describe how each run ended. After that it reads
 * the events of the first playing, checks their order and content, and measures the cost of one
 * event in a separate game. PlayAll replaces the driver, the game and the wall clock, so the
 * helpers always work on the game that is being played.
 */
using System.Text;
using System.Text.Json;
using Engine;
using OutGame.Analytics;
using OutGame.Auth;

/// <summary>
/// Plays a few runs, and then reads all events that were written about them: each run must begin once and end at most
/// once, and their numbers must have no gaps. Then the same runs are played while no event can be written. They must
/// end the same way, to the step.
/// </summary>
sealed class ToldRuns(int runs, int seed, string? folder)
{
    /// <summary>
    /// The first limits the fight within a run, which is then ended by force; the second limits
    /// each wait for the game.
    /// </summary>
    const float LongestRunSeconds = 60,
        LongestWaitSeconds = 60;
    const int MeasuredEvents = 20_000;

    /// <summary>How the runs end, in turn.</summary>
    static readonly Action<GameManager>[] _ends =
    [
        static game => game.GameClear(),
        static game => game.GiveUpFromSettingsToKarmaShop(),
        static game => game.ActivePlayer?.ForceKill(),
    ];

    readonly Findings _wrong = new();
    /// <summary>
    /// Gets one account id from each playing. Check looks for all of them in the events, none of
    /// which may contain one.
    /// </summary>
    readonly List<string> _accounts = [];
    List<string> _plain;
    WallClock _wall;
    GameDriver _driver;
    GameManager _game;

    [Trial(
        "--told-runs",
        "lets a bot play runs while events are written, reads the file, and plays them again with a sink that "
            + "fails, a full disk and no disk; the file goes into this folder, if one is given"
    )]
    public static int Play(int runs = 3, int seed = 1, string? folder = null) => new ToldRuns(runs, seed, folder).Try();

    int Try()
    {
        // The same object is written during the first playing and read afterwards, so both must
        // use this variable.
        IFiles files = folder is null ? new ForgetfulFiles() : new FolderFiles(folder);
        var full = new ForgetfulFiles { CallsLeft = 0 };
        // Has to come before the loop, since Compare measures the other playings against this
        // result.
        _plain = PlayAll(new EventFile(files), fails: false);
        foreach (
            (string name, IAnalyticsSink sink) in ((string, IAnalyticsSink)[])
                [
                    ("a sink that fails", new ToldEvents { IsBroken = true }),
                    ("a full disk", new EventFile(full)),
                    ("no disk", new EventFile(new NoDisk())),
                ]
        )
            Compare(name, PlayAll(sink, fails: true));
        // The earlier file is read before the current one, because Check expects the numbers of a
        // session in rising order.
        List<JsonElement> events = [.. Read(files, EventFile.Earlier).Concat(Read(files, EventFile.Name))];
        Check(events);
        // The time must stand before the bytes in this object: Measure sets calmBytes while the
        // time is being worked out.
        return _wrong.Tell(
            new
            {
                runs,
                seed,
                millisecondsOfEvent = Measure(out long calmBytes),
                bytesOfCalmStep = calmBytes,
                events = events.Count,
                kinds = events.GroupBy(NameOf).ToDictionary(static group => group.Key, static group => group.Count()),
                mostParameters = events.Max(static one => one.EnumerateObject().Count() - 1),
                ends = _plain,
            }
        );
    }

    void Compare(string name, List<string> ends)
    {
        for (int run = 0; run < _plain.Count; run++)
            if (ends[run] != _plain[run])
                _wrong.Add($"with {name} run {run} ended otherwise: {ends[run]} instead of {_plain[run]}");
    }

    /// <param name="fails">Whether events can't be written, which logs an error each time.</param>
    /// <returns>How each run ended.</returns>
    List<string> PlayAll(IAnalyticsSink sink, bool fails)
    {
        // Each playing starts with a new clock. Otherwise the hours that SetOut skipped in one
        // would carry over to the next, and the runs could differ.
        _wall = new WallClock();
        using GameDriver driver = _driver = GameDriver.Start(
            "1.Game",
            seed: seed,
            wallClock: _wall,
            journal: new(sink)
        );
        _wall.Follow(_driver.Game);
        _game = _driver.Find<GameManager>();
        _driver.SignIn();
        Until(() => Whereabouts.IsInCamp && !_game.InGamePlayPauseCheck());
        _accounts.Add(AuthRuntimeContext.Uid);
        // Seeded anew for each playing, so that the bots draw the same numbers each time.
        var chance = new Random(seed);
        var ends = new List<string>();
        // Run 0 clears no floor and ends with GameClear, run 1 clears up to one and gives up, run
        // 2 up to two and is killed. Run 3 clears up to three and ends with GameClear again, as
        // floors repeat after four runs and ends after three.
        for (int run = 0; run < runs; run++)
        {
            SetOut();
            ends.Add(Fight(new Bot(_driver, chance), floors: run % 4));
            EndRun(_ends[run % _ends.Length]);
        }
        // The game is stepped until it has quit, before its errors are looked at, so that errors
        // from quitting count as well.
        Task quitting = _driver.Game.Application.Quit();
        Until(() => quitting.IsCompleted);
        // With a failing sink errors are expected, so they are dropped and only the ends of the
        // runs are compared.
        if (fails)
            _driver.Log.Errors.Clear();
        else
            _wrong.TakeErrors(_driver, "while all is told");
        return ends;
    }

    void SetOut()
    {
        // Without enough satiety the gate refuses him, so he waits until he has eaten.
        if (_driver.Find<SaveLoadDataManager>().Server.satiety < RunEntry.Price)
        {
            // He tries the gate without enough satiety first. The boards are then closed, so that
            // none is in the way of the second try below.
            _game.OnStageClear();
            UIManager.Instance.ForceCloseAll();
            // The hours stay added for the later runs of this playing.
            _wall.Begin += TimeSpan.FromHours(5);
            Task<bool> fed = _driver.Find<UserCurrencyManager>().RefreshSatietyFromCloudAsync(showLoading: false);
            // Waits by stepping the game instead of blocking, so that the game can go on working
            // while the task is open.
            Until(() => fed.IsCompleted);
        }
        _game.OnStageClear();
        Until(static () => Whereabouts.IsInRun);
    }

    /// <param name="floors">How many floors he clears before he stays on one.</param>
    /// <returns>How it ended.</returns>
    string Fight(Bot bot, int floors)
    {
        long begun = _driver.Game.Clock.Step;
        double latest = _driver.Game.Clock.RealTime + LongestRunSeconds;
        // Ends when the hero has fallen, when the game has left the run or when the time is over.
        // The caller then ends the run in its own way.
        while (
            _game is { CurrentState: GameManager.GameState.InRun, ActivePlayer: { IsDie: false, CurrentHp: > 0 } }
            && _driver.Game.Clock.RealTime < latest
        )
        {
            // The game steps before the bot, so the foes and the room are judged below after both
            // have acted.
            _driver.Step();
            bot.Step();
            // He moves on only from a cleared room without foes or a transition. With two floors
            // to clear he leaves two and fights on the third until he falls or the time is over.
            if (bot.Foes > 0 || floors == 0 || _game is not { onTransition: false, CurrentRoom.IsCleared: true })
                continue;
            floors--;
            _game.MoveToNextFloor();
            Until(static () => Whereabouts.IsInRun);
        }
        // Compare looks for equal texts, so one step, health point or foe more or less counts as a
        // different end. The floor is counted from 0 in the save, hence the 1.
        return $"after {_driver.Game.Clock.Step - begun} steps on floor "
            + $"{_driver.Find<SaveLoadDataManager>().CurrentFloorInStage + 1} with "
            + $"{_game.ActivePlayer?.CurrentHp} HP and {bot.Foes} foes";
    }

    void EndRun(Action<GameManager> end)
    {
        // If he fell in the fight, the question whether he wants to rise is still open and is
        // closed before the chosen end comes.
        if (_game.ActivePlayer is { CurrentHp: <= 0 })
            Popups.Get<ResurrectPopupUI>().Close();
        end(_game);
        Until(GoHome);
    }

    /// <summary>
    /// Serves as the condition of a wait but also acts: each call does what the present screen
    /// needs, and it is true only in the lobby without a pause. It is called again and again, so
    /// each action depends on the state it finds.
    /// </summary>
    bool GoHome()
    {
        Results.Read(_driver);
        // News about the camp stay until they are closed.
        if (_game.CurrentCampEntryPhase == GameManager.CampEntryPhase.ContentUnlock)
            PopupCanvasManager.Instance.CloseTutorialContentsOpenPopup();
        // A run can lead to the karma shop of the camp first. From there he has to be sent on, or
        // the wait for the lobby would run out.
        if (
            _game is { CurrentState: GameManager.GameState.Camp, CurrentRoom.roomData.roomType: RoomType.KarmaShop }
            && !_game.InGamePlayPauseCheck()
        )
            _game.ProceedCampToLobby();
        return _game is { CurrentState: GameManager.GameState.Camp, CurrentRoom.roomData.roomType: RoomType.Lobby }
            && !_game.InGamePlayPauseCheck();
    }

    void Until(Func<bool> happened) => _driver.StepUntil(happened, LongestWaitSeconds);

    void Check(List<JsonElement> all)
    {
        foreach (
            IGrouping<string?, JsonElement> run in all.Where(static one => NameOf(one) == RtEvent.Run)
                .GroupBy(static one => one.GetProperty("run_id").GetString())
        )
        {
            // Every phase other than the start counts as an end. A run with one start and no end
            // passes, one with two ends doesn't.
            int starts = run.Count(static one => one.GetProperty("phase").GetString() == RtRunPhase.Start),
                ends = run.Count() - starts;
            if (starts != 1 || ends > 1)
                _wrong.Add($"run {run.Key} has {starts} beginnings and {ends} ends");
        }
        // An id such as "abc-e7" is split into the session "abc" and the number 7. The numbers
        // must run from 1 in the order of the files: 1, 2, 4 fails, and so does 2, 1. Events
        // without an id are left out.
        foreach (
            var session in all.Where(static one => one.TryGetProperty("event_id", out _))
                .Select(static one => one.GetProperty("event_id").GetString().Split("-e"))
                .GroupBy(static id => id[0])
        )
            if (!session.Select(static id => int.Parse(id[1])).SequenceEqual(Enumerable.Range(1, session.Count())))
                _wrong.Add($"the numbers of session {session.Key} have gaps");
        foreach (JsonElement one in all)
        {
            // The whole text of the event is searched, so an account id is found in any field,
            // even inside a longer value.
            _wrong.Expect(!_accounts.Exists(one.ToString().Contains), $"it names the account: {one}");
            // The 1 stands for the field with the event's name, which is no parameter.
            _wrong.Expect(
                one.EnumerateObject().Count() - 1 <= RetentionTelemetryCore.MaxTotalParams,
                $"too much is told: {one}"
            );
        }
    }

    /// <summary>Measures how many milliseconds the game needs for an event. The disk works in the background.</summary>
    /// <param name="calmBytes">How much garbage a step without events leaves.</param>
    static double Measure(out long calmBytes)
    {
        using GameDriver driver = GameDriver.Start(journal: new(new EventFile(new ForgetfulFiles())));
        driver.SignIn("somebody");
        driver.Run(1);
        // Measured before the loop below, so that its events don't add to the garbage of a calm
        // step.
        calmBytes = StepTimes.Measure(driver.Game, seconds: 10, warmUpSeconds: 5).Bytes;
        double start = 0;
        // The 20,000 rounds below zero only warm the code up. The time starts at 0 and covers the
        // other 20,000.
        for (int i = -MeasuredEvents; i < MeasuredEvents; i++)
        {
            if (i == 0)
                start = WorkTime.Milliseconds;
            // The mask keeps the stage index between 0 and 63, for negative rounds too: -1 gives
            // 63.
            AnalyticsEventManager.Instance.LogLevelStart("Prison", "Normal", new("main_001", "normal", i & 63));
        }
        return Math.Round((WorkTime.Milliseconds - start) / MeasuredEvents, 5);
    }

    /// <summary>
    /// A name that is null in the JSON becomes an empty text, while an event without that field
    /// throws.
    /// </summary>
    static string NameOf(JsonElement one) => one.GetProperty("event").GetString() ?? "";

    /// <summary>
    /// A missing file, read as null, gives no events. The documents aren't disposed, because their
    /// elements can be read only as long as they live.
    /// </summary>
    static IEnumerable<JsonElement> Read(IFiles files, string name) =>
        files.Read(name) is { } text
            ? Encoding
                .UTF8.GetString(text)
                .Split('\n', StringSplitOptions.RemoveEmptyEntries)
                .Select(static line => JsonDocument.Parse(line).RootElement)
            : [];

    /// <summary>
    /// Stands for a disk that isn't there. Has and Flush answer quietly, so the failure comes with
    /// the first call that needs the disk, as an IOException of the kind that .NET throws for a
    /// missing folder.
    /// </summary>
    sealed class NoDisk : IFiles
    {
        public byte[]? Read(string name) => throw new DirectoryNotFoundException();

        public bool Has(string name) => false;

        public void Write(string name, ReadOnlySpan<byte> content) => throw new DirectoryNotFoundException();

        public void Append(string name, ReadOnlySpan<byte> content) => throw new DirectoryNotFoundException();

        public void Move(string from, string to) => throw new DirectoryNotFoundException();

        public void Delete(string name) => throw new DirectoryNotFoundException();

        public void Flush() { }
    }
}
