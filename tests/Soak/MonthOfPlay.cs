/*
 * Plays a player's days in order on one Regular and returns 0 if no part ran out of time and
 * player.Wrong is zero. A day goes from gifts, and pay if it isn't played, through spending and
 * the mine to its runs, two special modes and the quest chest. What is played goes through Try,
 * which catches a timeout and brings him home, so a stuck run doesn't end the month. The local
 * functions share the player, the random source, the gate walker and the count of lost runs.
 * Several are conditions for player.Until that also click or press keys.
 */
using Engine;

/// <summary>
/// Weeks of somebody who comes every day for some runs. Days before the first one that he plays are only paid for, as
/// if he had cleared his stages on them: so any stretch can be looked at, or what he owns on each day without a single
/// fight.
/// </summary>
static class MonthOfPlay
{
    /// <summary>
    /// Measured on the game's clock. After that he goes on to the gate, even if there are altars
    /// left.
    /// </summary>
    const double CampSeconds = 15;
    /// <summary>
    /// PayDay doesn't clear him beyond this stage: ClearedBy gives 51 on day 44, and he stays at
    /// 50.
    /// </summary>
    const int LastNormalStage = 50,
        MineAfterStage = 5;

    /// <summary>
    /// What a day has brought on the average, where it was played: the first ones more than the others. Lost runs bring
    /// less than won ones.
    /// </summary>
    const double StagesOfFirstDays = 2,
        StagesAhead = 5,
        StagesADay = 1.05,
        PartOfRun = 0.75;
    const int MostLost = 2,
        FullyPaid = 5,
        AllStars = 3;
    const int KeysADay = 3,
        Floors = 10,
        GemsOfChest = 130,
        FragmentsOfChest = 25,
        GemsOfRun = 20,
        GemsOfStage = 50;

    /// <summary>
    /// With days 14, from 11 and runs 4, ten days are paid and the last four are played. A start
    /// beyond the last day plays none.
    /// </summary>
    [Trial(
        "--month",
        "goes through so many days with some runs on each, plays those from the given one on, and tells day by day "
            + "what the player owns"
    )]
    public static int Play(
        int days = 1,
        int from = 1,
        int runs = 4,
        int seed = 1,
        int looking = 90,
        string hero = "Warrior"
    )
    {
        // One random source serves the player, the miner, the shopper, the visitor and the fights,
        // so one more draw anywhere shifts whatever comes after it.
        var chance = new Random(seed);
        using var player = new Regular(chance, Enum.Parse<PlayerType>(hero));
        // Kept between the calls of WalkToGate, which is asked again until a popup opens, so that
        // one walker goes the whole way.
        Duelist? walk = null;
        int failed = 0,
            lost = 0;
        for (int day = 1; day <= days; day++)
        {
            if (day > 1)
                player.ComeTomorrow();
            player.TakeGifts();
            if (day < from)
                PayDay(day);
            player.Spend();
            player.Restart();
            player.SpendSeeds();
            // The mine is dug on paid days as well, once enough stages are cleared.
            Try(DigMine);
            var told = new List<string>();
            if (day >= from)
            {
                // An evening starts without lost runs, so his third run is the earliest that can
                // be one for stars.
                lost = 0;
                for (int run = 0; run < runs; run++)
                    Try(() => told.Add(Run()));
                foreach (GameModeType mode in new[] { GameModeType.GoldenGhoul, GameModeType.Stardust })
                {
                    // Shared by the visits of one mode on this day. A visit that times out leaves
                    // it as it was, because Visit sets it after the fight.
                    bool hasLost = false;
                    // Level is asked before each visit. It is 0 for a mode that isn't open yet,
                    // which ends the loop before a key is spent.
                    for (int key = 0; key < KeysADay && Level(mode) > 0; key++)
                        Try(() => told.Add(Visit(mode, ref hasLost)));
                }
                Try(OpenChest);
            }
            player.Tell(day, told);
        }
        return failed + player.Wrong == 0 ? 0 : 1;

        // Nothing but a timeout is caught. Any other exception ends the trial, and so does a
        // timeout on the way home below, because it is thrown inside the catch.
        void Try(Action part)
        {
            try
            {
                part();
            }
            catch (TimeoutException problem)
            {
                failed++;
                Console.Error.WriteLine(problem.Message);
                player.Restart();
                player.Until(GoHome, "the way out of a run that failed");
            }
            player.SpendSeeds();
        }

        // Day 6 with four runs: ClearedBy rises from 10 to 11, so he gets 130 + 20 * 4 + 50 * 1 =
        // 260 gems, and 4 * 0.75 = 3 times the seeds of stage 11.
        void PayDay(int day)
        {
            int before = ClearedBy(day - 1),
                after = ClearedBy(day);
            // Has to come before the special modes below, because Level looks at the cleared
            // stages.
            player.ClearTo(Math.Min(LastNormalStage, after));
            player.Give("StarSeed", (int)(runs * PartOfRun * StarSeedReward.Amount(before + 1, Floors, 1, 1)));
            player.Give("StarGem", GemsOfChest + GemsOfRun * runs + GemsOfStage * (after - before));
            player.GiveFragments(FragmentsOfChest);
            // A mode at level 0 pays nothing. For GoldenGhoul the level is the number of rows
            // whose recommended power he reaches, but at least 1: with four rows in reach he gets
            // three times the rewards of level 4.
            foreach (GameModeType mode in new[] { GameModeType.GoldenGhoul, GameModeType.Stardust })
                if (Level(mode) is > 0 and var level)
                    foreach (StageClearRewardEntry reward in Table(mode).GetRow(level).clearRewards)
                        player.Give($"{reward.itemType}", KeysADay * reward.amount);
        }

        // Two stages a day at first, then little more than one: day 5 gives min(10, 10.25) = 10,
        // day 6 min(12, 11.3) = 11 and day 10 min(20, 15.5) = 15. Day 0 gives 0, which PayDay
        // needs on the first day.
        int ClearedBy(int day) => (int)Math.Min(day * StagesOfFirstDays, StagesAhead + day * StagesADay);

        // There must be exactly one table for the mode: Single throws for none or several.
        EventModeLevelTableAsset Table(GameModeType mode) =>
            player.Driver.Find<StageManager>().eventModeLevelTables.Single(table => table.mode == mode);

        // The highest that he can have won.
        int Level(GameModeType mode) =>
            player.Cleared < Table(mode).fromStage ? 0
            : mode == GameModeType.Stardust ? player.Driver.Find<AstraManager>().GetUnlockedStardustLevel()
            : Math.Clamp(
                Table(mode)
                    .rows.Count(row =>
                        RecommendedPower.Of(
                            row.enemyHpMultiplier,
                            row.enemyAtkMultiplier,
                            player.Driver.Find<StageManager>().CampaignCatalog.recommendedCombatPowerCoefficient
                        ) <= player.Power
                    ),
                1,
                Table(mode).rows.Count
            );

        void DigMine()
        {
            if (player.Cleared < MineAfterStage)
                return;
            var digger = new MineDigger(player.Driver, chance);
            digger.Enter();
            // The pickaxes alone end the loop. When the last one is gone he doesn't go down any
            // more, even if he has just found the stone of this floor.
            while (HiddenMineLocalState.GoldenPickaxe > 0)
                if (HiddenMineLocalState.StoneObtainedThisFloor)
                    digger.GoDown();
                else
                    digger.Dig();
            player.Wait(2);
            player.Game.RequestExitSpecialModeToCampImmediate();
            player.Until(IsAtHome, "the way out of the mine");
            player.WearStones();
        }

        // Whoever was too weak for a new level takes what he knows.
        string Visit(GameModeType mode, ref bool hasLost)
        {
            UIManager.Instance.ForceCloseAll();
            player.Until(
                () => IsAtHome() && UIManager.Instance.CurrentOpenPopup is null,
                "the camp before a special mode"
            );
            // After a loss with level 7 unlocked he takes 6 in GoldenGhoul, and with level 1
            // unlocked he stays at 1. Stardust is played at its highest level even after a loss.
            int level = Math.Max(
                1,
                EventModeData.GetUnlockedModeLevel(mode) - (hasLost && mode == GameModeType.GoldenGhoul ? 1 : 0)
            );
            Task<bool> entered = ModeTrial.Enter(mode, level, 1);
            player.Until(() => entered.IsCompleted, "the price of a special mode");
            string end = entered.Result ? Fight() : "no key";
            // Anything but a win counts as lost, a missing key too, and later wins don't take it
            // back.
            hasLost |= end != "won";
            return $"{mode} {level}: {end}";
        }

        string Run()
        {
            var shopper = new Shopper(player.Driver, chance) { IsSensible = true };
            // Walks up until he is in the lobby and nothing pauses the play. WalkUp returns false,
            // so in any other room the wait goes on, and he takes no step while shopper.Step
            // returns false.
            player.Until(
                () =>
                    IsAtHome()
                    && shopper.Step()
                    && (
                        player.Game.CurrentRoom?.roomData?.roomType == RoomType.Lobby
                            ? !player.Game.InGamePlayPauseCheck()
                            : WalkUp()
                    ),
                "the way into the camp"
            );
            VisitAltars();
            player.Until(() => IsAtHome() && shopper.Step() && WalkToGate(), "the way to the gate");
            // WalkToGate returns as soon as a popup is open, before it lets go of its walker, so
            // that is done here.
            walk?.LetGo();
            player.Wait(1.5);
            bool isAgain = false;
            if (UIManager.Instance.CurrentOpenPopup is CampaignStageSelectionPopupUI map)
            {
                // The losses are tested first, so the map isn't touched before he has lost twice.
                isAgain = lost >= MostLost && ChooseForStars(map);
                player.Driver.Click(map.enterButton);
            }
            else
                player.Driver.Click(Popups.Get<DungeonEnterPopupUI>().enterButton);
            player.Until(() => player.Game.CurrentState == GameManager.GameState.InRun, "the way into a run");
            int stage = player.Save.ActiveRun.campaignRoute is { IsValid: true } route
                ? route.stageIndex + 1
                : player.Save.ActiveRun.normalStageIndex + 1;
            string end = Fight();
            // A run for stars leaves the count alone, so once two are lost he looks for stars
            // until the evening is over.
            if (!isAgain && end != "won")
                lost++;
            return $"{stage}{(isAgain ? " again" : "")}: {end}";
        }

        // After two lost runs of an evening he goes back to one that still pays in full, for the stars that it lacks.
        bool ChooseForStars(CampaignStageSelectionPopupUI map)
        {
            StageChoice choice = map.Choice;
            if (choice.Difficulty != CampaignDifficulty.Normal)
                return false;
            int newest = choice.Stage;
            // With the newest stage at index 12 this goes through 7 to 11, the oldest first, and
            // takes the first with fewer than three stars.
            for (int stage = Math.Max(0, newest - FullyPaid); stage < newest; stage++)
                if (CampaignProgressService.GetMaxStars(choice.RouteOf(CampaignDifficulty.Normal, stage)) < AllStars)
                {
                    // choice has to follow the clicks, as nothing else ends this loop.
                    while (choice.Stage > stage)
                        player.Driver.Click(map.stageLeftButton);
                    return true;
                }
            // The map still stands at the newest stage, and Run counts this as a usual run.
            return false;
        }

        // Needs a run or special mode that has been entered. Run and Visit compare the text with
        // "won", so what Venture writes for a win must stay that word.
        string Fight()
        {
            // He may have come with a blessing in his hand: the run waits until it is laid.
            player.Until(
                () =>
                    player.Game
                        is {
                            onTransition: false,
                            CurrentState: GameManager.GameState.InRun,
                            CurrentRoom: not null
                        } game
                    && (
                        UIManager.Instance.CurrentOpenPopup is BlessBingoPopup
                        || game.CurrentRoomPhase != GameManager.RoomPhase.None && !game.InGamePlayPauseCheck()
                    ),
                "the first room"
            );
            var venture = new Venture(player.Driver, chance, looking);
            venture.Go();
            player.Until(GoHome, "the way home");
            return venture.ToString();
        }

        void VisitAltars()
        {
            var visitor = new Visitor(player.Driver, chance) { IsSensible = true };
            var walker = new Duelist(
                player.Driver,
                new WarningWatch(player.Driver, player.Game.ActivePlayer),
                isCareful: false
            );
            double latest = player.Driver.Game.Clock.RealTime + CampSeconds;
            // The game steps in the head of the loop, so time also passes after each continue
            // below.
            for (
                int step = 0;
                player.Driver.Game.Clock.RealTime < latest && player.Game.CurrentRoom is { } room;
                step++, player.Driver.Step()
            )
            {
                // The way into a run is closed here, because Run goes to the gate after the
                // altars.
                if (UIManager.Instance.CurrentOpenPopup is DungeonEnterPopupUI or CampaignStageSelectionPopupUI)
                    UIManager.Instance.CurrentOpenPopup.Close();
                if (UIManager.Instance.CurrentOpenPopup is not null)
                {
                    walker.LetGo();
                    visitor.Answer();
                    continue;
                }
                if (player.Game.InGamePlayPauseCheck())
                    continue;
                // He looks for a new goal on every thirtieth step and keeps to the last one in
                // between. If the play is paused on step 30, the next search comes on step 60.
                // Without a goal the visit ends early.
                if (step % 30 == 0 && (walker.Goal = visitor.Goal(room, onlyAltars: true)) is null)
                    break;
                walker.Step();
            }
            walker.LetGo();
            player.Wait(0.5);
        }

        // True means that one of the two entry popups is open; while he walks it is false, so the
        // caller asks again. He is led to the cell below the gate, and from there W takes him up
        // towards it.
        bool WalkToGate()
        {
            if (
                UIManager.Instance.CurrentOpenPopup
                is DungeonEnterPopupUI { IsOpen: true }
                    or CampaignStageSelectionPopupUI { IsOpen: true }
            )
                return true;
            if (UIManager.Instance.CurrentOpenPopup is { } popup and not KarmaShopPopup)
                popup.Close();
            if (player.Game.InGamePlayPauseCheck())
                return false;
            if (
                player.Game is { ActivePlayer: { } who, CurrentRoom: { roomData.roomType: RoomType.Lobby } room }
                && room.Object.GetInChildren<StairGate>() is { ThisGrid: { } gate }
                && GridRepository.Instance.GetGridAt(gate.x, gate.y - 1) is { } before
                && who.ThisGrid != before
            )
            {
                walk ??= new(player.Driver, new WarningWatch(player.Driver, who), isCareful: false);
                walk.Goal = before;
                walk.Step();
                return false;
            }
            walk?.LetGo();
            walk = null;
            return WalkUp();
        }

        // Holds the key for one step of the game. The result is false in any case, so whoever
        // waits must see by something else that he has arrived.
        bool WalkUp()
        {
            if (player.Game.InGamePlayPauseCheck())
                return false;
            player.Driver.KeyDown(Key.W);
            player.Driver.Step();
            player.Driver.KeyUp(Key.W);
            return false;
        }

        // Made to be asked again and again: it clicks what can be clicked at the moment and leaves
        // the answer to IsAtHome. Without a result panel both buttons are null, and the pattern
        // passes over them.
        bool GoHome()
        {
            if (UIManager.Instance.CurrentOpenPopup is ContinuePopup { canvasGroup.isLocked: false })
                player.Driver.GiveUpOldRun();
            if (Popups.Get<ResurrectPopupUI>() is { IsOpen: true } question)
                player.Driver.Click(question.GiveUpButton);
            ResultPanel? result = player.Driver.Find<TransitionCanvasManager>().resultPanel;
            foreach (Button? confirm in new[] { result?.victoryConfirmButton, result?.defeatConfirmButton })
                if (confirm is { Object.IsActive: true, isPressable: true })
                    player.Driver.Click(confirm);
            return IsAtHome();
        }

        // What is new in the camp, and what he has brought from the mine, he has read in a moment. So he has the list
        // of modes, which greets whoever comes from one.
        bool IsAtHome()
        {
            // Sixty calls on the average until he closes it. The number is drawn after the popup
            // is seen, so a camp without one uses up no random numbers.
            if (UIManager.Instance.CurrentOpenPopup is EventModePopupUI { IsOpen: true } modes && chance.Next(60) == 0)
                modes.Close();
            if (UIManager.Instance.CurrentOpenPopup is RewardPopup { IsOpen: true } prizes && chance.Next(60) == 0)
                prizes.Close();
            if (
                PopupCanvasManager.InstanceOrNone is { IsTutorialContentsOpenPopupOpen: true } news
                && chance.Next(60) == 0
            )
                news.CloseTutorialContentsOpenPopup();
            return player.Game is { CurrentState: GameManager.GameState.Camp, onTransition: false }
                && !player.Driver.Find<TransitionCanvasManager>().IsCovered;
        }

        // Without a controller, or with nothing to claim, he just closes the popups again, so that
        // they don't lie over the next day.
        void OpenChest()
        {
            player.Driver.Find<PopupCanvasManager>().OpenQuestPopup();
            player.Wait(2);
            if (player.Driver.Find<DailyQuestUIController>() is { claimAllButton: { isPressable: true } all })
                player.Driver.Click(all);
            player.Wait(2);
            UIManager.Instance.ForceCloseAll();
            player.Wait(1);
        }
    }
}
