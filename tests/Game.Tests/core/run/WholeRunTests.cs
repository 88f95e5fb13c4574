/*
 * Plays whole runs in a stepped game against a server of its own, and compares what the player is
 * shown and paid with what the server counts. The constructor signs in, fetches the balances and
 * waits for play, so each test begins in the camp. From there Leave begins a run, Win or a death
 * ends it, and GoHome confirms the result and walks back to the camp. Tell, and the switches of
 * the driver's server, replace, delay or lose answers. Floors are set by hand through
 * Save.Progress instead of being played, and that number decides the pay.
 */
using Engine;
using OutGame.Auth;
using OutGame.Backend;
using Xunit;

/// <summary>From the camp through a run and back, on the real server.</summary>
public sealed class WholeRunTests : IDisposable
{
    /// <summary>How much satiety everybody begins with, and what a floor of the first stage pays.</summary>
    const int Satiety = 50,
        SeedsOfFloor = 50;

    readonly OwnServer _server = new();
    readonly GameDriver _driver;

    /// <summary>
    /// The balances are fetched before play begins, because the tests compare exact sums with what
    /// the account starts with.
    /// </summary>
    public WholeRunTests()
    {
        _driver = GameDriver.Start("1.Game", server: _server);
        _driver.SignIn();
        _driver.Ask(_ => UserCurrencyManager.Instance.SyncBalancesAsync(silent: true));
        _driver.WaitForPlay();
    }

    /// <summary>
    /// These read the instance anew at each use, so no test holds on to a manager of an earlier
    /// game.
    /// </summary>
    static GameManager Run => GameManager.Instance;
    static SaveLoadDataManager Save => SaveLoadDataManager.Instance;
    static TransitionCanvasManager Covers => TransitionCanvasManager.Instance;

    public void Dispose() => _driver.Dispose();

    [Fact]
    public void A_victory_pays_and_opens_the_next_stage()
    {
        Run.GameClear(); // There is nothing to win in the camp.
        Leave();
        Assert.Equal((Satiety - RunEntry.Price, true), (Save.Server.satiety, Save.ActiveRun.runInProgress));
        Assert.Equal((5, 10), (Save.Runtime.inventory.gold, Save.Runtime.inventory.pickaxes));
        // Remembered before the victory, since the gems of the first clear are added to whatever
        // the account has.
        int gems = Save.Server.starGem;
        int first = StageManager.Instance.gameChapters[0].stages[0].firstClearRewards.Sum(reward => reward.amount);
        Save.Progress.currentFloorInStage = 9;
        Run.GameClear();
        // The run has already ended as a victory. The defeat must change neither the pay nor the
        // cleared stage, and leaves only the one warning that is looked for at the end.
        Run.HandlePlayerDefeat(Run.ActivePlayer); // Too late.
        // Floors count from 0, so a victory on floor 9 pays for ten of them: 10 * 50 = 500. Stages
        // count from 0 too, and 0 means that the first one is cleared.
        Assert.Equal(
            (10 * SeedsOfFloor, 0, false),
            (Save.Server.starSeed, Save.Server.highestNormalStageCleared, Save.ActiveRun.runInProgress)
        );
        GoHome(isVictory: true);
        // The server gives it for a first clear, once the run can have been walked.
        _driver.StepUntil(() => Save.Server.starGem == gems + first, 300);
        Assert.Equal(1, StageManager.Instance.GetUpcomingRunStartGlobalIndex());
        Assert.Contains(
            "comes too late",
            Assert.Single(_driver.Log.Warnings, warning => warning.StartsWith("[run]", StringComparison.Ordinal))
        );
    }

    [Fact]
    public void A_defeat_pays_for_the_floors_and_leads_back_to_the_same_stage_within_seconds()
    {
        Leave();
        // Whoever falls on floor 3 has cleared 0, 1 and 2, and is paid 3 * 50 = 150. The floor he
        // falls on doesn't count, unlike in a victory.
        Save.Progress.currentFloorInStage = 3;
        double fell = _driver.Game.Clock.RealTime;
        Run.ActivePlayer.ForceKill();
        GoHome(isVictory: false);
        // -1 stands for no cleared stage, so the next run leads to stage 0 again.
        Assert.Equal(
            (3 * SeedsOfFloor, -1, 0),
            (
                Save.Server.starSeed,
                Save.Server.highestNormalStageCleared,
                StageManager.Instance.GetUpcomingRunStartGlobalIndex()
            )
        );
        Leave();
        // Both runs have cost their price, and the defeat gave nothing of it back.
        Assert.Equal(
            (Satiety - 2 * RunEntry.Price, GameManager.GameState.InRun),
            (Save.Server.satiety, Run.CurrentState)
        );
        // Measured on the game's own clock from the fall to the start of the next run, with the
        // result panel and the walk through the camp in between.
        Assert.InRange(_driver.Game.Clock.RealTime - fell, 0, 20);
        Assert.Equal(Run.ActivePlayer.MaxHp, Run.ActivePlayer.CurrentHp);
    }

    [Fact]
    public void Who_gives_up_is_paid_for_the_floors_that_he_has_cleared()
    {
        Leave();
        Save.Progress.currentFloorInStage = 2;
        Popups.Open<SettingsPopupUI>();
        // The popup gets half a second to open before its button is clicked, and so does the next
        // one.
        _driver.Run(0.5f);
        _driver.Click(Popups.Get<SettingsPopupUI>().giveupButton);
        _driver.Run(0.5f);
        _driver.Click(Popups.Get<GiveUpPopup>().confirmButton);
        GoHome(isVictory: false);
        Assert.Equal(2 * SeedsOfFloor, Save.Server.starSeed);
    }

    [Fact]
    public void Who_is_too_hungry_stays_in_the_camp()
    {
        // With the line cut, no answer of the server can put another number in place of the 5.
        _driver.Server.IsCut = true;
        Save.Server.satiety = 5;
        // In the camp this call sets out on a run. Within a run the same call reports a victory,
        // as in Win.
        Run.OnStageClear();
        _driver.Run(1);
        Assert.Equal((false, GameManager.GameState.Camp, 5), (Run.onTransition, Run.CurrentState, Save.Server.satiety));
    }

    [Fact]
    public void A_run_that_cant_begin_costs_nothing()
    {
        Bless laid = _driver.Content.Get<Bless>("long-sword");
        Run.ActivePlayer.currentPlayerBlesses.AddBlessing(new BlessInstance(laid, 1));
        // Breaks the start halfway: the handler throws at the first change of gold after the run
        // has been marked as in progress. By then there is something to take back, which a failure
        // before the mark wouldn't show.
        ItemManager.Instance.OnGoldChanged += _ =>
        {
            if (Save.ActiveRun.runInProgress)
                throw new InvalidOperationException("Nothing begins.");
        };
        Run.OnStageClear();
        // Waits for the end of the transition as well as for the error, because the state is only
        // worth comparing once everything has been put back.
        _driver.StepUntil(() => _driver.Log.Errors.Count > 0 && !Run.onTransition, 30);
        Assert.Equal(
            (GameManager.GameState.Camp, false, Satiety),
            (Run.CurrentState, Save.ActiveRun.runInProgress, Save.Server.satiety)
        );
        // The blessing laid on in the camp must survive the start that failed.
        Assert.True(Run.ActivePlayer.currentPlayerBlesses.HasBless(laid.itemID));
        // The error was provoked by this test, so it is taken out of the log.
        _driver.Log.Errors.Clear();
    }

    [Fact]
    public void What_was_won_without_a_line_is_told_later_and_counts_once()
    {
        _driver.Server.IsCut = true;
        Leave();
        _driver.Run(30); // The server believes in no quicker victory.
        Save.Progress.currentFloorInStage = 9;
        Run.OnStageClear();
        GoHome(isVictory: true);
        // Without a line the game itself reckons the pay, so the 500 seeds are there at once.
        Assert.Equal((10 * SeedsOfFloor, Satiety - RunEntry.Price), (Save.Server.starSeed, Save.Server.satiety));
        _driver.Server.IsCut = false;
        // What is kept on the disk has to be finished before it can be told to the server. Only
        // then are the balances fetched.
        _driver.FinishSaving();
        _driver.TellAll();
        Assert.True(_driver.Ask(_ => UserCurrencyManager.Instance.SyncBalancesAsync(silent: true)));
        // Still 500 and not 1000: the server's pay takes the place of what was reckoned here and
        // isn't added to it.
        Assert.Equal((10 * SeedsOfFloor, 0), (Save.Server.starSeed, Save.Server.highestNormalStageCleared));
    }

    /// <summary>
    /// The player reads what the server has paid. An answer that never comes doesn't keep him waiting.
    /// </summary>
    [Theory]
    [InlineData(
        """{"ok":true,"highestNormalStageCleared":0,"rewardClaimed":true,"grantedStarSeed":"""
            + """700,"starSeedBalanceAfter":700,"grantedClearRewards":[{"itemType":"StarGem","amount":3}]}""",
        "x700 x3",
        700
    )]
    [InlineData("""{"ok":false,"error":"ERR_RUN_ID_MISMATCH"}""", "x500 (the stage's)", 500)]
    [InlineData(null, "x500 (the stage's)", 500)]
    public void The_server_says_what_a_victory_pays(string? answer, string shown, int seeds)
    {
        Leave();
        Tell(answer);
        // Without a text of its own the server would answer as usual, so in this case its answer
        // is lost instead.
        if (answer is null)
            _driver.Server.LostAnswers = 1;
        double won = _driver.Game.Clock.RealTime;
        Win();
        Watch(() => Covers.resultPanel.resultVictoryGO is { Object.IsActive: true }, 5);
        // The wait above may take up to 5 seconds before it gives up, but the panel has to be
        // there about 2 seconds after the victory, also when no answer comes.
        Assert.InRange(_driver.Game.Clock.RealTime - won, 0, 2.05);
        // Taken from the stage itself, so the expected text follows its rewards when they change.
        string ofStage = string.Join(
            ' ',
            StageManager.Instance.gameChapters[0].stages[0].firstClearRewards.Select(reward => $"x{reward.amount}")
        );
        Assert.Equal(
            shown.Replace("(the stage's)", ofStage),
            string.Join(
                ' ',
                Covers
                    .resultPanel.victoryRewardSlots.Where(slot => slot.Object.IsOn)
                    .Select(slot => slot.amountText.Value)
            )
        );
        // The stage counts as cleared in all three cases. Without a usable answer the pay is the
        // game's own 10 * 50 = 500, otherwise the server's 700.
        Assert.Equal((seeds, 0), (Save.Server.starSeed, Save.Server.highestNormalStageCleared));
    }

    /// <summary>The hero has fallen in the same run on another machine, and that defeat was paid for.</summary>
    [Fact]
    public void A_run_that_was_lost_elsewhere_is_no_victory()
    {
        Leave();
        // Goes straight to the server with the id of the run, past the game, which therefore knows
        // nothing of this defeat when it wins.
        Assert.True(
            _driver
                .Ask(ct =>
                    BackendClients.Save.RecordDeathAsync(
                        Save.ActiveRun.runId,
                        "elsewhere",
                        claimReward: true,
                        0,
                        0,
                        1,
                        ct
                    )
                )
                .ok
        );
        Win();
        Watch(static () => Whereabouts.IsHome, 10);
        Assert.Equal((RoomType.KarmaShop, false), (Run.CurrentRoom.roomData.roomType, Covers.IsResultPanelVisible()));
        // No stage is cleared and no seeds are left, so the victory counted here doesn't stand.
        _driver.StepUntil(() => Save.Server is { highestNormalStageCleared: -1, starSeed: 0 }, 10);
        Assert.Equal(0, StageManager.Instance.GetUpcomingRunStartGlobalIndex());
    }

    [Fact]
    public void A_victory_that_is_refused_is_asked_for_once_more()
    {
        Leave();
        Tell("""{"ok":false,"error":"ERR_RUN_ALREADY_ENDED"}""");
        Win();
        Watch(() => Covers.Prompts.networkReconnectRetryButton is { Object.IsActive: true }, 5);
        Assert.False(Covers.resultPanel.resultVictoryGO is { Object.IsActive: true });
        // The new answer has to be in place before the click, because the click asks again.
        Tell("""{"ok":true,"rewardClaimed":true,"grantedStarSeed":500,"starSeedBalanceAfter":500}""");
        _driver.Click(Covers.Prompts.networkReconnectRetryButton);
        Watch(() => Covers.resultPanel.resultVictoryGO is { Object.IsActive: true }, 5);
        Assert.Equal(500, Save.Server.starSeed);
    }

    /// <summary>The hero has won in the same run on another machine, and hasn't cleared a floor here.</summary>
    [Fact]
    public void Who_was_promised_nothing_reads_of_no_refused_reward()
    {
        Leave();
        _driver.Server.Troubled = ["gameRunRecordDeath"];
        // The refusal comes 3 seconds late, when the defeat has long been dealt with in the game.
        _driver.Server.DelaySeconds = 3;
        // The outer ok says that the call itself went through. The refusal is in the data.
        _driver.Server.Instead = new Dictionary<string, string>
        {
            ["gameRunRecordDeath"] = """{"ok":true,"data":{"ok":false,"error":"ERR_RUN_ALREADY_ENDED"}}""",
        };
        // Falls on floor 0, so 0 * 50 = 0 seeds were promised and there is nothing to take back.
        Run.ActivePlayer.ForceKill();
        Watch(
            () => _driver.Log.Warnings.Exists(warning => warning.Contains("is refused", StringComparison.Ordinal)),
            20
        );
        // Leaves a message time to appear before its text is read.
        _driver.Run(0.5f);
        Assert.Equal("", PopupCanvasManager.Instance.systemMessageUI.messageText.Value);
    }

    /// <summary>Before the server has told the account's channel, it is asked about each floor.</summary>
    [Theory]
    [InlineData("ERR_RUN_ID_MISMATCH", false)]
    [InlineData("FAILED_PRECONDITION", false)]
    [InlineData("ERR_RUN_SESSION_PENDING", true)]
    [InlineData(null, true)]
    public void Only_a_run_that_has_ended_elsewhere_stops_at_a_floor(string? refusal, bool goesOn)
    {
        Leave();
        ReleaseChannelContext.Clear();
        // A lost answer says nothing about the run, so it must let the player go on, just like a
        // session that is still pending.
        if (refusal is null)
            _driver.Server.LostAnswers = 1;
        else
            _driver.Server.Instead = new Dictionary<string, string>
            {
                ["saveCheckpoint"] = $$"""{"ok":true,"data":{ "ok":false,"error":"{{refusal}}" } }""",
            };
        Run.MoveToNextFloor();
        // The call only sets the change of floor going. The floor is still the old one until later
        // steps have carried it out.
        Assert.Equal(0, Save.CurrentFloorInStage);
        // Waits for the covers as well, since only then has the way either to the next floor or
        // back to the camp come to its end.
        _driver.StepUntil(() => !Run.onTransition && !Covers.IsCovered, 15);
        Assert.Equal(
            goesOn ? (GameManager.GameState.InRun, true, false) : (GameManager.GameState.Camp, false, true),
            (Run.CurrentState, Save.ActiveRun.runInProgress, Run.CurrentRoom.roomData.roomType == RoomType.Lobby)
        );
    }

    /// <summary>A developer who jumps wants to know what the server says to it.</summary>
    [Fact]
    public void A_jump_to_the_boss_waits_for_the_server()
    {
        Leave();
        ReleaseChannelContext.Clear();
        _driver.Server.IsCut = true;
        // Unlike an ordinary change of floor, which goes on after a lost answer, this one stops at
        // the retry prompt until the server has answered.
        Run.Floors.Leave(StageManager.Instance.GetRoom(9), waitsForServer: true);
        _driver.StepUntil(() => Covers.Prompts.networkReconnectRetryButton is { Object.IsActive: true }, 5);
        _driver.Server.IsCut = false;
        _driver.Click(Covers.Prompts.networkReconnectRetryButton);
        // The room may be null in the middle of the change.
        _driver.StepUntil(() => !Run.onTransition && Run.CurrentRoom?.roomData.floor == 9, 15);
        // Asks the server itself, since the room alone would only show that the game has jumped.
        Assert.Equal(
            9,
            _driver.Ask(ct => BackendClients.Save.ValidateContinueAsync(Save.ActiveRun.runId, ct)).checkpointFloor
        );
    }

    [Fact]
    public void A_jump_waits_no_longer_than_its_game_lasts()
    {
        Leave();
        ReleaseChannelContext.Clear();
        _driver.Server.IsCut = true;
        Run.Floors.Leave(StageManager.Instance.GetRoom(9), waitsForServer: true);
        _driver.StepUntil(() => Covers.Prompts.networkReconnectRetryButton is { Object.IsActive: true }, 5);
        _driver.Server.IsCut = false;
        _driver.Server.Troubled = ["saveCheckpoint"];
        _driver.Server.LostAnswers = 1;
        int asked = Asked();
        _driver.Click(Covers.Prompts.networkReconnectRetryButton);
        _driver.StepUntil(() => _driver.Server.LostAnswers == 0, 5);
        // The answer is already marked as lost, but the call isn't in the list yet: it is still
        // under way, and the game is waiting for it.
        Assert.Equal(asked, Asked());
        // Ends the game in the middle of the wait, after which the call has to turn up in the
        // list. The Dispose of this class follows after the test, so the driver has to bear being
        // disposed of twice.
        _driver.Dispose();
        // No game is stepping any more, so this waits in real time.
        Assert.True(SpinWait.SpinUntil(() => Asked() > asked, TimeSpan.FromSeconds(10)));

        int Asked() => _driver.Server.Calls.Count(call => call.Function == "saveCheckpoint");
    }

    [Fact]
    public void Another_chapter_opens_behind_the_last_stage_of_the_first_one_and_the_server_counts_its_clears()
    {
        int last = StageManager.Instance.GetNormalStageCount() - 1;
        Task marked = _server.MarkDeveloper(AuthRuntimeContext.Uid);
        // The game has to be stepped while the task runs. A task that fails never meets the
        // condition and so uses up the time.
        _driver.StepUntil(() => marked.IsCompletedSuccessfully, maxSeconds: 60);
        // Puts the account right before the last stage, on the server and then here, so that one
        // victory is enough to finish the chapter.
        _driver.Ask(ct => BackendClients.Save.SetHighestNormalStageClearedForDevCheatAsync(last - 1, ct));
        Save.Server.highestNormalStageCleared = last - 1;
        Clear(new() { chapterId = StageManager.FirstChapterId, stageIndex = last });
        Assert.Contains(Save.Server.campaignProgress.tracks, track =>
            track is { chapterId: "main_002", unlocked: true }
        );
        Clear(new() { chapterId = "main_002" });
        Assert.Equal(
            0,
            Save.Server.campaignProgress.tracks.Find(track =>
                track is { chapterId: "main_002", difficulty: CampaignDifficulty.Normal }
            )?.highestClearedStageIndex
        );
        // Clears of the second chapter are counted in its own track, so the number for the first
        // one stays at its last stage.
        Assert.Equal(last, Save.Server.highestNormalStageCleared);

        void Clear(CampaignStageRoute route)
        {
            // The route has to be chosen before the run begins, because Leave itself names no
            // stage.
            Save.PrepareClientRunSessionForCampaignEntry(route, 0);
            Leave();
            _driver.Run(30); // The server believes in no quicker victory.
            Save.Progress.currentFloorInStage = 9;
            Run.OnStageClear();
            GoHome(isVictory: true);
            _driver.FinishSaving();
            _driver.TellAll();
        }
    }

    /// <summary>Answers in place of the server whenever it is asked about a victory.</summary>
    void Tell(string? answer) =>
        _driver.Server.Instead = answer is null
            ? null
            : new Dictionary<string, string> { ["gameRunConfirmClear"] = $$"""{"ok":true,"data":{{answer}}}""" };

    /// <summary>
    /// Leaves time to the disk. It works beside the game, which plays a hundred times as fast here, and nothing is sent
    /// before it is kept.
    /// </summary>
    void Watch(Func<bool> happened, float maxSeconds) =>
        _driver.StepUntil(
            () =>
            {
                Thread.Sleep(1);
                return happened();
            },
            maxSeconds
        );

    void Win()
    {
        // The floor comes first, because the victory is paid by it: 9 makes ten floors.
        Save.Progress.currentFloorInStage = 9;
        Run.OnStageClear();
    }

    /// <summary>
    /// Begins a run and makes sure that it stands on floor 0, from which the tests reckon their
    /// floors.
    /// </summary>
    void Leave()
    {
        _driver.BeginRun();
        Assert.Equal((0, GameManager.GameState.InRun), (Run.CurrentRoom.roomData.floor, Run.CurrentState));
    }

    /// <summary>
    /// Confirms the result and walks from the room of arrival to the lobby, where the next run can
    /// begin. The caller has to say how the run ended, since only the button of that panel is
    /// pressed.
    /// </summary>
    void GoHome(bool isVictory)
    {
        Button goOn = isVictory ? Covers.resultPanel.victoryConfirmButton : Covers.resultPanel.defeatConfirmButton;
        _driver.StepUntil(
            () =>
            {
                // The button may be shown before it can be pressed, so both are checked at each
                // step.
                if (goOn is { Object.IsActive: true, isPressable: true })
                    _driver.Click(goOn);
                return Whereabouts.IsHome;
            },
            20
        );
        Assert.Equal(RoomType.KarmaShop, Run.CurrentRoom.roomData.roomType);
        _driver.StepUntil(
            () =>
            {
                // A new part of the game is introduced to the player who has opened it.
                PopupCanvasManager.Instance.CloseTutorialContentsOpenPopup();
                // Keys are pressed only while play isn't paused, and the way ends only when the
                // lobby is reached and nothing holds up play.
                if (!Run.InGamePlayPauseCheck())
                    _driver.Press(Key.W);
                return Run.CurrentRoom?.roomData.roomType == RoomType.Lobby && !Run.InGamePlayPauseCheck();
            },
            15
        );
    }
}
