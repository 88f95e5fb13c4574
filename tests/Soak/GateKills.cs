/*
 * Run repeats one course on the same device and server: read what the server counts, perhaps
 * disturb the line, enter a stage and wait for a random moment. If the first room isn't reached by
 * then, the game is broken off and started again, and a run it offers to continue is continued. A
 * run that is on is ended on its last floor, and the server's satiety and seeds are compared with
 * the cost and pay expected. The local functions share driver, which each restart replaces, so
 * whatever was found through the old one has to be found anew.
 */
using System.Text.Json;
using Engine;
using OutGame.Auth;
using OutGame.Backend;

/// <summary>
/// The power goes between the press at the gate and the first room, over a line that loses, delays and doubles what is
/// sent. Each run must have cost its stake once, or nothing when it never began, and pay by that stake.
/// </summary>
static class GateKills
{
    /// <summary>
    /// Used both for the pay expected and for the floor he is put on before he dies; the two have
    /// to agree.
    /// </summary>
    const int Floors = 3;
    const double LongestWaitSeconds = 240;

    [Trial(
        "--gate-kills",
        "cuts the power between the press at the gate and the first room, and looks what each run has cost and paid"
    )]
    public static int Run(int kills = 3, int seed = 1)
    {
        var (chance, wall, wrong) = (new Random(seed), new RestedClock(), new Findings());
        using var server = new OwnServer(wall);
        var device = new Device(chance, wall, server);
        (int wentOn, int cameBack, int played) = (0, 0, 0);
        GameDriver driver = Start();
        Open();
        for (int kill = 0; kill < kills; kill++)
        {
            // The stake is 1 or 2. Half of the draws give the stage with index 10, the highest
            // that Open makes free, and the others one of 0 to 9.
            int stake = chance.Next(1, 3),
                stage = chance.Next(2) == 0 ? chance.Next(10) : 10;
            bool isOnRoute = chance.Next(2) == 0;
            string what = $"kill {kill}: stage {stage + 1} ×{stake}{(isOnRoute ? " from the map" : "")}";
            try
            {
                // Until he is full; the next point needs five minutes.
                wall.Rest(TimeSpan.FromHours(5));
                (int satiety, int seeds) before = Own();
                // Two of three times, and only after the balances were read over a good line. As
                // one of Disturb's six draws does nothing, 5 of 9 kills meet trouble.
                if (chance.Next(3) > 0)
                    Disturb();
                // Taken before he enters, so nothing in the run can change the pay expected.
                float scale = DungeonEntryUiDataProvider.GetRewardScaleForStageIndex(stage);
                Enter(stage, stake, isOnRoute);
                // Counted from the press that enters, up to 7 seconds of the game's clock.
                double end = driver.Game.Clock.RealTime + chance.NextDouble() * 7;
                what += $", {Line()}";
                GameManager game = driver.Find<GameManager>();
                Until(() => driver.Game.Clock.RealTime > end || IsPlayed(game));
                // Being in the first room in time spares him the cut. Such a run is checked as
                // well, and counted in played.
                bool isKilled = !IsPlayed(game);
                if (isKilled)
                {
                    driver = Restart();
                    game = driver.Find<GameManager>();
                    // The question comes only if the game knows of a run to continue. Without it
                    // he is back in the camp, and the run must have cost nothing.
                    if (Popups.Get<ContinuePopup>() is { IsOpen: true } question)
                    {
                        driver.Click(question.confirmButton);
                        Until(() => IsPlayed(game));
                        wentOn++;
                    }
                }
                else
                    played++;
                // The line is made good before the run ends, so its pay and the balances read
                // afterwards come through undisturbed.
                driver.Server.LostAnswers = driver.Server.LostRequests = 0;
                (driver.Server.IsCut, driver.Server.IsDouble, driver.Server.DelaySeconds) = (false, false, 0);
                int cost = 0,
                    pay = 0;
                // Outside a run both stay 0, and the balances must be just what they were.
                if (IsPlayed(game))
                {
                    SaveLoadDataManager save = driver.Find<SaveLoadDataManager>();
                    (cost, pay) = (RunEntry.Price * stake, StarSeedReward.Amount(stage + 1, Floors, stake, scale));
                    // The pay depends on the floor reached, so he is put on the last one and
                    // needn't fight his way there. Until then gives up the resurrection and
                    // confirms the defeat on his way home.
                    save.Progress.currentFloorInStage = Floors;
                    game.ActivePlayer?.ForceKill();
                    Until(() => IsHome(game));
                }
                else
                    cameBack++;
                // What still waits in the device would be missing from the server's count.
                Settle();
                (int satiety, int seeds) after = Own();
                wrong.Expect(
                    after == (before.satiety - cost, before.seeds + pay),
                    $"{what}, killed={isKilled}: {before} became {after}, and should have lost {cost} and won {pay}"
                );
            }
            catch (Exception problem) when (problem is TimeoutException or InvalidOperationException)
            {
                // The failure is noted under this kill, and a fresh game lets the next one begin
                // from the camp.
                wrong.Add($"{what}: {problem.Message}");
                driver = Restart();
            }
            // An error in the log is a finding even when the balances are right. The log is
            // emptied afterwards, so that none is counted again under the next kill.
            foreach (string error in driver.Log.Errors)
                wrong.Add($"{what}: {error}");
            driver.Log.Errors.Clear();
            driver.Log.Warnings.Clear();
        }
        device.End();
        Console.WriteLine(
            JsonSerializer.Serialize(
                new
                {
                    kills,
                    seed,
                    wrong = wrong.Count,
                    wentOn,
                    cameBack,
                    playedWithoutKill = played,
                }
            )
        );
        return wrong.Count == 0 ? 0 : 1;

        GameDriver Start()
        {
            GameDriver game = device.Begin("1.Game", chance.Next());
            // Until reads driver, and Start waits with it before it returns, so the caller's
            // assignment would come too late.
            driver = game;
            GameManager camp = game.Find<GameManager>();
            // Nobody waits for the task itself: the steps taken in Until carry the signing in on.
            GuestEntry.SignInAsync().Watch("signing in");
            Until(() =>
                AuthRuntimeContext.Instance.FirebaseUid is { Length: > 0 }
                && !camp.onTransition
                && camp.CurrentState == GameManager.GameState.Camp
                && !game.Find<TransitionCanvasManager>().IsCovered
            );
            game.Run(0.5f);
            return game;
        }

        GameDriver Restart()
        {
            // What a closing game would still write is lost.
            device.CutAt(1);
            device.BreakOff();
            return Start();
        }

        // Ten stages and more are behind him.
        void Open()
        {
            // The order counts: the mark comes before the call that is for developers, and the
            // refresh last, so that the game learns what the server has noted. Index 9 is the
            // tenth stage, which leaves index 10 as the next.
            Task marked = server.MarkDeveloper(AuthRuntimeContext.Instance.FirebaseUid);
            Until(() => marked.IsCompleted);
            driver.Ask(ct => BackendClients.Save.SetHighestNormalStageClearedForDevCheatAsync(9, ct));
            driver.Ask(ct => CampaignProgressService.RefreshAsync(ct));
            driver.FinishSaving();
        }

        // One trouble at most. A draw of 5 has no case and leaves the line good. The delay may
        // reach nearly 10 seconds, longer than the 7 in which the power goes.
        void Disturb()
        {
            switch (chance.Next(6))
            {
                case 0:
                    driver.Server.LostAnswers = chance.Next(1, 3);
                    break;
                case 1:
                    driver.Server.LostRequests = chance.Next(1, 3);
                    break;
                case 2:
                    driver.Server.IsDouble = true;
                    break;
                case 3:
                    driver.Server.IsCut = true;
                    break;
                case 4:
                    driver.Server.DelaySeconds = chance.NextDouble() * 10;
                    break;
            }
        }

        string Line() =>
            $"lost answers {driver.Server.LostAnswers}, lost requests {driver.Server.LostRequests}, double "
            + $"{driver.Server.IsDouble}, cut {driver.Server.IsCut}, slow {driver.Server.DelaySeconds:F1}";

        // Returns right after the press on the enter button, without waiting for the run. Changing
        // isOnRoute here doesn't reach the caller, so a finding still says "from the map" when the
        // gate showed its own popup instead.
        void Enter(int stage, int stake, bool isOnRoute)
        {
            GameManager game = driver.Find<GameManager>();
            Until(() => !game.InGamePlayPauseCheck());
            // He wakes beside Hazel's stall.
            if (game.CurrentRoom?.roomData?.roomType == RoomType.KarmaShop)
                game.ProceedCampToLobby();
            Until(() => game.CurrentRoom?.roomData?.roomType == RoomType.Lobby && !game.InGamePlayPauseCheck());
            StairGate gate = game.CurrentRoom.Object.GetInChildren<StairGate>();
            if (isOnRoute)
            {
                CampaignStageSelectionPopupUI map = Popups.Get<CampaignStageSelectionPopupUI>();
                // Without a line, and before the server has told of the campaign, the gate offers the next stage alone.
                Until(() =>
                {
                    // The condition acts as well as asks. Each call closes a popup in the way or
                    // presses the gate again, until the map is open or the gate has shown the
                    // other popup, which sends him on to the way below.
                    isOnRoute = UIManager.Instance.CurrentOpenPopup is not DungeonEnterPopupUI;
                    if (!isOnRoute)
                        return true;
                    // News of the camp may have come first.
                    if (UIManager.Instance.CurrentOpenPopup is { } other && other != map)
                        other.Close();
                    else if (!map.IsOpen)
                        gate.Interact(game.ActivePlayer);
                    return map.IsOpen;
                });
                if (isOnRoute)
                {
                    driver.Run(0.5f);
                    // Only the left arrow is pressed, so the map has to open at the wanted stage
                    // or above it. From 10 to 7 he presses three times.
                    while (map.Choice.Stage > stage)
                    {
                        driver.Click(map.stageLeftButton);
                        driver.Run(0.1f);
                    }
                    // Here a stake of 1 needs no press, whereas the gate's popup below has to be
                    // compared with the stake wanted.
                    if (stake == 2)
                        driver.Click(map.stake.more);
                    driver.Click(map.enterButton);
                    return;
                }
            }
            gate.OpenEntry(driver.Find<PopupCanvasManager>(), game.ActivePlayer);
            DungeonEnterPopupUI entry = Popups.Get<DungeonEnterPopupUI>();
            Until(() => entry.IsOpen);
            driver.Run(0.5f);
            // The same rule as on the map: it only goes down, with time between the presses for
            // the screen to follow.
            while (entry.PreviewStageIndex > stage)
            {
                driver.Click(entry.stageArrowLeftButton);
                driver.Run(0.4f);
            }
            // It remembers his last stake.
            if (entry.stake.times.Value != $"x{stake}")
                driver.Click(stake == 2 ? entry.stake.more : entry.stake.less);
            driver.Click(entry.enterButton);
        }

        // As the server counts it, once it has heard of everything.
        (int, int) Own() => (driver.Ask(BackendClients.Wallet.GetSatietyAsync).satiety, device.Balance("StarSeed"));

        // Gives the game up to 600 seconds to tell the server everything. The wall clock is moved
        // by only a tenth of a second each time, 60 seconds at most, which is less than a point of
        // satiety takes to grow.
        void Settle()
        {
            driver.FinishSaving();
            for (int pause = 0; !Device.HasToldAll; pause++)
            {
                if (pause == 600)
                    throw new TimeoutException("the server doesn't hear of everything");
                driver.Run(1);
                wall.Rest(TimeSpan.FromSeconds(0.1));
            }
        }

        // Steps the device until the condition holds, and takes no step if it already does.
        // Whatever popup would hold the game up is answered on the way. The question whether to
        // continue a run is left alone, since Run has to find it after a restart. The limit is on
        // the game's clock, and passing it throws, which Run turns into a finding.
        void Until(Func<bool> happened)
        {
            for (double latest = driver.Game.Clock.RealTime + LongestWaitSeconds; !happened(); )
            {
                if (driver.Game.Clock.RealTime > latest)
                    throw new TimeoutException(
                        $"no end: {driver.Find<GameManager>().CurrentState}, "
                            + $"popup={UIManager.Instance.CurrentOpenPopup?.Object.Name}"
                    );
                TransitionCanvasManager covers = driver.Find<TransitionCanvasManager>();
                if (covers.resultPanel?.defeatConfirmButton is { Object.IsActive: true, isPressable: true } confirm)
                    confirm.Press();
                // He always gives up, since each run is meant to end with this death.
                if (Popups.Get<ResurrectPopupUI>() is { IsOpen: true } question)
                    question.GiveUpButton.Press();
                // What is new in the camp holds him until he has read it.
                if (PopupCanvasManager.InstanceOrNone is { IsTutorialContentsOpenPopupOpen: true } hub)
                    hub.CloseTutorialContentsOpenPopup();
                device.Step();
            }
        }

        // The phase is asked too, as the state alone may already say InRun before a room has
        // begun.
        static bool IsPlayed(GameManager game) =>
            game is { CurrentState: GameManager.GameState.InRun, onTransition: false }
            && game.CurrentRoomPhase != GameManager.RoomPhase.None;

        // The cover has to be gone as well, or the next kill would begin behind it.
        bool IsHome(GameManager game) =>
            game is { CurrentState: GameManager.GameState.Camp, onTransition: false }
            && !driver.Find<TransitionCanvasManager>().IsCovered;
    }
}
