/*
 * Plays runs through the real screens against the server of the driver, and checks that stakes,
 * rewards and stars agree on both sides. A test usually sets the cleared stages, opens the map or
 * the entry screen, and waits until the run has begun. Where the server's side matters,
 * FinishSaving and TellAll first bring out what still waits to be saved or sent. Restart closes
 * and reopens the game in the middle, to show what survives.
 */
using Engine;
using OutGame.Auth;
using OutGame.Backend;
using Xunit;
using Tracker = CampaignRunObjectiveTracker;

/// <summary>Runs that begin at the gate of the camp, from the screen before it or from the map.</summary>
public sealed class GateTests : IDisposable
{
    readonly ModeGame _game = new();

    /// <summary>
    /// These look their object up again at each use, so the tests hold on to nothing from before a
    /// restart.
    /// </summary>
    static DungeonEnterPopupUI Entry => Popups.Get<DungeonEnterPopupUI>();
    static CampaignStageSelectionPopupUI Map => Popups.Get<CampaignStageSelectionPopupUI>();
    static SaveLoadDataManager Save => ModeGame.Save;
    /// <summary>
    /// Gives a new route each time. Only the chapter is set, so it means the first normal stage.
    /// </summary>
    static CampaignStageRoute First => new() { chapterId = CampaignProgressService.Chapter1Id };

    public void Dispose() => _game.Dispose();

    [Fact]
    public void An_old_stage_pays_half_and_a_double_stake_costs_and_pays_double()
    {
        _game.Clear(20);
        _game.WalkTo(Map);
        Assert.Contains($" {2 * RunEntry.Price},", Map.stake.twice.Value);
        for (int back = 0; back < 6; back++)
            _game.Driver.Click(Map.stageLeftButton);
        // The map opens at stage 21, so six steps back lead to 15. That is five below the highest
        // cleared 20, so it pays half and the subtitle shows it in the alert colour.
        Assert.Equal((15, true), (Map.Choice.Stage, Map.plate.stageSubtitleText.color == Map.plate.alert));
        _game.Driver.Click(Map.stake.more);
        int satiety = Save.Server.satiety;
        _game.Driver.Click(Map.enterButton);
        _game.WaitForRun();
        Assert.Equal(satiety - 2 * RunEntry.Price, Save.Server.satiety);
        Assert.Equal(15, Save.ActiveRun.normalStageIndex);
        Assert.Equal(2, Save.ActiveRun.runRewardMultiplier);
        Assert.Equal(0.5f, Save.ActiveRun.runRewardScale);
        Assert.Equal(15, Save.ActiveRun.campaignRoute?.stageIndex);
        // The start time comes with the server's answer. Before that the server may not have taken
        // the stake, and its satiety would say nothing.
        _game.Driver.StepUntil(() => Save.ActiveRun.runStartedAtTicks > 0, maxSeconds: 10);
        Assert.Equal(satiety - 2 * RunEntry.Price, ServerSatiety());
    }

    [Fact]
    public void The_map_remembers_the_stage_and_offers_only_stakes_that_are_open()
    {
        _game.Clear(20);
        _game.WalkTo(Map);
        // With 20 cleared the map opens at 21, the furthest open stage, so only the way back can
        // be pressed.
        Assert.Equal(21, Map.Choice.Stage);
        Assert.True(Map.stageLeftButton.isPressable);
        Assert.False(Map.stageRightButton.isPressable);
        _game.Driver.Click(Map.stageLeftButton);
        _game.Driver.Click(Map.stake.more);
        Assert.True(Map.enterButton.isPressable);
        // The first press chose the double stake, which is open. This one reaches the fourfold
        // stake, which can be looked at but is locked, so the run can't be entered.
        _game.Driver.Click(Map.stake.more);
        Assert.False(Map.enterButton.isPressable);
        Assert.True(Map.stake.locked.Object.IsOn);
        Assert.True(Map.stake.requireX4Text.Object.IsOn);
        _game.Driver.Press(Key.Escape);
        _game.Driver.Run(0.5f);
        Assert.Equal((false, 1f), (Map.IsOpen, FixedCanvasManager.Instance.canvasGroup.alpha));
        _game.WalkTo(Map);
        // The stage is kept from the last visit, but the stake starts at x1 again.
        Assert.Equal((20, "x1"), (Map.Choice.Stage, Map.stake.times.Value));
    }

    [Fact]
    public void The_place_behind_the_gate_stands_still_again_after_a_hasty_exit()
    {
        _game.Clear(20);
        Box place = Entry.place.Object.Need<Box>();
        PopupCanvasManager.Instance.OpenDungeonEnterPopup(static _ => { });
        _game.Driver.Run(1);
        _game.Driver.Click(Entry.stageArrowLeftButton);
        // Waits until the place has begun to slide. Closing before that would prove nothing, as
        // the shift would still be 0.
        _game.Driver.StepUntil(() => place.Shift.X != 0, maxSeconds: 1);
        UIManager.Instance.CloseAllPopups();
        _game.Driver.Run(1);
        Assert.Equal(0, place.Shift.X);
    }

    [Fact]
    public void The_flag_stands_on_the_best_floor_from_the_first_look_on()
    {
        const int Best = 4;
        // The record is made before the screen opens, because the flag has to be right without a
        // change of stage.
        Save.BestFloors.Record(CampaignStage.Find(First).Place, Best, BestFloors.KeyOf(First));
        PopupCanvasManager.Instance.OpenDungeonEnterPopup(static _ => { });
        _game.Driver.Run(1);
        // The areas compared below come from the layout, so it is brought up to date first.
        _game.Driver.Game.Screens.Layout();
        // Floors count from 1 and the children from 0, so the fourth floor is child 3.
        SceneObject stair = Entry.stairs.Object.Children[Best - 1];
        Assert.True(stair.Need<Box>().AreaOnCanvas.Contains(Entry.flag.Object.Need<Box>().AreaOnCanvas.Least));
    }

    [Fact]
    public void The_screen_before_the_gate_gives_the_camp_back_also_when_all_are_closed_at_once()
    {
        _game.Clear(20);
        PopupCanvasManager.Instance.OpenDungeonEnterPopup(static _ => { });
        _game.Driver.Run(1);
        // This closes the screen from outside instead of by its own button, and the camp must
        // still become fully visible again.
        UIManager.Instance.ForceCloseAll();
        _game.Driver.Run(0.5f);
        Assert.False(PopupCanvasManager.Instance.IsDungeonEnterPopupOpen);
        Assert.Equal(1f, FixedCanvasManager.Instance.canvasGroup.alpha);
    }

    [Fact]
    public void Once_all_is_cleared_the_sixth_from_the_end_still_pays_in_full()
    {
        _game.Clear(49);
        int seeds = Save.Server.starSeed;
        // Index 44 is the sixth from the end, counting down from 49.
        Assert.True(StageManager.Instance.NormalStages.TrySelect(44, saveImmediately: false));
        ModeGame.Run.OnStageClear();
        _game.WaitForRun();
        _game.LetTimePass(60);
        // The floor is set by hand, so that the lost run pays for 3 floors without playing them.
        Save.Progress.currentFloorInStage = 3;
        ModeGame.Run.ActivePlayer?.ForceKill();
        _game.Confirm(isVictory: false);
        _game.Driver.FinishSaving();
        _game.Driver.TellAll();
        // The seeds are read from the server only after the run's messages have gone out. Before
        // that the balance wouldn't hold the reward yet.
        Assert.True(_game.Driver.Ask(_ => ModeGame.Purse.SyncBalancesAsync(silent: true)));
        // The stage counts as number 45, and neither the stake nor the scale changes the amount. A
        // half reward would fail here.
        Assert.Equal(StarSeedReward.Amount(45, 3, 1, 1), Save.Server.starSeed - seeds);
    }

    [Fact]
    public void The_screen_before_the_gate_may_lie_in_another_one_that_opens_and_closes_it()
    {
        int entered = 0;
        // Which stake had been entered each time the screen closed.
        var closes = new List<int>();
        var shown = new List<(StageType, int)>();
        Entry.OpenEmbedded(
            multiplier => entered = multiplier,
            () => closes.Add(entered),
            (stage, index) => shown.Add((stage, index))
        );
        Entry.NotifyEmbeddedParentOpened();
        _game.Driver.Step();
        _game.Driver.Click(Entry.closeButton);
        Assert.Single(closes);
        // The close button only tells the owner. The screen stays on until the owner calls
        // CloseEmbedded.
        Assert.True(Entry.Object.IsOn);
        Assert.Equal((StageType.Prison, 0), shown[^1]);
        _game.Driver.Click(Entry.enterButton);
        // The first close came with nothing entered and the second with a stake of 1. So the stake
        // is handed over before the screen reports that it closes.
        Assert.Equal([0, 1], closes);
        Entry.CloseEmbedded(confirmedEnter: true);
        Assert.False(Entry.Object.IsOn);
    }

    /// <summary>One run just meets each goal, and the other one just misses all that can be missed.</summary>
    [Theory]
    [InlineData(true, 3)]
    [InlineData(false, 1)]
    public void Each_goal_that_a_run_meets_gives_a_star_also_when_it_is_told_after_a_restart(bool isMet, int stars)
    {
        int gems = Save.Server.starGem;
        Assert.True(_game.Driver.Ask(ct => CampaignProgressService.StartRunAsync(First, 1, ct)).ok);
        // StartRunAsync has already taken the stake, and this tells the entry so before the run is
        // entered.
        ModeGame.Run.RunEntry.MarkPaid(1);
        ModeGame.Run.OnStageClear();
        _game.WaitForRun();
        CampaignChapterDefinition chapter = CampaignCatalogData.LoadDefault().chapters[0];
        IReadOnlyList<CampaignStageObjectiveDefinition> goals = chapter.GetObjectives(
            First.difficulty,
            First.stageIndex
        );
        foreach (CampaignStageObjectiveDefinition goal in goals)
            Play(goal, isMet);
        // The line is cut before the victory, so the clear can't be told at once and has to
        // outlive the restart.
        _game.Driver.Server.IsCut = true;
        Save.Progress.currentFloorInStage = 9;
        ModeGame.Run.OnStageClear();
        Assert.True(CampaignCatalogData.LoadDefault().TryResolve(First, out _, out StageSetting? stage));
        int firstClear = stage.firstClearRewards.Sum(static reward => reward.amount);
        // The screen shows its rewards while the line is cut: first the star seeds for the whole
        // stage, then the gift for the first clear.
        Assert.Equal(
            $"x{StarSeedReward.Amount(1, stage.totalFloors, 1, 1)} x{firstClear}",
            _game.Confirm(isVictory: true)
        );
        _game.Driver.FinishSaving();
        _game.LetTimePass(600);
        _game.Restart();
        _game.Driver.TellAll();
        _game.Driver.Ask(ct => CampaignProgressService.RefreshAsync(ct));
        // The run that misses its goals still gets one star, because a victory meets the goal of
        // clearing the stage in any case.
        Assert.Equal((stars, 0), (CampaignProgressService.GetMaxStars(First), Save.Server.highestNormalStageCleared));
        // The gift of the first clear is paid in gems and may arrive a little after the progress.
        _game.Driver.StepUntil(() => Save.Server.starGem == gems + firstClear, maxSeconds: 10);
    }

    /// <summary>Another kind of goal in a later stage could be one that nobody can win.</summary>
    [Fact]
    public void The_first_stage_has_each_kind_of_goal()
    {
        CampaignCatalogData catalog = CampaignCatalogData.LoadDefault();
        Assert.Equal(KindsOf(catalog.chapters[0].defaultObjectives), KindsOf(catalog.chapters.SelectMany(AllOf)));

        static IEnumerable<CampaignStageObjectiveDefinition> AllOf(CampaignChapterDefinition chapter) =>
            chapter.defaultObjectives.Concat(chapter.normalStageNodes.SelectMany(static node => node.objectives));

        // As sets, the kinds are compared without regard to their order or how often they come.
        static HashSet<CampaignStageObjectiveType> KindsOf(IEnumerable<CampaignStageObjectiveDefinition> goals) =>
            [.. goals.Select(static goal => goal.type)];
    }

    [Theory]
    [InlineData(LineState.Calm)]
    [InlineData(LineState.Unheard)]
    [InlineData(LineState.Lost)]
    [InlineData(LineState.Cut)]
    public void From_the_map_a_run_costs_its_stake_once_whatever_the_line_does(LineState line)
    {
        // Clearing index 9 opens the double stake that is used here, and makes 10 the next stage.
        _game.Clear(9);
        int satiety = ServerSatiety();
        _game.WalkTo(Map);
        _game.Driver.Click(Map.stake.more);
        // Only the call that starts the run meets the trouble.
        _game.Driver.Server.Troubled = ["gameCampaignStartRun"];
        _game.Driver.Server.Behave(line);
        _game.Driver.Click(Map.enterButton);
        _game.WaitForRun();
        Assert.False(Map.IsOpen);
        Assert.Equal(10, Save.ActiveRun.campaignRoute?.stageIndex);
        Assert.Equal(2, Save.ActiveRun.runRewardMultiplier);
        Assert.True(Tracker.IsTracking);
        // The line is mended before the rest is told, so that the two sides can agree on what was
        // paid.
        _game.Driver.Server.IsCut = false;
        _game.Driver.FinishSaving();
        _game.Driver.TellAll();
        // Satiety grows meanwhile.
        int left = satiety - 2 * RunEntry.Price;
        // A run that was paid twice would fall below this range, and one that was never paid would
        // lie above it.
        Assert.InRange(ServerSatiety(), left, left + 3);
    }

    [Fact]
    public void Whoever_lacks_satiety_buys_food_and_his_run_begins()
    {
        _game.Clear(9);
        // Spending this much leaves the price minus 1, so the player is short by a single point.
        int allButOne = Save.Server.satiety - RunEntry.Price + 1;
        ModeGame.Purse.TrySpendSatietyLocalFirstForRun(allButOne, 0, "event_mode_entry", true, 1, 1);
        _game.WalkTo(Map);
        _game.Driver.Click(Map.enterButton);
        SatietyChargePopupUI food = Popups.Get<SatietyChargePopupUI>();
        _game.Driver.StepUntil(() => food.IsOpen, maxSeconds: 5);
        _game.Driver.Run(0.5f);
        _game.Driver.Click(food.GemChargeButton);
        // The enter button isn't pressed again: buying food is enough to let the run begin.
        _game.WaitForRun();
        Assert.Equal((false, 10), (Map.IsOpen, Save.ActiveRun.campaignRoute?.stageIndex));
    }

    [Fact]
    public void Whose_game_is_closed_before_the_answer_comes_gets_his_stake_back()
    {
        int satiety = ServerSatiety();
        _game.Driver.Server.LostAnswers = 1;
        _game.Driver.Server.Troubled = ["gameCampaignStartRun"];
        // This isn't awaited, because its answer gets lost and the game is to be closed while it
        // still waits.
        _ = CampaignProgressService.StartRunAsync(First, 4, TestContext.Current.CancellationToken);
        _game.Driver.StepUntil(() => _game.Driver.Server.LostAnswers == 0, maxSeconds: 10);
        // The server has taken the fourfold stake although the game never heard of it. This is
        // what has to be given back.
        Assert.Equal(satiety - 4 * RunEntry.Price, ServerSatiety());
        _game.Restart();
        _game.Driver.FinishSaving();
        _game.Driver.TellAll();
        Assert.Equal((satiety, ""), (ServerSatiety(), Save.ActiveRun.runId));
    }

    [Fact]
    public void A_run_that_goes_on_after_a_break_remembers_its_last_hit()
    {
        Assert.True(_game.Driver.Ask(ct => CampaignProgressService.StartRunAsync(First, 1, ct)).ok);
        ModeGame.Run.RunEntry.MarkPaid(1);
        ModeGame.Run.OnStageClear();
        _game.WaitForRun();
        for (int hit = 0; hit < 4; hit++)
            Tracker.RecordPlayerHit();
        _game.Driver.FinishSaving();
        // This hit comes after the last save, and is kept beside it.
        Tracker.RecordPlayerHit();
        _game.Restart(isAsked: true);
        _game.Driver.GoOnWithOldRun();
        // Four hits from the save and the one kept beside it make 5, so the last one is neither
        // lost nor counted twice.
        Assert.Equal(5, Tracker.CreateSnapshot(First).playerHitCount);
        Assert.True(Tracker.CreateSnapshot(First).metricsComplete);
    }

    /// <summary>The stage ends a few seconds after the fall of its boss.</summary>
    [Fact]
    public void A_quick_victory_gives_its_star_also_when_the_game_is_closed_before_the_stage_ends()
    {
        Assert.True(_game.Driver.Ask(ct => CampaignProgressService.StartRunAsync(First, 1, ct)).ok);
        ModeGame.Run.RunEntry.MarkPaid(1);
        ModeGame.Run.OnStageClear();
        _game.WaitForRun();
        // Goes straight to the room of the boss instead of playing the floors before it.
        ModeGame.Run.Floors.Leave(StageManager.Instance.GetRoom(9)!, waitsForServer: true);
        // The player keeps walking until the boss is there and its time runs, since only then has
        // the fight begun.
        _game.Driver.StepUntil(
            () =>
            {
                _game.Driver.Press(Key.W);
                return RaidGame.Boss is { Time.IsRunning: true };
            },
            maxSeconds: 30
        );
        _game.Driver.Run(1);
        RaidGame.Boss!.HealthSystem.ForceKill();
        // Here the boss is beaten but the stage hasn't ended. The game is closed in just this gap.
        _game.Driver.StepUntil(static () => ModeGame.Run.FinalFloor.IsBossBeaten, maxSeconds: 10);
        // The time is noted before the restart, so that the restored run can be compared with it.
        int needed = Tracker.CreateSnapshot(First).bossDefeatElapsedMilliseconds;
        _game.Driver.FinishSaving();
        _game.LetTimePass(600);
        _game.Restart();
        _game.WaitForRun();
        Assert.Equal(needed, Tracker.CreateSnapshot(First).bossDefeatElapsedMilliseconds);
        // The victory comes without a second fight, so the star for speed can only rest on the
        // time that was kept.
        _game.Confirm(isVictory: true);
        _game.Driver.TellAll();
        Assert.Equal(3, CampaignProgressService.GetMaxStars(First));
    }

    [Fact]
    public void Whoever_chooses_another_run_pays_only_for_the_one_that_he_plays()
    {
        int satiety = Save.Server.satiety;
        Assert.True(_game.Driver.Ask(ct => CampaignProgressService.StartRunAsync(First, 4, ct)).ok);
        Assert.Equal(satiety - 4 * RunEntry.Price, Save.Server.satiety);
        // Preparing another run drops the one that was started: its stake is back in the save at
        // once and its id is gone.
        Save.Identity.PrepareListed(0, 1);
        Assert.Equal((satiety, ""), (Save.Server.satiety, Save.ActiveRun.runId));
        ModeGame.Run.OnStageClear();
        _game.WaitForRun();
        _game.Driver.FinishSaving();
        _game.Driver.TellAll();
        int left = satiety - RunEntry.Price;
        // Only the single price of the run that was played is missing, both in the save and on the
        // server.
        Assert.Equal((left, left), (Save.Server.satiety, ServerSatiety()));
    }

    /// <summary>Just meets the goal, or just misses it.</summary>
    void Play(CampaignStageObjectiveDefinition goal, bool isMet)
    {
        switch (goal.type)
        {
            // Nothing has to be done, and nothing can be missed: the victory itself meets this
            // goal.
            case CampaignStageObjectiveType.ClearStage:
                return;
            case CampaignStageObjectiveType.HitCountAtMost:
                // Starting at 1 gives as many hits as are allowed, and starting at 0 gives one
                // more. For a limit of 10 that is 10 or 11.
                for (int hit = isMet ? 1 : 0; hit <= goal.intValue; hit++)
                    Tracker.RecordPlayerHit();
                return;
            case CampaignStageObjectiveType.DefeatBossWithinSeconds:
                Tracker.BeginBossEncounter();
                // The clock is set to count ten seconds for each one that is run. A goal of 60
                // seconds is met by running 5.9 and missed by running 6.1.
                _game.Driver.Game.Clock.Slow(this, 10);
                _game.Driver.Run((goal.intValue + (isMet ? -1 : 1)) / 10f);
                _game.Driver.Game.Clock.Release(this);
                Tracker.RecordBossDefeated();
                return;
            default:
                Assert.Fail($"A new goal has to say here how a run meets it and how it misses it: {goal.type}");
                return;
        }
    }

    /// <summary>
    /// Asks the server itself, since Save.Server is only the game's own copy and may be ahead of it
    /// or behind.
    /// </summary>
    int ServerSatiety() => _game.Driver.Ask(ct => BackendClients.Wallet.GetSatietyAsync(ct)).satiety;
}
