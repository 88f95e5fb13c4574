/// <summary>
/// Plays whole runs with everything in them: each stage, each hero, cards, curses, blessings, shops, chests and bosses,
/// and some games are closed in the middle. On each stage the hero is as strong as a newcomer is on the first, and now
/// and then he ignores warnings. He rises each time he falls, so that each run reaches its boss; it counts as ended
/// where he fell first.
/// </summary>
sealed class WholeRuns(int runs, int seed, string? only, bool bosses, float? astra, bool unwatched)
{
    const float LongestRoomSeconds = 360;
    const int RunsOfOneGame = 8,
        MostFalls = 15,
        BlessingsOfFloors = 4,
        StepsBetweenPresses = 2400;

    /// <summary>
    /// A newcomer has that many times the power that the first stage recommends. Here every hero has it on his stage.
    /// </summary>
    const float Strength = 1.35f;

    static readonly PlayerType[] _heroes = [.. Enum.GetValues<PlayerType>().Where(HeroRecords.IsHero)];

    readonly Random _chance = new(seed);
    readonly WholeRunsFigures _figures = new();
    readonly ReopenedGame _played = new();
    CampaignStageRoute[] _stages = [];

    /// <summary>Presses something beside the fight now and then. Null while nobody watches.</summary>
    Curiosity? _hand;

    /// <summary>How to play the run again, and what it is.</summary>
    string _where = "";

    /// <summary>The game is to be closed once in this run, and wasn't yet.</summary>
    bool _mayClose;

    GameDriver Driver => _played.Driver;
    GameManager Manager => _played.Manager;
    Findings Wrong => _played.Wrong;

    bool IsPlaying => !Manager.InGamePlayPauseCheck() && UIManager.Instance.CurrentOpenPopup is null;
    bool IsWon => TransitionCanvasManager.Instance.IsResultPanelVisible() && Manager.ActivePlayer is { IsDie: false };

    /// <param name="only">A chapter, a difficulty or both; without it all stages are played.</param>
    /// <param name="bosses">Whether to skip all floors before the boss.</param>
    /// <param name="astra">
    /// How many levels of Astra the hero has for each stage. He gets no other strength then.
    /// </param>
    /// <param name="unwatched">Whether nobody looks for what must never be, so that only the game takes time.</param>
    [Trial(
        "--whole-runs",
        "lets a bot play runs with everything in them, stage by stage and hero by hero, and reports where "
            + "they end; --only main_001, or only the floors of the --bosses"
    )]
    public static int Play(
        int runs = 8,
        int seed = 1,
        string? only = null,
        bool bosses = false,
        float? astra = null,
        bool unwatched = false
    ) => new WholeRuns(runs, seed, only, bosses, astra, unwatched).Try();

    int Try()
    {
        if (!unwatched)
        {
            _played.Watched = () => _where;
            _hand = new(() => Driver, _chance, Wrong, () => _where);
        }
        for (int run = 0; run < runs; run++)
        {
            _where = $"--whole-runs {run + 1} --seed {seed}";
            try
            {
                if (!_played.IsOpen || run % RunsOfOneGame == 0)
                    Begin(seed + run);
                CampaignStageRoute route = _stages[(run * 7 + seed) % _stages.Length];
                PlayerType hero = _heroes[(run + run / _heroes.Length + seed) % _heroes.Length];
                if (!unwatched)
                    Watch.Vary(Driver, run + seed);
                _where += $" ({route.chapterId} {route.difficulty} {route.stageIndex + 1}, {hero})";
                PlayRun(route, hero);
            }
            catch (Exception problem)
            {
                Wrong.Add($"{_where}: {(problem is TimeoutException ? problem.Message : problem)}");
                _played.Close();
            }
            _played.TakeErrors(_where);
            _figures.Megabytes.Add(Math.Round(GC.GetTotalMemory(forceFullCollection: true) / 1e6, 1));
        }
        if (_stages.Length == 0)
            throw new ArgumentException("No run was played.");
        _played.Close();
        _figures.Tell(runs, seed, Wrong.Count, _played.StepTimes);
        return Wrong.Count == 0 ? 0 : 1;
    }

    void Begin(int number)
    {
        _played.Begin(number);
        _stages =
        [
            .. Stages
                .Routes(Driver.Find<StageManager>().CampaignCatalog)
                .Where(route =>
                    only is null
                    || $"{route.chapterId} {route.difficulty}".Contains(only, StringComparison.OrdinalIgnoreCase)
                ),
        ];
        // Most players have unlocked all blessings, the others only have those that are free.
        if (number / RunsOfOneGame % 4 > 0)
            Driver.Find<SaveLoadDataManager>().Server.unlockedBlessingItemIds =
            [
                .. Driver.Content.All<Bless>().Select(one => one.itemID),
            ];
    }

    void PlayRun(CampaignStageRoute route, PlayerType hero)
    {
        _mayClose = _chance.Next(4) == 0;
        SetOut(route, hero);
        var run = new Run(Driver.Find<SaveLoadDataManager>().CurrentStage.ToString(), _figures.OfHero(hero))
        {
            Visitor = new Visitor(Driver, _chance),
        };
        double secondsBefore = run.OfHero.Seconds;
        PassFloors();
        while (!IsWon && run.Falls < MostFalls)
        {
            if (run.Room == Manager.CurrentRoom)
                throw new TimeoutException("the same room again");
            PlayRoom(run);
            _figures.Offers.Note(Driver.Find<SaveLoadDataManager>());
        }
        _figures.Done.AddMany("laid", run.Visitor.Laid);
        _figures.Done.AddMany("bought", run.Visitor.Bought);
        if (IsWon)
            _figures.Done.Add("finished");
        Console.Error.WriteLine(
            $"{_where}: {run.Stage}, {(IsWon ? "finished" : "given up")} with {run.Falls} falls after "
                + $"{run.OfHero.Seconds - secondsBefore:F0} s"
        );
        ComeHome();
    }

    /// <summary>He reads the result, as players do, and the next run begins in the camp.</summary>
    void ComeHome()
    {
        const float ReadingSeconds = 3;
        if (IsWon)
        {
            _played.Until(() => Results.WayOn(Driver) is not null, "the result");
            Driver.Run(ReadingSeconds);
            Results.Read(Driver);
        }
        else
            Manager.ReturnToCamp(restoreHubPreparation: false, suppressDailyGiftAutoOpen: true);
        _played.Until(() => Whereabouts.IsHome, "the camp");
        Driver.Run(ReadingSeconds);
    }

    void PlayRoom(Run run)
    {
        Player player = Strengthen(isNew: run.Room is null);
        if (_mayClose && _chance.Next(8) == 0)
        {
            _mayClose = false;
            if (TryClose())
            {
                run.Visitor = new(Driver, _chance);
                player = Strengthen(isNew: false);
            }
        }
        RoomController room = run.Room = Manager.CurrentRoom;
        if (run.OwnAttack == 0)
            run.OwnAttack = player.AttackDamage;
        int floor = Driver.Find<SaveLoadDataManager>().CurrentFloorInStage;
        bool isBeside = room.roomData.IsBesideFloors;
        RoomFigures figures = isBeside ? new() : _figures.OfFloor(run.Stage, floor),
            ofLayout = _figures.OfRoom(isBeside ? $"{room.roomData.roomType}" : room.roomData.PrefabName ?? "?");
        if (room.SpawnedEnemies.OfType<EnemyBoss>().FirstOrDefault() is { } boss)
            _figures.Bosses.Add(boss.enemyType.ToString());
        int before = run.Falls;
        double entered = Driver.Game.Clock.RealTime;
        Cross(room, player, run, figures, $"{room.roomData.PrefabName} on floor {floor + 1} of {run.Stage}");
        figures.Growth += player.AttackDamage / run.OwnAttack;
        if (before == 0 && !isBeside)
            figures.Reached++;
        if (before == 0 && run.Falls > 0)
        {
            figures.Ended++;
            run.OfHero.Ended++;
        }
        figures.Count(run.Falls - before);
        foreach (RoomFigures others in new[] { run.OfHero, ofLayout })
        {
            others.Count(run.Falls - before);
            others.Seconds += Driver.Game.Clock.RealTime - entered;
        }
    }

    void SetOut(CampaignStageRoute route, PlayerType hero)
    {
        ServerAuthorityData upgrades = Driver.Find<SaveLoadDataManager>().Server;
        upgrades.astraAttackLevel = upgrades.astraHpLevel = (int)MathF.Round((astra ?? 0) * (route.stageIndex + 1));
        Manager.TryChangePlayer(hero, -1);
        _played.Until(TriedRun.Enter(Driver, () => StageEntry.Begin(route)), "the first room");
        TriedRun.Equip(Driver, _chance, moreBlessings: bosses ? BlessingsOfFloors : 0);
    }

    /// <summary>Skips all floors before the boss, if only he counts.</summary>
    void PassFloors()
    {
        while (bosses && !Manager.IsCurrentFloorFinalContentFloor())
        {
            RoomController left = Manager.CurrentRoom;
            Manager.MoveToNextFloor();
            _played.Until(() => Manager.CurrentRoom != left && Whereabouts.IsInRun, "the next floor");
        }
    }

    Player Strengthen(bool isNew)
    {
        if (Manager.ActivePlayer is not { AttributeSystem: var stats, HealthSystem: var health } hero)
            throw new InvalidOperationException("Nobody plays.");
        double part = health.CurrentHp / (double)Math.Max(1, health.MaxHp);
        stats.RemoveAllModifiersFromSource(typeof(WholeRuns));
        StageSetting? setting = Driver.Find<StageManager>().Settings.OfRun;
        float more = 0;
        if (astra is null)
        {
            float power =
                Strength * Driver.Find<StageManager>().CampaignCatalog.CalculateRecommendedCombatPower(setting);
            more = MathF.Max(0, power / MathF.Max(1, stats.GetCombatPower()) - 1);
        }
        foreach (StatType stat in new[] { StatType.Attack, StatType.Hp })
            stats.AddModifier(stat, new(more, ModifierType.Percent, typeof(WholeRuns), StatModifierLayer.Etc));
        stats.ForceRecalculate();
        if (isNew)
            health.RestoreFullHealth();
        else
            health.SetCurrentHealth(Math.Max(1, (int)(part * health.MaxHp)), health.CurrentShield, 0);
        return hero;
    }

    /// <returns>False when the game can't be closed at this moment.</returns>
    bool TryClose()
    {
        Driver.Run((float)_chance.NextDouble() * 4);
        if (
            Manager.ActivePlayer is not { IsDie: false, CurrentHp: > 0 }
            || UIManager.Instance.CurrentOpenPopup is not null
            || Manager.onTransition
        )
            return false;
        _played.Reopen(_chance.Next(), _where);
        _figures.Done.Add("closed");
        return true;
    }

    void Cross(RoomController room, Player hero, Run run, RoomFigures figures, string where)
    {
        var crossing = new Crossing(Driver, room, hero, run.Visitor, _chance, () => _chance.Next(8) > 0);
        double entered = Driver.Game.Clock.RealTime,
            lost = 0;
        var patience = new RoomPatience(Driver.Game.Clock, room, LongestRoomSeconds);
        int health = hero.CurrentHp;
        for (
            long step = 0;
            !IsWon && (Manager.CurrentRoom == room || Manager.CurrentRoomPhase == GameManager.RoomPhase.None);
            step++
        )
        {
            _played.Step(where);
            if (hero.CurrentHp < health)
                lost += Math.Min(1, (health - hero.CurrentHp) / (double)Math.Max(1, hero.MaxHp));
            health = hero.CurrentHp;
            patience.Help(() =>
            {
                figures.Stuck++;
                Wrong.Add(
                    $"{where}: no end after {LongestRoomSeconds} s, "
                        + $"{RoomFights.FoesLeft(room)}, {Whereabouts.Describe()}"
                );
            });
            if (patience.IsOver)
                throw new TimeoutException($"{where}: no way out, {Whereabouts.Describe()}");
            if (PopupCanvasManager.Instance.IsRevivalOffered)
            {
                crossing.Fighter.LetGo();
                run.Falls++;
                if (run.Falls >= MostFalls)
                    break;
                Rise(hero);
                // The run would have ended here, so nothing is wrong with a room that takes longer.
                patience = new(Driver.Game.Clock, room, LongestRoomSeconds);
                health = hero.CurrentHp;
                continue;
            }
            if (!IsWon && TransitionCanvasManager.Instance.IsResultPanelVisible())
                throw new TimeoutException($"{where}: the hero fell and nobody asked him, falls={run.Falls}");
            // In the game a hero may rise only once, here as often as he falls.
            hero.ResurrectionAvailable = true;
            if (_hand is not null && step % StepsBetweenPresses == StepsBetweenPresses - 1 && IsPlaying)
            {
                crossing.Fighter.LetGo();
                _hand.Press();
                _hand.Leave();
                continue;
            }
            crossing.Act(step);
        }
        crossing.Fighter.LetGo();
        figures.Seconds += Driver.Game.Clock.RealTime - entered;
        figures.Lost += lost;
        if (lost <= 0)
            figures.Unhurt++;
    }

    void Rise(Player hero)
    {
        Driver.Run(0.5f);
        Popups.Get<ResurrectPopupUI>().Close();
        hero.Resurrect((int)hero.MaxHp, 2);
        hero.ResurrectionAvailable = true;
        _played.Until(() => !PopupCanvasManager.Instance.IsRevivalOffered, "The end of the question");
    }

    /// <summary>One hero's way through one stage.</summary>
    sealed class Run(string stage, RoomFigures ofHero)
    {
        public string Stage => stage;
        public RoomFigures OfHero => ofHero;
        public Visitor Visitor { get; set; }

        /// <summary>The last room that he has entered.</summary>
        public RoomController? Room { get; set; }
        public int Falls { get; set; }

        /// <summary>His attack at the beginning of the run.</summary>
        public float OwnAttack { get; set; }
    }
}
