/// <summary>
/// Simulates weeks of a player who comes every day for some runs. Days before the given one are not played: he is only
/// given what they would have brought. So any stretch can be looked at on its own, or what he owns on each day without
/// a single fight.
/// </summary>
sealed class MonthOfPlay(int days, int from, int runs, int seed, int looking, string hero)
{
    const int LastNormalStage = 50,
        MineAfterStage = 5;

    /// <summary>
    /// How many stages a day brings on average, as played days have shown. The first days bring more, until he is that
    /// many stages ahead.
    /// </summary>
    const double StagesOfFirstDays = 2,
        StagesAhead = 5,
        StagesADay = 1.05;

    /// <summary>What an average run pays, as a part of what a victory pays.</summary>
    const double PartOfRun = 0.75;

    /// <summary>After that many lost runs in a day he plays an old stage again, to get all its stars.</summary>
    const int MostLost = 2,
        AllStars = 3;

    /// <summary>That many stages before the newest one still pay in full.</summary>
    const int FullyPaidStages = 5;

    /// <summary>What a day that isn't played brings him.</summary>
    const int KeysADay = 3,
        Floors = 10,
        GemsOfChest = 130,
        FragmentsOfChest = 25,
        GemsOfRun = 20,
        GemsOfStage = 50;

    /// <summary>The special modes in which he spends his keys.</summary>
    static readonly GameModeType[] _modes = [GameModeType.GoldenGhoul, GameModeType.Stardust];

    /// <summary>He looks at one of each on every day.</summary>
    static readonly GameModeType[] _puzzles = [GameModeType.IcePuzzle, GameModeType.Sokoban];

    readonly Random _chance = new(seed);
    readonly MetThings _met = new();
    Regular _player;
    RegularSpending _spending;
    int _failed,
        _lost;

    [Trial(
        "--month",
        "goes through that many days with some runs on each, plays those from the given one on, and reports "
            + "for each day what the player owns, and at the end what he has met most often"
    )]
    public static int Play(
        int days = 1,
        int from = 1,
        int runs = 4,
        int seed = 1,
        int looking = 90,
        string hero = "Warrior"
    ) => new MonthOfPlay(days, from, runs, seed, looking, hero).TryAll();

    int TryAll()
    {
        string where = $"--month {days} --from {from} --runs {runs} --seed {seed} --looking {looking} --hero {hero}";
        using (_player = new(_chance, Enum.Parse<PlayerType>(hero), watched: () => where, met: _met))
        {
            _spending = new RegularSpending(_player);
            for (int day = 1; day <= days; day++)
                LiveThrough(day);
        }
        _met.Tell();
        // What went wrong since the last start of the game is counted when it ends.
        return _failed + _player.Wrong == 0 ? 0 : 1;
    }

    void LiveThrough(int day)
    {
        if (day > 1)
            _player.ComeTomorrow();
        _player.TakeGifts();
        if (day < from)
            PayDay(day);
        _spending.Spend();
        _player.Restart();
        _spending.SpendSeeds();
        Try(DigMine);
        var told = new List<string>();
        if (day >= from)
        {
            _lost = 0;
            for (int run = 0; run < runs; run++)
                Try(() => told.Add(Run()));
            foreach (GameModeType mode in _modes)
            {
                bool hasLost = false;
                for (int key = 0; key < KeysADay && Level(mode) > 0; key++)
                    Try(() => told.Add(Visit(mode, ref hasLost)));
            }
            foreach (GameModeType puzzle in _puzzles)
                Try(() => LookAt(puzzle));
            Try(new CampWalk(_player.Driver, _chance).TakeQuests);
        }
        _player.Tell(day, told);
    }

    void Try(Action part)
    {
        try
        {
            part();
        }
        catch (TimeoutException problem)
        {
            _failed++;
            Console.Error.WriteLine(problem.Message);
            _player.Restart();
            _player.Until(GoHome, "the way out of a run that failed");
        }
        CloseAll();
        _spending.SpendSeeds();
    }

    /// <summary>He pays for nothing while something is open, whose numbers would seem to be the price.</summary>
    void CloseAll()
    {
        UIManager.Instance.ForceCloseAll();
        _player.Until(
            () => IsAtHome() && Whereabouts.IsFreeInCamp && UIManager.Instance.CurrentOpenPopup is null,
            "the camp with nothing open"
        );
    }

    void PayDay(int day)
    {
        int before = ClearedBy(day - 1),
            after = ClearedBy(day);
        _player.ClearTo(Math.Min(LastNormalStage, after));
        _player.Give("StarSeed", (int)(runs * PartOfRun * StarSeedReward.Amount(before + 1, Floors, 1, 1)));
        _player.Give("StarGem", GemsOfChest + GemsOfRun * runs + GemsOfStage * (after - before));
        _player.GiveFragments(FragmentsOfChest);
        foreach (GameModeType mode in _modes)
            if (Level(mode) is > 0 and var level)
                foreach (StageClearRewardEntry reward in Table(mode).GetRow(level).clearRewards)
                    _player.Give($"{reward.itemType}", KeysADay * reward.amount);
    }

    int ClearedBy(int day) => (int)Math.Min(day * StagesOfFirstDays, StagesAhead + day * StagesADay);

    EventModeLevelTableAsset Table(GameModeType mode) =>
        _player.Driver.Find<StageManager>().eventModeLevelTables.Single(table => table.mode == mode);

    /// <summary>The highest level that he can have won; 0 before the mode is open.</summary>
    int Level(GameModeType mode)
    {
        EventModeLevelTableAsset table = Table(mode);
        if (_player.Cleared < table.fromStage)
            return 0;
        if (mode == GameModeType.Stardust)
            return _player.Driver.Find<AstraManager>().GetUnlockedStardustLevel();
        float coefficient = _player.Driver.Find<StageManager>().CampaignCatalog.recommendedCombatPowerCoefficient;
        return Math.Clamp(table.rows.Count(IsMatch), 1, table.rows.Count);

        bool IsMatch(EventModeLevelRow row) =>
            RecommendedPower.Of(row.enemyHpMultiplier, row.enemyAtkMultiplier, coefficient) <= _player.Power;
    }

    void DigMine()
    {
        if (_player.Cleared < MineAfterStage)
            return;
        var digger = new MineDigger(_player.Driver, _chance);
        digger.Enter();
        while (HiddenMineLocalState.GoldenPickaxe > 0)
            if (HiddenMineLocalState.StoneObtainedThisFloor)
                digger.GoDown();
            else
                digger.Dig();
        Leave();
        CloseAll();
        _spending.WearStones();
    }

    void LookAt(GameModeType puzzle)
    {
        if (!SpecialMode.Of(puzzle)!.IsOpen) // Every puzzle is a mode.
            return;
        _player.Until(ModeTrial.Enter(puzzle, 1, 1), "the way into a puzzle");
        _player.Until(static () => Whereabouts.IsInRun, "a puzzle");
        Leave();
    }

    void Leave()
    {
        _player.Wait(2);
        _player.Game.RequestExitSpecialModeToCampImmediate();
        _player.Until(IsAtHome, "the way out of a special mode");
    }

    /// <summary>Plays a special mode once. After a defeat he chooses the level below.</summary>
    string Visit(GameModeType mode, ref bool hasLost)
    {
        CloseAll();
        int level = EventModeData.GetUnlockedModeLevel(mode);
        if (hasLost && mode == GameModeType.GoldenGhoul)
            level--;
        level = Math.Max(1, level);
        Task<bool> entered = ModeTrial.Enter(mode, level, 1);
        _player.Until(entered, "the price of a special mode");
        string end = entered.Result ? Fight() : "no key";
        hasLost |= end != "won";
        return $"{mode} {level}: {end}";
    }

    string Run()
    {
        SaveLoadDataManager save = _player.Save;
        var shopper = new Shopper(_player.Driver, _chance) { IsSensible = true };
        var walk = new CampWalk(_player.Driver, _chance);
        _player.Until(() => IsAtHome() && shopper.Step() && walk.GoToLobby(), "the way into the camp");
        walk.VisitAltars();
        _player.Until(() => IsAtHome() && shopper.Step() && walk.GoToGate(), "the way to the gate");
        _player.Wait(1.5);
        bool isAgain =
            UIManager.Instance.CurrentOpenPopup is CampaignStageSelectionPopupUI map
            && (IsCleared(map) ? ChooseOther(map) : _lost >= MostLost && ChooseForStars(map));
        walk.SetOut();
        _player.Until(() => _player.Game.CurrentState == GameManager.GameState.InRun, "the way into a run");
        int stage = save.ActiveRun.campaignRoute is { IsValid: true } route
            ? route.stageIndex + 1
            : save.ActiveRun.normalStageIndex + 1;
        string end = Fight();
        if (!isAgain && end != "won")
            _lost++;
        return $"{stage}{(isAgain ? " again" : "")}: {end}";
    }

    static bool IsCleared(CampaignStageSelectionPopupUI map) =>
        CampaignProgressService.IsStageCleared(map.Choice.Chosen.Route);

    /// <summary>
    /// Nothing is new in this chapter, so he turns to the other one; when he has cleared that, too, to any of its
    /// stages. False when he hasn't.
    /// </summary>
    bool ChooseOther(CampaignStageSelectionPopupUI map)
    {
        _player.Driver.Click(map.Choice.CanTurn(1) ? map.chapterRightButton : map.chapterLeftButton);
        if (!IsCleared(map))
            return false;
        StageChoice choice = map.Choice;
        int open = choice.CountOpen(CampaignDifficulty.Normal) + choice.CountOpen(CampaignDifficulty.Hard);
        for (int steps = _chance.Next(open); steps > 0; steps--)
            _player.Driver.Click(map.stageLeftButton);
        return true;
    }

    /// <summary>Chooses an old stage that still pays in full and lacks stars. False when there is none.</summary>
    bool ChooseForStars(CampaignStageSelectionPopupUI map)
    {
        StageChoice choice = map.Choice;
        if (choice.Difficulty != CampaignDifficulty.Normal)
            return false;
        int newest = choice.Stage;
        for (int stage = Math.Max(0, newest - FullyPaidStages); stage < newest; stage++)
            if (CampaignProgressService.GetMaxStars(choice.At(CampaignDifficulty.Normal, stage).Route) < AllStars)
            {
                while (choice.Stage > stage)
                    _player.Driver.Click(map.stageLeftButton);
                return true;
            }
        return false;
    }

    string Fight()
    {
        // When he arrives with a blessing in his hand, the run waits until it is on the board.
        _player.Until(
            () =>
                _player.Game
                    is { onTransition: false, CurrentState: GameManager.GameState.InRun, CurrentRoom: not null } game
                && (
                    UIManager.Instance.CurrentOpenPopup is BlessBingoPopup
                    || game.CurrentRoomPhase != GameManager.RoomPhase.None && !game.InGamePlayPauseCheck()
                ),
            "the first room"
        );
        var venture = new Venture(_player.Driver, _chance, looking);
        venture.Go();
        _player.Until(GoHome, "the way home");
        _player.Wait(1); // Until he has seen what he has won, he spends nothing.
        return venture.ToString();
    }

    bool GoHome()
    {
        if (UIManager.Instance.CurrentOpenPopup is ContinuePopup { canvasGroup.isLocked: false })
            _player.Driver.GiveUpOldRun();
        if (Popups.Get<ResurrectPopupUI>() is { IsOpen: true } question)
            _player.Driver.Click(question.GiveUpButton);
        Results.Read(_player.Driver);
        return IsAtHome();
    }

    bool IsAtHome()
    {
        if (_chance.Next(60) == 0)
            FinishReading();
        return Whereabouts.IsHome;
    }

    /// <summary>Closes what opens in the camp: the list of modes, the finds from the mine, and news.</summary>
    static void FinishReading()
    {
        if (UIManager.Instance.CurrentOpenPopup is { IsOpen: true } popup and (EventModePopupUI or RewardPopup))
            popup.Close();
        if (PopupCanvasManager.InstanceOrNone is { IsTutorialContentsOpenPopupOpen: true } news)
            news.CloseTutorialContentsOpenPopup();
    }
}
