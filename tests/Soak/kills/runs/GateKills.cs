using Engine;
using OutGame.Auth;
using OutGame.Backend;

/// <summary>
/// The power fails between the tap at the gate and the first room, over a bad line. A run must have cost its stake
/// once, or nothing if it never began, and must pay by that stake.
/// </summary>
sealed class GateKills(int kills, int seed) : PowerCuts(kills, seed)
{
    const int Floors = 3,
        Cleared = 10;
    const float LongestWaitSeconds = 240;
    const double LongestSecondsToRoom = 3;

    GameDriver _driver;
    int _killed,
        _wentOn,
        _cameBack;

    /// <summary>How he set out last, what he had before, and what the run pays if it has begun.</summary>
    string _what;
    (int Satiety, int Seeds) _before;
    int _stake,
        _pay;

    [Trial(
        "--gate-kills",
        "cuts the power between the tap at the gate and the first room, and checks what each run has cost and paid"
    )]
    public static int Run(int kills = 3, int seed = 1) => new GateKills(kills, seed).Try();

    protected override string Scene => "1.Game";
    protected override object Figures =>
        new
        {
            killed = _killed,
            wentOn = _wentOn,
            cameBack = _cameBack,
        };

    protected override bool IsCompared => Life > 0;

    protected override void Begin(GameDriver driver)
    {
        _driver = driver;
        BackgroundSignIn.SignInAsync().Watch("signing in");
        Until(static () => AuthRuntimeContext.Uid.Length > 0 && Whereabouts.IsHome);
        driver.Run(0.5f);
        if (Life == 0)
            Open();
    }

    protected override void Play(GameDriver driver)
    {
        int stage = Chance.Next(2) == 0 ? Chance.Next(Cleared) : Cleared;
        bool isOnRoute = Chance.Next(2) == 0;
        _stake = Chance.Next(1, 3);
        _pay = StarSeedReward.Amount(
            stage + 1,
            Floors,
            _stake,
            DungeonEntryUiDataProvider.GetRewardScaleForStageIndex(stage)
        );
        // After five hours his satiety is full, and the next point would take another five minutes.
        Wall.Begin += TimeSpan.FromHours(5);
        _before = Own();
        if (Chance.Next(3) > 0)
            BadLine.Disturb(driver.Server, Chance, mayCut: true);
        _what = $"life {Life}: stage {stage + 1} ×{_stake}{(isOnRoute ? " from the map" : "")}, {Line()}";
        Enter(stage, _stake, isOnRoute);
        double end = driver.Game.Clock.RealTime + Chance.NextDouble() * LongestSecondsToRoom;
        Until(() => driver.Game.Clock.RealTime > end || Whereabouts.IsInRun);
        if (!Whereabouts.IsInRun)
            _killed++;
        Device.Cut();
    }

    protected override void Compare(GameDriver driver)
    {
        int cost = 0,
            pay = 0;
        if (Popups.Get<ContinuePopup>() is { IsOpen: true } question)
        {
            driver.Click(question.confirmButton);
            Until(static () => Whereabouts.IsInRun);
            (cost, pay) = (RunEntry.Price * _stake, _pay);
            Fall();
            _wentOn++;
        }
        else
            _cameBack++;
        Settle();
        (int Satiety, int Seeds) after = Own();
        Wrong.Expect(
            after == (_before.Satiety - cost, _before.Seeds + pay),
            $"{_what}: {_before} became {after}, and should have lost {cost} and won {pay}"
        );
        Wrong.TakeErrors(driver, _what);
        // In about half of the lives the run begins before the power fails.
        if (IsLast)
            Wrong.Expect(
                _killed >= (Kills + 3) / 6,
                $"only {_killed} of {Kills} runs were cut off before their first room"
            );
    }

    void Fall()
    {
        _driver.Find<SaveLoadDataManager>().Progress.currentFloorInStage = Floors;
        _driver.Find<GameManager>().ActivePlayer?.ForceKill();
        Until(static () => Whereabouts.IsHome);
    }

    /// <summary>Clears the first stages, so that the gate offers a choice.</summary>
    void Open()
    {
        Task marked = Server.MarkDeveloper(AuthRuntimeContext.Uid);
        Until(() => marked.IsCompleted);
        _driver.Ask(ct => BackendClients.Save.SetHighestNormalStageClearedForDevCheatAsync(Cleared - 1, ct));
        _driver.Ask(ct => CampaignProgressService.RefreshAsync(ct));
        _driver.FinishSaving();
    }

    string Line() =>
        $"lost answers {_driver.Server.LostAnswers}, lost requests {_driver.Server.LostRequests}, double "
        + $"{_driver.Server.IsDouble}, cut {_driver.Server.IsCut}, slow {_driver.Server.DelaySeconds:F1}";

    void Enter(int stage, int stake, bool isOnRoute)
    {
        GameManager game = _driver.Find<GameManager>();
        Until(() => !game.InGamePlayPauseCheck());
        // He arrives beside Hazel's stall, one room before the gate.
        if (game.CurrentRoom?.roomData.roomType == RoomType.KarmaShop)
            game.ProceedCampToLobby();
        Until(() => game.CurrentRoom?.roomData.roomType == RoomType.Lobby && !game.InGamePlayPauseCheck());
        StairGate gate = game.CurrentRoom.Object.GetInChildren<StairGate>();
        if (isOnRoute && OpenMap(gate, game.ActivePlayer) is { } map)
            EnterFromMap(map, stage, stake);
        else
            EnterFromGate(gate, stage, stake);
    }

    /// <summary>
    /// Opens the map at the gate. Null when the gate offers only the next stage, as it does without a connection and
    /// before the server has reported the progress.
    /// </summary>
    CampaignStageSelectionPopupUI? OpenMap(StairGate gate, Player hero)
    {
        CampaignStageSelectionPopupUI map = Popups.Get<CampaignStageSelectionPopupUI>();
        Until(() =>
        {
            if (UIManager.Instance.CurrentOpenPopup is DungeonEnterPopupUI)
                return true;
            // News may have opened first.
            if (UIManager.Instance.CurrentOpenPopup is { } other && other != map)
                other.Close();
            else if (!map.IsOpen)
                gate.Interact(hero);
            return map.IsOpen;
        });
        return UIManager.Instance.CurrentOpenPopup is DungeonEnterPopupUI ? null : map;
    }

    void EnterFromMap(CampaignStageSelectionPopupUI map, int stage, int stake)
    {
        _driver.Run(0.5f);
        StepLeft(map.stageLeftButton, () => map.Choice.Stage, stage);
        if (stake == 2)
            _driver.Click(map.stake.more);
        _driver.Click(map.enterButton);
    }

    void EnterFromGate(StairGate gate, int stage, int stake)
    {
        gate.OpenEntry(_driver.Find<GameManager>().ActivePlayer);
        DungeonEnterPopupUI entry = Popups.Get<DungeonEnterPopupUI>();
        Until(() => entry.IsOpen);
        _driver.Run(0.5f);
        StepLeft(entry.stageArrowLeftButton, () => entry.PreviewStageIndex, stage);
        // The popup remembers the last stake.
        if (entry.stake.times.Value != $"x{stake}")
            _driver.Click(stake == 2 ? entry.stake.more : entry.stake.less);
        _driver.Click(entry.enterButton);
    }

    /// <summary>
    /// Goes back to the wanted stage, one with each press. Fails at once when the arrow does nothing.
    /// </summary>
    void StepLeft(Button arrow, Func<int> shown, int wanted)
    {
        while (shown() is var before && before > wanted)
        {
            _driver.Click(arrow);
            _driver.Run(0.4f);
            if (shown() == before)
                throw new TimeoutException($"the arrow doesn't lead from stage {before + 1} to {wanted + 1}");
        }
    }

    /// <summary>What the server counts for this player.</summary>
    (int Satiety, int Seeds) Own() =>
        (_driver.Ask(BackendClients.Wallet.GetSatietyAsync).satiety, Device.Balance("StarSeed"));

    void Settle()
    {
        _driver.FinishSaving();
        for (int pause = 0; !ServerView.KnowsAll; pause++)
        {
            if (pause == 600)
                throw new TimeoutException("the server doesn't hear of everything");
            _driver.Run(1);
            Wall.Begin += TimeSpan.FromSeconds(0.1);
        }
    }

    void Until(Func<bool> happened) => _driver.StepUntil(happened, LongestWaitSeconds, GoOn);

    /// <summary>Makes one step, and closes whatever waits for an answer.</summary>
    void GoOn()
    {
        Results.WayOn(_driver)?.Press();
        if (Popups.Get<ResurrectPopupUI>() is { IsOpen: true } question)
            question.GiveUpButton.Press();
        // News hold the hero until they are closed.
        if (PopupCanvasManager.InstanceOrNone is { IsTutorialContentsOpenPopupOpen: true } hub)
            hub.CloseTutorialContentsOpenPopup();
        Device.Step();
    }
}
