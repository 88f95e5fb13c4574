/*
 * Lets a bot play runs through the real game and gathers figures by floor, hero and layout. Try
 * picks a stage and a hero for each run, and starts a new game every eighth run or after one had
 * to be given up. PlayRun sets out and calls PlayRoom until the stage is cleared or the hero has
 * fallen too often, and Cross steps the game and the bot through one room. A game may be closed
 * once in a run and opened again on the same files. Problems gather in _wrong, which decides the
 * exit code.
 */
using Engine;

/// <summary>
/// Plays whole runs with everything in them: each stage, each hero, cards, curses, blessings, shops, chests and bosses,
/// and some games are closed in the middle. On each stage the hero is as strong as a newcomer is on the first, and now
/// and then he ignores warnings. He rises each time he falls, so that each run reaches its boss; it counts as ended
/// where he fell first.
/// </summary>
sealed class WholeRuns(int runs, int seed, string? only, bool bosses, float? astra)
{
    /// <summary>
    /// The first limit is handed to RoomPatience for each room, the second bounds each wait in
    /// Until.
    /// </summary>
    const float LongestRoomSeconds = 240,
        LongestWaitSeconds = 60;
    /// <summary>
    /// Eight runs share one game and its files, so what one run leaves behind can show in the next.
    /// Fifteen falls end a run as given up.
    /// </summary>
    const int RunsOfOneGame = 8,
        MostFalls = 15,
        SlowMilliseconds = 16,
        BlessingsOfFloors = 4;

    /// <summary>
    /// A newcomer has that many times the power that the first stage recommends. Here every hero has it on his stage.
    /// </summary>
    const float Strength = 1.35f;

    static readonly PlayerType[] _heroes = [.. Enum.GetValues<PlayerType>().Where(HeroRecords.IsHero)];

    /// <summary>
    /// Choices of this class and of its helpers draw from this one source. An extra draw anywhere
    /// shifts the rest for the same seed.
    /// </summary>
    readonly Random _chance = new(seed);
    readonly Spread _times = new();
    /// <summary>
    /// The floor counts from 0 here and from 1 in the report.
    /// </summary>
    readonly SortedDictionary<(string Stage, int Floor), RoomFigures> _floors = [];
    readonly SortedDictionary<string, RoomFigures> _byHero = new(StringComparer.Ordinal),
        _layouts = new(StringComparer.Ordinal);
    readonly SeenOffers _offers = new();
    readonly Tally _met = new(),
        _done = new();
    readonly Findings _wrong = new();
    /// <summary>
    /// Kept when a closed game is opened again, since the saved run lies in it. A new game gets new
    /// files.
    /// </summary>
    ForgetfulFiles _files = new();
    /// <summary>
    /// Null while no game is open, which tells Try to begin one.
    /// </summary>
    GameDriver _driver;
    /// <summary>
    /// Stays set after the game is closed, because Tell still looks up what was never seen.
    /// </summary>
    Content _content;
    GameManager _game;
    /// <summary>
    /// Set by the event of the game in the middle of a step, and reset by SetOut before the next
    /// run.
    /// </summary>
    bool _isCleared;

    /// <summary>The game is to be closed once in this run, and wasn't yet.</summary>
    bool _mayClose;
    CampaignStageRoute[] _stages = [];

    /// <param name="only">A chapter, a difficulty or both; without it all stages are played.</param>
    /// <param name="bosses">Whether to skip all floors before the boss.</param>
    /// <param name="astra">
    /// How many levels of Astra the hero has for each stage. He gets no other strength then.
    /// </param>
    [Trial(
        "--whole-runs",
        "lets a bot play runs with everything in them, stage by stage and hero by hero, and reports where "
            + "they end; --only main_001, or only the floors of the --bosses"
    )]
    public static int Play(int runs = 1, int seed = 1, string? only = null, bool bosses = false, float? astra = null) =>
        new WholeRuns(runs, seed, only, bosses, astra).Try();

    int Try()
    {
        var megabytes = new List<double>();
        for (int run = 0; run < runs; run++)
        {
            // Names seed and run, so that a problem can be found again; stage and hero are added
            // once they are chosen.
            string where = $"run {seed}/{run}";
            try
            {
                // A run that failed or was given up has closed its game, so the next one begins a
                // new game before the eight are full.
                if (_driver is null || run % RunsOfOneGame == 0)
                    Begin(isNew: true, seed + run);
                CampaignStageRoute route = _stages[(run * 7 + seed) % _stages.Length];
                // The middle term shifts the heroes by one after each round, so that a stage
                // doesn't meet the same hero again and again. With seed 1, six stages and three
                // heroes, runs 0 and 6 play the same stage, but with heroes 1 and 0.
                PlayerType hero = _heroes[(run + run / _heroes.Length + seed) % _heroes.Length];
                where += $" ({route.chapterId} {route.difficulty} {route.stageIndex + 1}, {hero})";
                PlayRun(route, hero, where);
            }
            catch (Exception problem)
            {
                // A timeout explains itself by its message. Other exceptions are written with
                // their stack. The failed game is in an unknown state, so it is closed and the
                // next run is still played.
                _wrong.Add($"{where}: {(problem is TimeoutException ? problem.Message : problem)}");
                Leave();
            }
            TakeErrors(where);
            // Measured after a full collection, so a figure that rises from run to run shows
            // memory that is still held.
            megabytes.Add(Math.Round(GC.GetTotalMemory(forceFullCollection: true) / 1e6, 1));
        }
        if (_content is null)
            throw new ArgumentException("No run was played.");
        // Closes before the report, because closing may bring further errors that must be counted.
        Leave();
        Tell(megabytes);
        return _wrong.Count == 0 ? 0 : 1;
    }

    void Tell(List<double> megabytes)
    {
        // Adds up the same floor of all stages.
        var all = _floors
            .GroupBy(one => one.Key.Floor)
            .ToDictionary(group => group.Key + 1, group => RoomFigures.Sum(group.Select(one => one.Value)));
        Trials.Tell(
            new
            {
                runs,
                seed,
                done = _done,
                wrong = _wrong.Count,
                floors = all,
                stages = _floors
                    .GroupBy(one => one.Key.Stage)
                    .ToDictionary(
                        group => group.Key,
                        group => group.ToDictionary(one => one.Key.Floor + 1, one => one.Value)
                    ),
                heroes = _byHero,
                rooms = _layouts,
                roomsNeverSeen = _content
                    .All<RoomDatabase>()
                    .SelectMany(one => one.allRooms)
                    .Select(one => one.PrefabNameForSave)
                    .Where(name => !_layouts.ContainsKey(name))
                    .Distinct(),
                blessings = _offers.Blessings,
                blessingsNeverSeen = _offers.MissingBlessings(_content),
                gains = _offers.Gains,
                curses = _offers.Curses,
                bosses = _met,
                gainsNeverSeen = _offers.MissingGains(_content),
                cursesNeverSeen = _offers.MissingCurses(_content),
                stepMilliseconds = new
                {
                    median = _times.At(0.5),
                    of99In100 = _times.At(0.99),
                    most = _times.Most,
                    over16 = _times.Over(SlowMilliseconds),
                },
                megabytes,
            }
        );
    }

    void Begin(bool isNew, int number)
    {
        // The previous game ends first, and its errors are taken before it goes.
        Leave();
        if (isNew)
            _files = new();
        _driver = GameDriver.Start("1.Game", seed: number, files: _files);
        _content = _driver.Content;
        _game = _driver.Find<GameManager>();
        // Loads all sounds first, as the game does, so that no step has to.
        Game.Of<SoundBook>().ReadAll().GetAwaiter().GetResult();
        // The game is handed on when a room stands and no transition runs, as the callers act on
        // it at once.
        _driver.StepUntil(() => _game is { CurrentRoom: not null, onTransition: false }, LongestWaitSeconds);
        // Belongs to the manager of this game, so each new game needs its own subscription.
        _game.StageCleared += () => _isCleared = true;
        _stages =
        [
            .. Stages
                .Routes(_driver.Find<StageManager>().CampaignCatalog)
                .Where(route =>
                    only is null
                    || $"{route.chapterId} {route.difficulty}".Contains(only, StringComparison.OrdinalIgnoreCase)
                ),
        ];
        // The number divided by 8 chooses who has the blessings. With seed 1 the games of runs 0,
        // 8, 16 and 24 give 0, 1, 2 and 3, and the first of these four goes without. A game that
        // is opened again keeps what its files hold.
        SaveLoadDataManager save = _driver.Find<SaveLoadDataManager>();
        // Most players have unlocked all blessings, the others only have those that are free.
        if (isNew && number / RunsOfOneGame % 4 > 0)
            save.Server.unlockedBlessingItemIds = [.. _driver.Content.All<Bless>().Select(one => one.itemID)];
    }

    void Leave()
    {
        if (_driver is null)
            return;
        // Must come before Dispose, since the errors are read from the driver.
        TakeErrors("closing");
        _driver.Dispose();
        _driver = null;
    }

    void TakeErrors(string where)
    {
        if (_driver is not null)
            _wrong.TakeErrors(_driver, where);
    }

    void PlayRun(CampaignStageRoute route, PlayerType hero, string where)
    {
        // One run in four may be closed; PlayRoom then picks the moment with one chance in eight
        // for each room.
        _mayClose = _chance.Next(4) == 0;
        // Comes before the figures are set up, because the current stage is read from the save
        // that it changes.
        SetOut(route, hero);
        double begun = _driver.Game.Clock.RealTime;
        var run = new Run(_driver.Find<SaveLoadDataManager>().CurrentStage.ToString(), Known(_byHero, $"{hero}"))
        {
            Visitor = new Visitor(_driver, _chance),
        };
        PassFloors();
        while (!_isCleared && run.Falls < MostFalls)
        {
            // Cross returns from an unfinished run when another room has begun. The same room here
            // would mean that the run makes no headway.
            if (run.Room == _game.CurrentRoom)
                throw new TimeoutException("the same room again");
            PlayRoom(run, where);
            _offers.Note(_driver.Find<SaveLoadDataManager>());
        }
        // Laid and bought are counted for runs that were given up too, but not for those that
        // ended in an exception.
        _done.AddMany("laid", run.Visitor.Laid);
        _done.AddMany("bought", run.Visitor.Bought);
        if (_isCleared)
            _done.Add("finished");
        // Progress goes to the error stream and leaves standard output to the report.
        Console.Error.WriteLine(
            $"{where}: {run.Stage}, {(_isCleared ? "finished" : "given up")} with {run.Falls} falls after "
                + $"{_driver.Game.Clock.RealTime - begun:F0} s"
        );
        // While the game still asks whether he wants to rise, or when he fell together with the boss, no other run can
        // begin.
        if (!_isCleared || _game.ActivePlayer is not { CurrentHp: > 0 })
            Leave();
    }

    void PlayRoom(Run run, string where)
    {
        // The first room of a run starts with full health. Later the hero keeps his share of it.
        Player player = Strengthen(isNew: run.Room is null);
        if (_mayClose && _chance.Next(8) == 0)
        {
            // Cleared before the attempt, so a run tries this once, even if the moment turns out
            // to be wrong.
            _mayClose = false;
            if (TryClose(where))
            {
                // Visitor and hero belonged to the closed game and must be taken from the new one.
                run.Visitor = new(_driver, _chance);
                player = Strengthen(isNew: false);
            }
        }
        // Read after the possible closing, because the room from before it is gone with its game.
        RoomController room = run.Room = _game.CurrentRoom;
        // Zero means not yet measured. The value includes the strength just given, so Growth shows
        // what the run itself adds.
        if (run.OwnAttack == 0)
            run.OwnAttack = player.AttackDamage;
        int floor = _driver.Find<SaveLoadDataManager>().CurrentFloorInStage;
        // A room beside the floors gets figures that are thrown away, so it doesn't distort the
        // floor. Its layout is counted under its type instead.
        bool isBeside = room.roomData.IsBesideFloors;
        RoomFigures figures = isBeside ? new() : Known(_floors, (run.Stage, floor)),
            ofLayout = Known(_layouts, isBeside ? $"{room.roomData.roomType}" : room.roomData.PrefabName ?? "?");
        if (room.SpawnedEnemies.OfType<EnemyBoss>().FirstOrDefault() is { } boss)
            _met.Add(boss.enemyType.ToString());
        int before = run.Falls;
        double entered = _driver.Game.Clock.RealTime;
        Cross(room, player, run, figures, $"{room.roomData.PrefabName} on floor {floor + 1} of {run.Stage}");
        // Summed over the visits: 150 attack after a start with 100 adds 1.5.
        figures.Growth += player.AttackDamage / run.OwnAttack;
        // After the first fall a run no longer reaches floors, since it counts as ended there. The
        // floor of that fall is both reached and ended.
        if (before == 0 && !isBeside)
            figures.Reached++;
        if (before == 0 && run.Falls > 0)
        {
            figures.Ended++;
            run.OfHero.Ended++;
        }
        // Cross has already added falls and seconds to the figures of the floor. The loop below
        // adds them to hero and layout, and the floor stays out of it so that nothing counts
        // twice.
        figures.Count(run.Falls - before);
        foreach (RoomFigures others in new[] { run.OfHero, ofLayout })
        {
            others.Count(run.Falls - before);
            others.Falls += run.Falls - before;
            others.Seconds += _driver.Game.Clock.RealTime - entered;
        }
    }

    void SetOut(CampaignStageRoute route, PlayerType hero)
    {
        _isCleared = false;
        ServerAuthorityData upgrades = _driver.Find<SaveLoadDataManager>().Server;
        // Rounds halves to the even number: 2.5 on the third stage is 7.5 and gives 8, on the
        // first it gives 2. Without astra both levels become 0.
        upgrades.astraAttackLevel = upgrades.astraHpLevel = (int)MathF.Round((astra ?? 0) * (route.stageIndex + 1));
        _game.TryChangePlayer(hero, -1);
        Until(RunStart.Enter(_driver, () => StageEntry.Begin(route)), "the first room");
        // If the floors before the boss are skipped, four more blessings are asked for, as the
        // hero can't gather them on his way.
        RunStart.Equip(_driver, _chance, moreBlessings: bosses ? BlessingsOfFloors : 0);
    }

    /// <summary>Skips all floors before the boss, if only he counts.</summary>
    void PassFloors()
    {
        while (bosses && !_game.IsCurrentFloorFinalContentFloor())
        {
            // Remembered so that the wait ends with another room and not at once with the old one.
            RoomController left = _game.CurrentRoom;
            _game.MoveToNextFloor();
            Until(() => _game.CurrentRoom != left && Whereabouts.IsInRun, "the next floor");
        }
    }

    Player Strengthen(bool isNew)
    {
        if (_game.ActivePlayer is not { AttributeSystem: var stats, HealthSystem: var health } hero)
            throw new InvalidOperationException("Nobody plays.");
        // Taken before the maximum changes: 30 of 120 is a quarter, and becomes 50 when the
        // maximum grows to 200.
        double part = health.CurrentHp / (double)Math.Max(1, health.MaxHp);
        // The strength given for the last room must go before his power is measured, or it would
        // count as his own and the new one would come out too small.
        stats.RemoveAllModifiersFromSource(typeof(WholeRuns));
        StageSetting? setting = _driver.Find<StageManager>().Settings.OfRun;
        float more = 0;
        if (astra is null)
        {
            float power =
                Strength * _driver.Find<StageManager>().CampaignCatalog.CalculateRecommendedCombatPower(setting);
            // What is missing becomes a percentage. If 1000 is recommended, the goal is 1350, and
            // a hero with 900 gets half as much again. One who is stronger than the goal isn't
            // weakened.
            more = MathF.Max(0, power / MathF.Max(1, stats.GetCombatPower()) - 1);
        }
        foreach (StatType stat in new[] { StatType.Attack, StatType.Hp })
            stats.AddModifier(stat, new(more, ModifierType.Percent, typeof(WholeRuns), StatModifierLayer.Etc));
        // The new maximum must be known before the health below is set from it.
        stats.ForceRecalculate();
        // In later rooms at least 1 health is left, so that the change of strength can't kill him.
        if (isNew)
            health.RestoreFullHealth();
        else
            health.SetCurrentHealth(Math.Max(1, (int)(part * health.MaxHp)), health.CurrentShield, 0);
        return hero;
    }

    /// <returns>False when the game can't be closed at this moment.</returns>
    bool TryClose(string where)
    {
        // Play goes on for up to four seconds first, so that the game is closed in the middle of a
        // room and not just at its door. He may fall or a popup may open meanwhile, hence the
        // questions afterwards.
        _driver.Run((float)_chance.NextDouble() * 4);
        if (
            _game.ActivePlayer is not { IsDie: false, CurrentHp: > 0 }
            || UIManager.Instance.CurrentOpenPopup is not null
            || _game.onTransition
        )
            return false;
        CloseAndGoOn(where);
        _done.Add("closed");
        return true;
    }

    void CloseAndGoOn(string where)
    {
        SaveLoadDataManager save = _driver.Find<SaveLoadDataManager>();
        // Run and floor are noted now, since this save goes with its game; they are compared with
        // the new one at the end.
        string run = save.ActiveRun.runId;
        int floor = save.CurrentFloorInStage;
        save.SaveRuntimeCheckpointAtGateway(immediate: true);
        // Saving must be finished before Begin closes the game, or the files might lack the
        // checkpoint.
        _driver.FinishSaving();
        Begin(isNew: false, _chance.Next());
        Until(() => Popups.Get<ContinuePopup>().IsOpen, "the question whether the run goes on");
        _driver.Run(0.5f);
        _driver.Click(Popups.Get<ContinuePopup>().confirmButton);
        Until(() => Whereabouts.IsInRun, "the room that was closed");
        // Fetched again, because the variable still points into the closed game.
        save = _driver.Find<SaveLoadDataManager>();
        if (save.ActiveRun.runId != run || save.CurrentFloorInStage != floor)
            _wrong.Add(
                $"{where}: {run} on floor {floor} goes on as {save.ActiveRun.runId} on floor "
                    + $"{save.CurrentFloorInStage}"
            );
    }

    void Cross(RoomController room, Player hero, Run run, RoomFigures figures, string where)
    {
        var crossing = new Crossing(_driver, room, hero, run.Visitor, _chance, () => _chance.Next(8) > 0);
        var patience = new RoomPatience(_driver.Game.Clock, room, LongestRoomSeconds);
        // Adds up each loss as a share of the full health, and healing takes nothing off. From 100
        // to 70, healed, then from 100 to 80 makes 0.5.
        double lost = 0;
        int health = hero.CurrentHp;
        for (
            long step = 0;
            !_isCleared && (_game.CurrentRoom == room || _game.CurrentRoomPhase == GameManager.RoomPhase.None);
            step++
        )
        {
            // The game moves first, so what follows judges the new state.
            Step(where);
            if (hero.CurrentHp < health)
                lost += Math.Min(1, (health - hero.CurrentHp) / (double)Math.Max(1, hero.MaxHp));
            health = hero.CurrentHp;
            // A room that takes too long is reported as stuck, but the run goes on until patience
            // is over.
            patience.Help(() =>
            {
                figures.Stuck++;
                _wrong.Add(
                    $"{where}: no end after {LongestRoomSeconds} s, "
                        + $"{RoomFights.FoesLeft(room)}, {Whereabouts.Describe()}"
                );
            });
            if (patience.IsOver)
                throw new TimeoutException($"{where}: no way out, {Whereabouts.Describe()}");
            if (PopupCanvasManager.Instance.IsRevivalOffered)
            {
                // The keys are released before he rises, so that nothing held from before the fall
                // moves him afterwards.
                crossing.Fighter.LetGo();
                run.Falls++;
                figures.Falls++;
                // The last fall isn't answered. The question stays open, and PlayRun closes the
                // game because of it.
                if (run.Falls >= MostFalls)
                    break;
                Rise(hero);
                health = hero.CurrentHp;
                continue;
            }
            // Looked at after the offer to rise, so a result here means that the run ended without
            // that question.
            if (TransitionCanvasManager.Instance.IsResultPanelVisible())
                throw new TimeoutException($"{where}: the hero fell and nobody asked him, falls={run.Falls}");
            // In the game a hero may rise only once, here as often as he falls.
            hero.ResurrectionAvailable = true;
            crossing.Act(step);
        }
        // Nothing may stay pressed when the next room begins with a new Crossing.
        crossing.Fighter.LetGo();
        figures.Seconds += patience.Seconds;
        figures.Lost += lost;
        if (lost <= 0)
            figures.Unhurt++;
    }

    void Rise(Player hero)
    {
        _driver.Run(0.5f);
        Popups.Get<ResurrectPopupUI>().Close();
        hero.Resurrect((int)hero.MaxHp, 2);
        hero.ResurrectionAvailable = true;
        // Waits until the offer is gone, or Cross would count the same fall again.
        Until(() => !PopupCanvasManager.Instance.IsRevivalOffered, "The end of the question");
    }

    /// <summary>
    /// Passes Step on as the way to advance, so that steps spent waiting are measured too. The text
    /// names both the place of a slow step and what was waited for.
    /// </summary>
    void Until(Func<bool> happened, string what) =>
        _driver.StepUntil(happened, LongestWaitSeconds, () => Step(what), what);

    void Step(string where)
    {
        // Asked before the step, so a step that begins under a cover is left out even if the cover
        // is lifted during it.
        bool isCovered = _driver.Find<TransitionCanvasManager>().IsCovered;
        // This advances the game as well as timing it, so it must run before the return for
        // covered steps.
        StepWork work = StepWork.Measure(_driver);
        if (isCovered)
            return;
        _times.Add(work.Milliseconds);
        if (work.Milliseconds > SlowMilliseconds)
            Console.Error.WriteLine(
                $"{work}: {where}, {_driver.Game.Clock.Time:F1}, "
                    + $"popup {UIManager.Instance.CurrentOpenPopup?.Object.Name}"
            );
    }

    /// <summary>
    /// Creates and stores the figures at the first request. Callers get the stored object itself,
    /// so what they add ends up in the report.
    /// </summary>
    static RoomFigures Known<T>(SortedDictionary<T, RoomFigures> all, T of)
        where T : notnull => all.TryGetValue(of, out RoomFigures? known) ? known : all[of] = new();

    /// <summary>One hero's way through one stage.</summary>
    sealed class Run(string stage, RoomFigures ofHero)
    {
        public string Stage => stage;
        public RoomFigures OfHero => ofHero;
        /// <summary>
        /// Can be replaced, because a visitor is bound to the driver of one game.
        /// </summary>
        public Visitor Visitor { get; set; }

        /// <summary>The last room that he has entered.</summary>
        public RoomController? Room { get; set; }
        /// <summary>
        /// Grows in Cross. PlayRoom compares it before and after a room to find the falls there.
        /// </summary>
        public int Falls { get; set; }

        /// <summary>His attack at the beginning of the run.</summary>
        public float OwnAttack { get; set; }
    }
}
