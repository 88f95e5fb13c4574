/*
 * Checks the ways between a run and the camp: waking up, going home, entering the next stage, and
 * being refused by the server or by a failure on the way. The constructor signs in and waits until
 * the game can be played, since paying for a run needs the server. Tests set up the save and the
 * board, start a trip through Run, step the driver until a room or popup is reached, and compare
 * room, blessings, curses and pending items with what they noted before. Helpers at the end walk
 * to the gate, lay a blessing, and arrange stages whose boards differ in size. Tests that provoke
 * errors check the log and then clear it.
 */
using Engine;
using OutGame.Backend;
using Xunit;

/// <summary>The way home, and what of the camp comes along into the next run.</summary>
public sealed class HomecomingTests : IDisposable
{
    readonly GameDriver _driver = GameDriver.Start("1.Game");

    public HomecomingTests()
    {
        _driver.SignIn();
        _driver.WaitForPlay();
    }

    /// <summary>
    /// Looked up at each use and not kept in a field, because a test may load another scene on the
    /// way.
    /// </summary>
    static GameManager Run => GameManager.Instance;
    static SaveLoadDataManager Save => SaveLoadDataManager.Instance;
    static BingoManager Board => BingoManager.Instance;
    static BlessBingoPopupController Screen => PopupCanvasManager.Instance.blessBingoPopupController;
    /// <summary>
    /// Between two rooms there may be none, and Empty then keeps the waits and comparisons from
    /// failing on null.
    /// </summary>
    static RoomType Room => Run.CurrentRoom?.roomData.roomType ?? RoomType.Empty;

    public void Dispose() => _driver.Dispose();

    [Fact]
    public void Who_has_nothing_to_spend_walks_from_his_bed_through_the_portal_and_to_the_gate_within_ten_seconds()
    {
        Run.Waking.Come(hasFallen: true);
        Assert.Equal(
            (RoomType.KarmaShop, 0, true),
            (Room, Save.CurrentFloorInStage, Run.ShouldUnlockKarmaShopPortal())
        );
        // He has fallen, and yet wakes with full health.
        Assert.Equal(Run.ActivePlayer.MaxHp, Run.ActivePlayer.CurrentHp);
        // Taken from the real clock of the game, so pauses on the way count towards the ten
        // seconds.
        double woke = _driver.Game.Clock.RealTime;
        _driver.StepUntil(
            () => _driver.Game.Scenes.Find<InGameMessageView>() is { IsPersistent: true, Value: "캠프로" },
            maxSeconds: 5
        );
        WalkToGate();
        Assert.InRange(_driver.Game.Clock.RealTime - woke, 0, 10);
        // The floor has gone from 0 beside his bed to 1 in the camp.
        Assert.Equal((RoomType.Lobby, 1), (Room, Save.CurrentFloorInStage));
        Assert.NotEqual(0, Save.Progress.campBlessSeed);
    }

    /// <summary>
    /// In the camp the player has just looked at the panel of a fight, so it is on when the HUD fades at the gate.
    /// </summary>
    [Fact]
    public void The_first_room_shows_the_whole_HUD_again()
    {
        HudPanels panels = _driver.Find<HudPanels>();
        // Brings the battle panel up in the camp, so that it is among what fades at the gate.
        _driver.Click(panels.switchButton);
        WalkToGate();
        _driver.Run(0.5f);
        _driver.Click(Popups.Get<DungeonEnterPopupUI>().enterButton);
        _driver.StepUntil(
            () => Run is { CurrentState: GameManager.GameState.InRun, onTransition: false },
            maxSeconds: 20
        );
        // Both the canvas and the group inside it must be fully visible again; either one left at
        // 0 would hide the health.
        Assert.Equal(
            (1, 1),
            (_driver.Find<FixedCanvasManager>().canvasGroup.alpha, panels.battlePanelRoot.hpGroup.alpha)
        );
    }

    /// <summary>They told of a line that went with the run.</summary>
    [Fact]
    public void Words_that_waited_for_the_end_of_a_fight_do_not_come_home()
    {
        _driver.BeginRun();
        // Enemies must be alive, or the message would have no fight to wait for.
        _driver.StepUntil(static () => Run.CurrentRoom is { HasLivingEnemies: true }, 5);
        SystemMessages messages = PopupCanvasManager.Instance.messages;
        messages.ShowInRoom("a", 5);
        Run.RunEnd.GiveUp();
        Button goOn = TransitionCanvasManager.Instance.resultPanel.defeatConfirmButton;
        // The result panel comes some time after giving up, and its button can be clicked only
        // once it is in reach.
        _driver.StepUntil(() => goOn.IsInReach, 20);
        _driver.Click(goOn);
        _driver.WaitForPlay();
        // Three seconds in the camp give a message left over from the run time to appear.
        _driver.Run(3);
        Assert.False(messages.systemMessageUIType2.IsShowing);
    }

    /// <summary>Rooms that are tried out alone have none.</summary>
    [Fact]
    public void Without_a_HUD_he_wakes_up_and_walks_into_the_camp_as_well()
    {
        _driver.Game.Scenes.Load("ground");
        // The loaded scene has no HUD, so the wait ends when the old one is gone. Everything after
        // it has to work without one.
        _driver.StepUntil(static () => !FixedCanvasManager.HasInstance, maxSeconds: 2);
        Save.Local.dailyAttendanceCampIconUnlocked = false;
        Run.Waking.Come(hasFallen: true);
        _driver.Run(3);
        Run.ProceedCampToLobby();
        _driver.StepUntil(static () => Room == RoomType.Lobby && Whereabouts.IsFreeInCamp, maxSeconds: 20);
    }

    [Fact]
    public void Going_on_twice_builds_one_camp()
    {
        int built = 0;
        Run.Waking.Come(hasFallen: false);
        // Subscribed only after he has woken up, so the room with his bed isn't counted.
        EventManager.Instance.OnMapGenerated += () => built++;
        Run.ProceedCampToLobby();
        _driver.Run(0.5f);
        // The second request comes half a second after the first, while that one may still be
        // building.
        Run.ProceedCampToLobby();
        _driver.StepUntil(() => Room == RoomType.Lobby && !Run.InGamePlayPauseCheck(), maxSeconds: 10);
        Assert.Equal(1, built);
    }

    [Fact]
    public void Who_comes_back_from_another_mode_finds_his_blessings_where_he_laid_them()
    {
        // The names are kept to show later that the same blessings came back, not just equal ones.
        string[] laid = [Lay(0), Lay(4)];
        bool[] curses = [.. Board.GetCursedSlots()];
        int seed = Save.Progress.campBlessSeed;
        // The snapshot must be taken before the reset below, which empties the run it is read
        // from.
        Run.Home.LeftBehind = Save.CreateHubPreparationSnapshot(includeBlessings: true);
        Save.ResetRunProgress(saveNow: false, startFloor: 0, keepKarma: false, karmaShopHubZeroRunCurrency: false);
        // Sets the save as it stands after a visit to another mode. On arrival the mode has to be
        // Normal again.
        Save.Progress.gameMode = GameModeType.GoldenGhoul;
        Save.Progress.currentStage = StageType.GoldenGhoul;
        // Somebody else may wait for the same arrival.
        int told = 0;
        for (int asking = 0; asking < 2; asking++)
            Run.ReturnToCamp(restoreHubPreparation: false, suppressDailyGiftAutoOpen: true, () => told++);
        // Both callbacks must be called, although the second request came while the first was
        // under way.
        _driver.StepUntil(() => told == 2 && !Run.InGamePlayPauseCheck(), maxSeconds: 10);
        Assert.Equal(
            (RoomType.Lobby, GameModeType.Normal, seed, true),
            (Room, Save.CurrentGameMode, Save.Progress.campBlessSeed, Save.Progress.campReturnedFromDungeonThisRun)
        );
        Assert.Equal((laid[0], laid[1]), (Save.Runtime.bingo3x3[0], Save.Runtime.bingo3x3[4]));
        Assert.Equal(laid.Order(), Run.ActivePlayer.currentPlayerBlesses.MyArtifacts.Keys.Order());
        Assert.Equal(curses, Board.GetCursedSlots());
        // The snapshot is used up by the return, so a later trip can't restore it again.
        Assert.Null(Run.Home.LeftBehind);
    }

    /// <summary>He has bought more than there were curses, and a card has brought another one.</summary>
    [Fact]
    public void Holy_water_that_is_left_lifts_a_curse_of_the_next_board_not_of_the_last_one()
    {
        Run.OnStageClear();
        _driver.StepUntil(static () => Whereabouts.IsInRun, 15);
        // The board of the run has a single curse. If the water were used on it, none would be
        // left for the next board.
        Board.Curses.InitializeCursedSlots([4]);
        Save.ActiveRun.inventory.karmaShopPendingCurseRemovals = 1;
        Run.Waking.Come(hasFallen: true);
        // Two curses remain and the water is used up. Lifting the old curse instead would have
        // left the new board with all of its own, three on a board of three rows as in the test
        // below.
        Assert.Equal(
            (2, 0),
            (Board.GetCursedSlots().Count(isCursed => isCursed), Save.ActiveRun.inventory.karmaShopPendingCurseRemovals)
        );
    }

    [Fact]
    public void Blessings_of_the_camp_are_laid_once_more_on_a_board_of_another_size()
    {
        ComeBeforeLargeBoards();
        Assert.Equal(
            (BingoSize.Size4x4, 5),
            (Board.currentBingoSize, Board.GetCursedSlots().Count(isCursed => isCursed))
        );
        // Random curses could lie on the slots that are used next, so the board is cleared of
        // them.
        Board.Curses.InitializeCursedSlots([]);
        // Slot 9 exists only on the large board: three rows end at slot 8, four at 15.
        string[] laid = [Lay(2), Lay(9)];
        Save.ActiveRun.inventory.karmaShopSessionCursesRemovedCount = -1; // As in a damaged save.
        BeginFirstStage();
        bool hasStarted = false;
        // Tells whether the room has begun, which must not happen while a blessing still waits for
        // its place.
        EventManager.Instance.OnRoomStart += _ => hasStarted = true;
        Assert.Equal(
            (BingoSize.Size3x3, 3),
            (Board.currentBingoSize, Board.GetCursedSlots().Count(isCursed => isCursed))
        );
        // Slots 0 and 1 are filled below and must not be cursed.
        Board.Curses.InitializeCursedSlots([]);
        Screen.Close(); // The board opens again, so that the blessing isn't lost.
        // Two blessings wait, and each gets a board of its own, in the order in which they were
        // laid.
        foreach (int slot in new[] { 0, 1 })
        {
            _driver.StepUntil(() => Screen.view.IsOpen, maxSeconds: 3);
            // The popup needs a moment after opening before its slots can be dragged to.
            _driver.Run(0.8f);
            Assert.False(hasStarted);
            _driver.Drag(Screen.view.SourceBlessSlot, Screen.view.CurrentBoard.slots[slot]);
            _driver.Run(0.3f);
            _driver.Click(Screen.view.ConfirmButton);
            // The instance name must be the old one, so the blessing was moved and not made anew.
            _driver.StepUntil(() => Save.Runtime.bingo3x3[slot] == laid[slot], maxSeconds: 5);
        }
        _driver.StepUntil(() => hasStarted && !Run.InGamePlayPauseCheck(), maxSeconds: 10);
        // With the last one laid, nothing is left pending that could be offered a second time.
        Assert.Null(Save.Progress.pendingNormalRunCampBlessing);
    }

    [Fact]
    public void A_waiting_blessing_that_the_game_no_longer_has_holds_up_none_behind_it()
    {
        _driver.BeginRun();
        _driver.WaitForPlay();
        // No blessing has this number, so the one in front can't be built.
        Save.Progress.pendingNormalRunCampBlessing = new() { itemId = int.MaxValue };
        Save.Progress.pendingNormalRunCampBlessingQueue =
        [
            new() { instanceId = "known", itemId = _driver.Content.Get<Bless>("long-sword").itemID },
        ];
        // The size matches the present board, which leaves the unknown blessing as the only
        // trouble.
        Save.Progress.pendingNormalRunCampBlessingBoardSize = Save.Runtime.bingoSize;
        Run.StartSavedRoom();
        _driver.StepUntil(() => Screen.view.IsOpen, maxSeconds: 5);
        Assert.Equal("known", Screen.view.SourceBlessSlot.GetCurrentBless()?.InstanceID);
        // Single demands exactly one error, and it has to name the number that wasn't found.
        Assert.Contains($"{int.MaxValue}", Assert.Single(_driver.Log.Errors), StringComparison.Ordinal);
        _driver.Log.Errors.Clear();
    }

    [Fact]
    public void Whoever_leaves_the_stage_before_his_blessings_are_laid_can_play_in_the_camp()
    {
        ComeBeforeLargeBoards();
        Board.Curses.InitializeCursedSlots([]);
        Lay(2);
        BeginFirstStage();
        // He leaves while the popup still asks where his blessing shall lie.
        Run.RestartRun(CampHub.Lobby);
        _driver.StepUntil(
            () =>
            {
                // The camp introduces what the run has opened.
                PopupCanvasManager.Instance.CloseTutorialContentsOpenPopup();
                // Closing is repeated at each step, since an introduction may come at any time and
                // would keep play paused.
                return Run.CurrentState == GameManager.GameState.Camp && !Run.InGamePlayPauseCheck();
            },
            maxSeconds: 15
        );
        // The question of the stage must not have followed him into the camp.
        Assert.False(Screen.view.IsOpen);
    }

    [Theory]
    [InlineData(false)]
    [InlineData(true)]
    public void Each_stone_of_resonance_becomes_a_blessing_that_he_is_asked_about(bool isForced)
    {
        Run.Waking.Come(hasFallen: false);
        Save.ActiveRun.inventory.karmaShopPendingResonanceStones = 2;
        Run.ProceedCampToLobby();
        // The counter is what must be left after a board: 1 after the first, 0 after the second.
        for (int left = 1; left >= 0; left--)
        {
            _driver.StepUntil(() => Screen.view.IsOpen, maxSeconds: 10);
            // The first board of the camp says why there are curses.
            Assert.Equal(left == 1, Screen.view.curses.Object.GetInChildren<Text>() is not null);
            // Both ways out of the popup have to use up the stone, the forced one as well.
            if (isForced)
                UIManager.Instance.ForceCloseAll();
            else
                Screen.Close();
            // Checked before any time passes, so the stone is taken off by the closing itself.
            Assert.Equal(left, Save.ActiveRun.inventory.karmaShopPendingResonanceStones);
            _driver.StepUntil(() => !Screen.view.IsOpen, maxSeconds: 3);
        }
        _driver.Run(2);
        // After two more seconds no third board has opened and play goes on.
        Assert.Equal((false, false), (Screen.view.IsOpen, Run.InGamePlayPauseCheck()));
    }

    /// <summary>News come before it, and he can walk while they are looked for.</summary>
    [Theory]
    [InlineData(false)]
    [InlineData(true)]
    public void A_stone_of_resonance_waits_for_whoever_has_left_the_camp_before_its_board_came(bool onlyPractises)
    {
        Run.Waking.Come(hasFallen: false);
        Save.ActiveRun.inventory.karmaShopPendingResonanceStones = 1;
        Run.ProceedCampToLobby();
        // Stops as soon as the camp is reached, which is before the popup opens.
        _driver.StepUntil(static () => Run.CurrentRoom?.Type == RoomType.Lobby && !Run.onTransition, maxSeconds: 10);
        Assert.False(Screen.view.IsOpen);
        // Two ways to leave: a practice that returns to the same camp, or a run after which a new
        // camp is built.
        if (onlyPractises)
        {
            Run.RequestEnterCharacterPractice(PlayerType.Mage, CharacterPracticeReturnTarget.CharacterInfo, null, -1);
            _driver.StepUntil(static () => Run.IsCharacterPracticeActive && !Run.onTransition, maxSeconds: 5);
            Run.RequestExitCharacterPractice();
        }
        else
        {
            _driver.BeginRun();
            Run.Waking.Come(hasFallen: false);
            Run.ProceedCampToLobby();
        }
        // The stone wasn't used up by leaving, so its board opens after the return.
        _driver.StepUntil(() => Screen.view.IsOpen, maxSeconds: 15);
    }

    /// <summary>It comes from another device, and the game begins anew with it.</summary>
    [Fact]
    public void A_stone_of_resonance_still_waits_in_a_save_that_comes_while_its_board_is_open()
    {
        Run.Waking.Come(hasFallen: false);
        Save.ActiveRun.inventory.karmaShopPendingResonanceStones = 1;
        Run.ProceedCampToLobby();
        _driver.StepUntil(() => Screen.view.IsOpen, maxSeconds: 10);
        // The save is exchanged while the popup is open, with the stone still in the copy.
        Save.Replace(Save.CreateGameDataSnapshot());
        // Closing now belongs to the old save and must not take a stone from the new one.
        UIManager.Instance.ForceCloseAll();
        Assert.Equal(1, Save.ActiveRun.inventory.karmaShopPendingResonanceStones);
    }

    [Fact]
    public void Whatever_fails_while_the_camp_is_built_it_stands_in_the_end()
    {
        EventManager events = EventManager.Instance;
        // The failing handler is put in front. Handlers of a delegate run in order, and a plain
        // call would stop at the exception and never reach the game's own.
        events.OnPlayerSpawned =
            (Action<Player>)(_ => throw new InvalidOperationException("spawned")) + events.OnPlayerSpawned;
        events.OnRoomEnter = (Action<Room>)(_ => throw new InvalidOperationException("enter")) + events.OnRoomEnter;
        events.OnRoomStart = (Action<Room>)(_ => throw new InvalidOperationException("start")) + events.OnRoomStart;
        Run.ReturnToCamp(restoreHubPreparation: false, suppressDailyGiftAutoOpen: true, () =>
            throw new InvalidOperationException("entered")
        );
        // The way home must first be seen to begin, or the next wait could be met before anything
        // has happened.
        _driver.StepUntil(() => Run.Home.IsUnderWay, maxSeconds: 1);
        _driver.StepUntil(() => !Run.Home.IsUnderWay && !Run.InGamePlayPauseCheck(), maxSeconds: 10);
        Assert.Equal((RoomType.Lobby, GameManager.RoomPhase.Active), (Room, Run.CurrentRoomPhase));
        // Spawned, enter, start and the callback each throw once, which makes at least four.
        Assert.True(_driver.Log.Errors.Count >= 4);
        _driver.Log.Errors.Clear();
    }

    /// <summary>Half a camp is left for a fresh game, and whoever waited for it isn't told by the next one.</summary>
    [Theory]
    [InlineData(Moment.Leaving, "1.Game", 0)]
    [InlineData(Moment.Building, "1.Game", 0)]
    [InlineData(Moment.Arriving, null, 1)]
    public void Whoever_waits_for_a_way_home_that_fails_is_told_at_once_or_never(Moment when, string? begins, int told)
    {
        int heard = 0;
        // Read by Break at each event. Setting it to false later lets the second trip succeed with
        // the same handlers attached.
        bool isBroken = true;
        Run.Waking.Come(hasFallen: false);
        _driver.WaitForPlay();
        EventManager events = EventManager.Instance;
        // The phase None stands for leaving the old room; any other phase counts as arriving.
        events.OnRoomPhaseChanged += phase =>
            Break(phase == GameManager.RoomPhase.None ? Moment.Leaving : Moment.Arriving);
        events.OnMapGenerated += () => Break(Moment.Building);
        GoHome(() => heard++);
        // A failure on leaving or building asks for a restart and tells nobody. On arriving the
        // camp already stands, so there is no restart and the callback is heard once.
        Assert.Equal((begins, told), (_driver.Game.Application.RestartScene, heard));
        Assert.NotEmpty(_driver.Log.Errors);
        _driver.Log.Errors.Clear();
        isBroken = false;
        GoHome(null);
        // The second trip brought no callback, so a count that has grown would mean that the first
        // one was kept.
        Assert.Equal((RoomType.Lobby, told), (Room, heard));

        void Break(Moment now)
        {
            if (isBroken && now == when)
                throw new InvalidOperationException($"{now}");
        }
        // Waits for the end of the trip, whether it arrived or failed.
        void GoHome(Action? onCampEntered)
        {
            Run.ReturnToCamp(restoreHubPreparation: false, suppressDailyGiftAutoOpen: true, onCampEntered);
            _driver.StepUntil(() => !Run.Home.IsUnderWay, maxSeconds: 10);
        }
    }

    [Fact]
    public void A_run_that_the_server_refuses_takes_nothing_from_the_camp()
    {
        string laid = Lay(4);
        bool[] curses = [.. Board.GetCursedSlots()];
        // The player uses up nearly all satiety on another device.
        _driver.Ask(stop =>
            BackendClients.Wallet.SpendSatietyAsync(
                new()
                {
                    amount = Save.Server.satiety - 5,
                    suppressRunIdAssignment = true,
                    idempotencyKey = "elsewhere",
                },
                stop
            )
        );
        // The local count knows nothing of what was spent elsewhere, so paying succeeds here and
        // is refused only by the server, which has 5 left.
        Assert.True(Run.RunEntry.TryPay());
        // The run loses its id once the refusal has arrived.
        _driver.StepUntil(() => Save.ActiveRun.runId.Length == 0, maxSeconds: 30);
        Assert.Equal(laid, Save.Runtime.bingo3x3[4]);
        Assert.Equal(curses, Board.GetCursedSlots());
        // The refusal has to be logged once and as final.
        Assert.Contains("the server refuses it for good", Assert.Single(_driver.Log.Errors), StringComparison.Ordinal);
        _driver.Log.Errors.Clear();
    }

    [Fact]
    public void A_run_that_is_refused_under_the_cover_never_begins()
    {
        string laid = Lay(4);
        Run.OnStageClear();
        // Taking away the identity while the entry is still under way stands for a refusal during
        // the transition.
        EmptyRun.ForgetIdentity(Save.ActiveRun);
        _driver.WaitForPlay();
        Assert.Equal(
            (GameManager.GameState.Camp, RoomType.Lobby, false),
            (Run.CurrentState, Room, Save.ActiveRun.runInProgress)
        );
        // The blessing must be back both on the saved board and with the hero, and be the only one
        // he has.
        Assert.Equal(
            (laid, laid),
            (Save.Runtime.bingo3x3[4], Assert.Single(Run.ActivePlayer.currentPlayerBlesses.MyArtifacts.Keys))
        );
    }

    /// <param name="isBusy">He can't take the last step when the gate opens, and is let in where he stands.</param>
    [Theory]
    [InlineData(false)]
    [InlineData(true)]
    public void Whoever_is_refused_at_the_gate_can_ask_there_again(bool isBusy)
    {
        // The second pass starts from what the first refusal has left behind, so a gate that
        // stayed stuck would show there.
        for (int times = 0; times < 2; times++)
        {
            WalkToGate();
            _driver.Run(0.5f);
            _driver.Click(Popups.Get<DungeonEnterPopupUI>().enterButton);
            // The player was let in, but his satiety is gone before the run begins.
            UserCurrencyManager.Instance.TrySpendSatietyLocalFirstForRun(
                Save.Server.satiety,
                0,
                "elsewhere",
                true,
                1,
                1
            );
            // As above, the run loses its identity, and the entry has to be taken back.
            EmptyRun.ForgetIdentity(Save.ActiveRun);
            // Keeps him from moving while the gate lets him in. It is lifted after three seconds,
            // so he can walk again.
            Run.ActivePlayer.MoveSystem.noJumpFlag = isBusy;
            _driver.Run(3);
            Run.ActivePlayer.MoveSystem.noJumpFlag = false;
            // The game offers something to eat.
            _driver.Press(Key.Escape);
            _driver.Run(0.5f);
            // Back in the camp, with play going on, the gate locked again and the HUD fully
            // visible.
            Assert.Equal(
                (RoomType.Lobby, false, true, 1f),
                (
                    Room,
                    Run.InGamePlayPauseCheck(),
                    _driver.Find<StairGate>().IsLocked,
                    FixedCanvasManager.Instance.canvasGroup.alpha
                )
            );
            // A step away from the gate, so that W can lead him into it again in the next pass.
            _driver.Press(Key.S);
            _driver.Run(0.5f);
        }
    }

    [Fact]
    public void A_gate_that_waits_for_the_server_opens_nothing_over_what_he_reads_meanwhile()
    {
        // An answer takes three seconds, which leaves time to open something else before it comes.
        _driver.Server.Behave(LineState.Slow, slowSeconds: 3);
        // The server has yet to say how far he has come.
        Save.Server.campaignProgress.legacyMigrationCompleted = false;
        _driver.Find<StairGate>().Interact(Run.ActivePlayer);
        _driver.Run(1);
        // While it waits, the game is held but shows no popup yet.
        Assert.Equal((true, null), (Run.onGameStop, UIManager.Instance.CurrentOpenPopup));
        PopupCanvasManager.Instance.OpenQuestPopup();
        // Eight seconds are well beyond the answer. By then the game must be released and the
        // entry popup must have given way to the quests.
        _driver.Run(8);
        Assert.Equal((false, false), (Run.onGameStop, Popups.Get<DungeonEnterPopupUI>().IsOpen));
    }

    [Fact]
    public void Cards_that_he_was_choosing_from_dont_follow_him_home()
    {
        _driver.BeginRun();
        _driver.WaitForPlay();
        // Enough progress to make the game offer cards, which the next wait confirms.
        KarmaManager.Instance.AddKarmaProgress(1000, save: false, emitEvent: true);
        _driver.StepUntil(() => UIManager.Instance.CurrentOpenPopup is not null, maxSeconds: 5);
        // He goes home without having chosen, so the open question has to be dropped on the way.
        Run.ReturnToCamp(restoreHubPreparation: false, suppressDailyGiftAutoOpen: true);
        _driver.StepUntil(() => Room == RoomType.Lobby && !Run.InGamePlayPauseCheck(), maxSeconds: 10);
        Assert.False(KarmaManager.Instance.Choices.IsAsking);
    }

    [Fact]
    public void A_camp_without_a_hero_begins_the_game_anew()
    {
        // The enum has no such hero, as could happen with a damaged save.
        Save.Local.selectedPlayerType = (PlayerType)999;
        Run.Waking.Come(hasFallen: false);
        // Checked without a step in between: the restart is asked for during the call itself.
        Assert.Equal("1.Game", _driver.Game.Application.RestartScene);
        _driver.Log.Errors.Clear();
    }

    /// <summary>
    /// The condition also presses W each time it is asked, so he keeps walking until the entry
    /// popup opens.
    /// </summary>
    void WalkToGate() =>
        _driver.StepUntil(
            () =>
            {
                _driver.Press(Key.W);
                return UIManager.Instance.CurrentOpenPopup is DungeonEnterPopupUI;
            },
            maxSeconds: 10
        );

    /// <summary>Enters a camp whose next stage is the first one with a board of four rows.</summary>
    void ComeBeforeLargeBoards()
    {
        // Counts the stages of all chapters in one row and gives the place of the first with four
        // rows.
        int large = StageManager
            .Instance.gameChapters.SelectMany(static chapter => chapter.stages)
            .ToList()
            .FindIndex(static stage => stage.use4x4Bingo);
        // The stage before it counts as cleared: if the large board comes at index 7, this is 6,
        // and 7 is next.
        Save.Server.highestNormalStageCleared = large - 1;
        Run.RestartRun(CampHub.Lobby);
        _driver.WaitForPlay();
    }

    /// <summary>
    /// Leaves the camp for the first stage, whose board has three rows, and waits until it asks where the blessings of
    /// the camp shall lie.
    /// </summary>
    void BeginFirstStage()
    {
        // Chooses the first stage in place of the next one, so the camp's large board meets a
        // small one.
        Save.PrepareClientRunSessionForCampaignEntry(
            new() { chapterId = StageManager.FirstChapterId, stageIndex = 0 },
            0
        );
        Run.OnStageClear();
        _driver.StepUntil(() => Run.CurrentState == GameManager.GameState.InRun && Screen.view.IsOpen, maxSeconds: 15);
    }

    /// <returns>The name by which the board knows the blessing.</returns>
    string Lay(int slot) => _driver.Lay(slot, new(_driver.Content.Get<Bless>("long-sword"), 1)).InstanceID;

    /// <summary>The parts of the way home.</summary>
    public enum Moment
    {
        /// <summary>
        /// Raised when the room phase turns to None, before the new map is there.
        /// </summary>
        Leaving,
        /// <summary>
        /// Raised when the map has been generated.
        /// </summary>
        Building,
        /// <summary>
        /// Raised at a room phase other than None, when the camp can already be entered.
        /// </summary>
        Arriving,
    }
}
