/// <summary>
/// A bot walks through whole stages in one game. It fights a little in each room; then all foes are killed, the walls
/// before a golden elevator fall, and it goes there or to the exit. Slow steps behind a cover are counted apart, since
/// the player doesn't notice them.
/// </summary>
sealed class Stages(int stages, int seed, bool withCompanions)
{
    /// <summary>
    /// Both are seconds of the game's clock. The second is the upper end of a random span after
    /// which the foes of a room are killed.
    /// </summary>
    const float LongestRoomSeconds = 90,
        LongestFightSeconds = 3;
    /// <summary>
    /// Stages 0 and 1 go to the compiling figures, so the usual three stages leave one whose open
    /// steps are measured.
    /// </summary>
    const int StagesToWarmUp = 2,
        UsualStages = StagesToWarmUp + 1,
        PictureMilliseconds = 16;

    /// <summary>
    /// Routes, bots and companions all draw from this one source, so one more draw anywhere changes
    /// everything that follows for the same seed.
    /// </summary>
    readonly Random _chance = new(seed);
    readonly Findings _wrong = new();
    readonly Spread _build = new(),
        _open = new(),
        _covered = new(),
        _compiling = new();
    GameDriver _driver;
    GameManager _game;
    Companions _companions;
    /// <summary>
    /// Set by the game's StageCleared event and reset by WalkThrough before each stage.
    /// </summary>
    bool _isCleared;
    int _stage,
        _floors,
        _sideRooms;

    [Trial("--stages", "lets a bot walk through stages from the first floor to the boss, and measures what each costs")]
    public static int Walk(int stages = UsualStages, int seed = 1) =>
        new Stages(stages, seed, withCompanions: false).Try();

    [Trial(
        "--companions",
        "walks through stages with all blessings that stay with the hero, wins and loses them, dies and rises"
    )]
    public static int WalkWithCompanions(int stages = UsualStages, int seed = 1) =>
        new Stages(stages, seed, withCompanions: true).Try();

    int Try()
    {
        var megabytes = new List<double>();
        _driver = GameDriver.Start("1.Game", seed: seed);
        _game = _driver.Find<GameManager>();
        _driver.StepUntil(() => _game is { CurrentRoom: not null, onTransition: false }, 60);
        _companions = withCompanions ? new(_driver, _chance) : null;
        // One game serves all stages, so a single subscription is enough.
        _game.StageCleared += () => _isCleared = true;
        CampaignStageRoute[] all = [.. Routes(_driver.Find<StageManager>().CampaignCatalog)];
        // The counter is a field because Step reads it to tell the warm-up from the measured
        // stages.
        for (; _stage < stages; _stage++)
        {
            TryOne(all[_chance.Next(all.Length)]);
            // The full collection comes first, so that the figure shows what is still held and not
            // garbage that merely waits. Growth from stage to stage then points to something that
            // is kept.
            megabytes.Add(Math.Round(GC.GetTotalMemory(forceFullCollection: true) / 1e6, 1));
        }
        _driver.Dispose();
        foreach (string problem in _companions?.Wrong ?? [])
            _wrong.Add(problem);
        _companions?.Report();
        // The list of megabytes is thinned out to every tenth stage after the warm-up: three
        // stages give only index 2, and 23 stages give indexes 2, 12 and 22.
        return _wrong.Tell(
            new
            {
                stages,
                seed,
                floors = _floors,
                sideRooms = _sideRooms,
                tenFloorsMilliseconds = new { median = _build.At(0.5), most = _build.Most },
                stepMilliseconds = new
                {
                    median = _open.At(0.5),
                    of99In100 = _open.At(0.99),
                    most = _open.Most,
                    over16 = _open.Over(PictureMilliseconds),
                    underCover = _covered.Most,
                },
                compilingMilliseconds = new { most = _compiling.Most, over16 = _compiling.Over(PictureMilliseconds) },
                megabytes = megabytes.Where((_, at) => at % 10 == StagesToWarmUp),
            }
        );
    }

    /// <summary>
    /// A failure of any kind ends only this stage and is noted under its name, and the walk goes on
    /// with the next one.
    /// </summary>
    void TryOne(CampaignStageRoute route)
    {
        string name = $"stage {_stage} ({route.chapterId} {route.difficulty} {route.stageIndex + 1})";
        try
        {
            WalkThrough(route);
            _companions?.Rest();
        }
        catch (Exception problem)
        {
            _wrong.Add($"{name}: {problem.Message}");
            // The exception may have come in the middle of a transition or a pause. Both flags are
            // lowered, or they could hold up the next stage in the same game.
            _game.onTransition = _game.onGameStop = false;
        }
        foreach (string warning in _driver.Log.Warnings.Distinct().Take(5))
            Console.Error.WriteLine($"{name}: {warning}");
        _wrong.TakeErrors(_driver, name);
    }

    void WalkThrough(CampaignStageRoute route)
    {
        _isCleared = false;
        Func<bool> hasBegun = TriedRun.Enter(_driver, () =>
        {
            // Only the call that begins the stage is timed, not the steps that pass until the
            // first room is there.
            double start = WorkTime.Milliseconds;
            StageEntry.Begin(route);
            _build.Add(WorkTime.Milliseconds - start);
        });
        StepUntil(hasBegun, "begin");
        while (!_isCleared)
        {
            // Read anew on each turn, since Cross returns once the game has another room or the
            // stage is cleared.
            RoomController room = _game.CurrentRoom;
            if (room.roomData.IsBesideFloors)
                _sideRooms++;
            else
                _floors++;
            Cross(room);
        }
    }

    void Cross(RoomController room)
    {
        var bot = new Bot(_driver, _chance);
        // The fight lasts from 0 to 3 seconds: a draw of 0.5 lets the bot fight for 1.5 seconds
        // before the foes are killed.
        double start = _driver.Game.Clock.RealTime,
            fight = start + _chance.NextDouble() * LongestFightSeconds;
        StepUntil(
            () =>
            {
                // Repeated at each step, so that it also reaches a player object that appears
                // while the room is being crossed.
                _game.ActivePlayer?.HealthSystem.SetCheatImmortal(true);
                LeavePopup();
                _companions?.Step();
                // Killing goes on at each step until the room counts as cleared, so foes that
                // appear later fall too.
                if (_driver.Game.Clock.RealTime > fight && !room.IsCleared)
                    room.KillAllEnemies();
                if (room.IsCleared)
                    WaysOn.BreakIn(room);
                // During a pause the bot acts only when it is asked something. Its goal is renewed
                // each time, because the way out can change once the walls are broken.
                if (bot.IsAsked || !_game.InGamePlayPauseCheck())
                {
                    bot.Goal = WaysOn.Exit(room);
                    bot.Step();
                }
                // Another room alone is not enough: its phase must have left None, or the next
                // crossing would start in a room that isn't ready. A cleared stage ends the wait
                // at once.
                return _isCleared || _game.CurrentRoom != room && _game.CurrentRoomPhase != GameManager.RoomPhase.None;
            },
            $"{room.roomData.PrefabName} on floor {room.roomData.floor}"
        );
    }

    void StepUntil(Func<bool> happened, string what) =>
        _driver.StepUntil(happened, LongestRoomSeconds, () => Step(what), what);

    /// <summary>
    /// Sorts the time of one step into one of three spreads. The cover is asked first, so a covered
    /// step counts as covered even in the warm-up stages.
    /// </summary>
    void Step(string where)
    {
        // Read before the step, because the step itself may raise or lift the cover.
        bool isCovered = _driver.Find<TransitionCanvasManager>().IsCovered;
        double start = WorkTime.Milliseconds;
        int collections = GC.CollectionCount(0);
        _driver.Step();
        double worked = WorkTime.Milliseconds - start;
        if (isCovered)
            _covered.Add(worked);
        else if (_stage < StagesToWarmUp)
            _compiling.Add(worked);
        else
            _open.Add(worked);
        // Slow steps are also printed during the warm-up. The number after gc tells how many
        // garbage collections fell into the step, which helps to tell them from slow game code.
        if (!isCovered && worked > PictureMilliseconds)
            Console.Error.WriteLine(
                $"{worked:F0} ms: {where}, {Whereabouts.Describe()}, {_driver.Game.Clock.Time:F2}, "
                    + $"gc={GC.CollectionCount(0) - collections}"
            );
    }

    /// <summary>
    /// Closes the board that asks where to put a blessing, and the shop of a merchant whom the bot has run into.
    /// </summary>
    static void LeavePopup()
    {
        // This runs at each step of a crossing. The IsOpen checks keep it from going back again on
        // a board that is still current but no longer open.
        switch (UIManager.Instance.CurrentOpenPopup)
        {
            case BlessBingoPopup:
                PopupCanvasManager.Instance.blessBingoPopupController.Close();
                break;
            case BlessRearrangePopup { IsOpen: true } board:
                board.GoBack();
                break;
            case NPCShopPopupUI { IsOpen: true } shop:
                shop.GoBack();
                break;
        }
    }

    /// <summary>
    /// Lists the stages by chapter, then difficulty, then index from 0, and skips those without
    /// content: if the second of three has none, the indexes are 0 and 2. StageTries and WholeRuns
    /// choose their stages from it too.
    /// </summary>
    public static IEnumerable<CampaignStageRoute> Routes(CampaignCatalogData catalog) =>
        from chapter in catalog.chapters
        from difficulty in Enum.GetValues<CampaignDifficulty>()
        from index in Enumerable.Range(0, chapter.GetStageCount(difficulty))
        where chapter.HasStageContent(difficulty, index)
        select new CampaignStageRoute
        {
            chapterId = chapter.chapterId,
            difficulty = difficulty,
            stageIndex = index,
        };
}
