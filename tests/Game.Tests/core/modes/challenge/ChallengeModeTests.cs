/*
 * Plays the old challenge against the server and checks that its bosses are paid for, whether the
 * hero falls, wins, loses the line or closes the game. The tests don't fight their way up: they
 * write floor and stage into the saved progress and then call the stage's end or the hero's fall.
 * Enter comes first, as it also lets enough time pass on the server. The gems are compared with
 * the balance from before, and often waited for, since the payment may arrive after the hero is
 * home.
 */
using System.Numerics;
using Engine;
using Xunit;

/// <summary>The old challenge: four stages, one behind the other, and gems for the boss of each.</summary>
public sealed class ChallengeModeTests : IDisposable
{
    readonly ModeGame _game = new();

    static SaveLoadDataManager Save => ModeGame.Save;

    public void Dispose() => _game.Dispose();

    [Fact]
    public void The_old_challenge_leads_through_its_stages_and_pays_for_the_bosses_behind_him()
    {
        Enter();
        int gems = Save.Server.starGem;
        StageType first = Save.CurrentStage;
        // An unusual value, so that it can be recognised in the next stage: a healed or newly made
        // hero wouldn't have 77.
        ModeGame.Run.ActivePlayer.HealthSystem.SetCurrentHealth(77, 0);
        GoBehindFirstBoss();
        Assert.NotEqual(first, Save.CurrentStage);
        // Stages count from 0, so 1 is the second one, and floor 10 is that of the first boss.
        Assert.Equal(
            (1, 10, 77),
            (
                ClassicSegments.Current,
                Save.Progress.classicRun.highestCheckpointFloorClearedThisRun,
                ModeGame.Run.ActivePlayer.CurrentHp
            )
        );
        ModeGame.Run.ActivePlayer.ForceKill();
        Assert.Equal("x100", _game.Confirm(isVictory: false));
        _game.Driver.StepUntil(() => Save.Server.starGem == gems + 100, 10);
        Assert.Equal((10, null), (Save.GetClassicCheckpointClaimedThrough(1), EventAttemptPendingStore.Current));
    }

    [Fact]
    public void Money_that_still_flies_to_him_comes_along_into_the_next_stage_of_the_challenge()
    {
        Enter();
        int gold = ItemManager.Instance.Gold;
        // The coin starts 3 away from him, and the stage is cleared before another step is made,
        // so he can't have it yet. Its 5 gold must reach him through the change of stage.
        ItemEntity.Drop(
            _game.Driver.Content.Get<Item>("GoldCoin"),
            ModeGame.Run.CurrentRoom,
            ModeGame.Run.ActivePlayer.ThisGrid.vector3Pos + new Vector3(0, 3, 0),
            "a boss"
        );
        GoBehindFirstBoss();
        Assert.Equal(gold + 5, ItemManager.Instance.Gold);
    }

    [Fact]
    public void Each_boss_of_the_old_challenge_is_paid_once_also_when_the_answer_is_lost()
    {
        Enter();
        int gems = Save.Server.starGem;
        // The first run is paid normally, so the next one starts with floor 10 already claimed.
        ModeGame.FallBehindBossOn(10);
        Assert.Equal("x100", _game.Confirm(isVictory: false));
        _game.Driver.StepUntil(() => Save.Server.starGem == gems + 100, 10);
        Enter();
        // One answer to the claim gets lost, so the game can't know whether it was paid.
        _game.Driver.Server.Troubled = ["gameRunClaimEventReward"];
        _game.Driver.Server.LostAnswers = 1;
        ModeGame.FallBehindBossOn(20);
        // No amount may be promised without an answer, and he must still come home within the
        // short limit.
        Assert.Equal("", _game.Confirm(isVictory: false, ModeGame.SoonSeconds));
        _game.Restart();
        // Floor 20 lies behind both bosses, but the first was paid in the run before. The sum is
        // therefore 200 and not 300, and the claim that is repeated after the restart adds
        // nothing.
        _game.Driver.StepUntil(() => Save.Server.starGem == gems + 200, 10);
        Assert.Equal((20, null), (Save.GetClassicCheckpointClaimedThrough(1), EventAttemptPendingStore.Current));
    }

    [Fact]
    public void The_old_challenge_pays_for_its_bosses_also_when_its_next_stage_cant_be_built()
    {
        Enter();
        int gems = Save.Server.starGem;
        // From here on the next stage can't be built, so clearing this one must end in the camp,
        // with the first boss paid.
        LostRooms.Lose();
        Save.Progress.currentFloorInStage = 9;
        ModeGame.Run.OnStageClear();
        _game.Driver.StepUntil(() => Whereabouts.IsHome, 20);
        _game.Driver.StepUntil(() => Save.Server.starGem == gems + 100, 10);
        Assert.Null(EventAttemptPendingStore.Current);
        Assert.NotEmpty(_game.Driver.Log.Errors);
        _game.Driver.Log.Errors.Clear();
    }

    [Fact]
    public void Forty_floors_are_paid_before_the_result_goes()
    {
        Enter();
        int gems = Save.Server.starGem;
        // The last of four stages, counted from 0. With floor 9, the tenth, this makes 4 x 10 = 40
        // floors, so clearing it ends the challenge.
        Save.Progress.classicRun.currentSegmentIndex = 3;
        Save.Progress.currentFloorInStage = 9;
        // Cut before the stage is cleared, so that the payment can't get through ahead of the
        // click.
        _game.Driver.Server.IsCut = true;
        ModeGame.Run.OnStageClear();
        _game.Driver.Click(_game.WaitForVictory());
        ConnectionNotices notices = PopupCanvasManager.Instance.connection;
        _game.Driver.Run(5);
        // He has confirmed, but the result has to stay as long as the payment is open.
        Assert.True(ModeGame.Covers.IsResultPanelVisible());
        _game.Driver.Server.IsCut = false;
        _game.Driver.Click(ModeGame.Covers.Prompts.networkReconnectRetryButton);
        _game.Driver.StepUntil(() => Whereabouts.IsHome, 40);
        _game.Driver.StepUntil(() => Save.Server.starGem == gems + 600, 10);
        // Level 1 is cleared and level 2 is next, no attempt is left pending, and the click on the
        // retry button has been used up.
        Assert.Equal(
            (1, 2, null, false),
            (
                Save.Server.highestClassicChallengeCleared,
                Save.Server.classicChallengeLevel,
                EventAttemptPendingStore.Current,
                notices.IsReconnectClicked
            )
        );
    }

    [Fact]
    public void Whoever_goes_down_with_the_last_boss_of_the_old_challenge_has_won_it()
    {
        Enter();
        // The room is cleared but the result isn't there yet; the fall comes in this gap. Confirm
        // then waits for the button of the victory, so a defeat would run into its time limit.
        _game.FellLastBoss();
        ModeGame.Run.ActivePlayer.ForceKill();
        _game.Confirm(isVictory: true);
        Assert.Equal(1, Save.Server.highestClassicChallengeCleared);
    }

    [Fact]
    public void Whoever_closes_the_game_then_has_won_too_though_he_cant_go_on_any_more()
    {
        Enter();
        // With the continues used up, the restarted game can't lead him back into the run. It has
        // to count the victory by itself.
        Save.ActiveRun.continueUsedCount = 3;
        _game.FellLastBoss();
        _game.Restart();
        _game.Driver.StepUntil(static () => Save.Server.highestClassicChallengeCleared == 1, 10);
    }

    [Fact]
    public void An_interrupted_challenge_goes_on_with_the_bosses_that_were_beaten()
    {
        Enter();
        string entry = Save.Progress.currentEventAttemptId;
        Save.Progress.classicRun.highestCheckpointFloorClearedThisRun = 10;
        Save.SaveRuntimeCheckpointAtGateway(immediate: true);
        // Restart drops what isn't on the disk, so the checkpoint must be written to the end
        // first.
        _game.Driver.FinishSaving();
        _game.Restart();
        Assert.Equal(entry, EventAttemptPendingStore.Current.attemptId);
        // Gives the camp a board of its own. The challenge brings another one, and the comparison
        // at the end shows that the camp's came back untouched.
        _game.LayBlessing();
        string before = ModeGame.Camp();
        int gems = Save.Server.starGem;
        Assert.True(ModeGame.Run.ContinueChallengeFromEventModePopup());
        _game.WaitForRun();
        // Going on keeps the old attempt; a new one would cut the run off from the boss it has
        // already beaten.
        Assert.Equal((entry, GameModeType.Classic), (Save.Progress.currentEventAttemptId, Save.CurrentGameMode));
        ModeGame.Run.ActivePlayer.ForceKill();
        Assert.Equal("x100", _game.Confirm(isVictory: false));
        _game.Driver.StepUntil(() => Save.Server.starGem == gems + 100, 10);
        Assert.Equal(before, ModeGame.Camp());
    }

    [Theory]
    [InlineData(true)]
    [InlineData(false)]
    public void An_interrupted_challenge_that_never_goes_on_pays_for_its_bosses(bool beginsAnother)
    {
        Enter();
        int gems = Save.Server.starGem;
        GoBehindFirstBoss();
        Save.SaveRuntimeCheckpointAtGateway(immediate: true);
        _game.Driver.FinishSaving();
        _game.Restart();
        // It could still go on, and be paid for more.
        Assert.True(ModeGame.Run.TryGetChallengeContinueInfo(out _));
        // The debt for the first boss has outlived the restart, but it is still held back, because
        // the run isn't given up yet.
        Assert.True(EventAttemptPendingStore.Current is { IsOwed: true });
        // Two ways to leave the old run for good: he gives it up for a new one, or the game is
        // closed a second time without going on. Either must release the 100 gems.
        if (beginsAnother)
        {
            ModeGame.Run.AbandonClassicContinueForNewEntry();
            Enter();
        }
        else
        {
            _game.Driver.FinishSaving();
            _game.Restart();
        }
        _game.Driver.StepUntil(() => Save.Server.starGem == gems + 100, 20);
    }

    /// <summary>Whoever begins a later chapter gives up the old run, too, and comes home from there.</summary>
    [Fact]
    public void A_challenge_that_was_given_up_pays_for_its_bosses_in_the_camp()
    {
        Enter();
        int gems = Save.Server.starGem;
        GoBehindFirstBoss();
        Save.SaveRuntimeCheckpointAtGateway(immediate: true);
        _game.Driver.FinishSaving();
        _game.Restart();
        // No new run follows here: the gems have to come while he stays in the camp.
        ModeGame.Run.AbandonClassicContinueForNewEntry();
        _game.Driver.StepUntil(() => Save.Server.starGem == gems + 100, 30);
    }

    /// <param name="closesGame">He may play on at another device, and never come back to this one.</param>
    [Theory]
    [InlineData(false)]
    [InlineData(true)]
    public void A_boss_that_was_beaten_without_a_line_is_paid_once_it_is_back(bool closesGame)
    {
        // Players come by it.
        Engine.Game.Own<ModeEntryFlow>();
        Enter();
        int gems = Save.Server.starGem;
        // Cut before the fall, so the first claim must fail. He still has to get home without a
        // line.
        _game.Driver.Server.IsCut = true;
        ModeGame.FallBehindBossOn(10);
        _game.Confirm(isVictory: false);
        _game.Driver.Server.IsCut = false;
        // When the game is closed, quitting itself has to deliver the claim, as no later start
        // will do it. Otherwise it must follow while he is in the camp.
        if (closesGame)
            _game.Driver.Ask(_ => _game.Driver.Game.Application.Quit());
        else
            _game.Driver.StepUntil(() => Save.Server.starGem == gems + 100, 60);
        // Asked of the server, since a closed game no longer brings its own balance up to date.
        // The exact sum also rules out a second payment.
        Assert.Equal(gems + 100, _game.Driver.Balance("StarGem"));
    }

    /// <summary>
    /// Each run gets its own 300 seconds, also the second one within a test, so that a hero may
    /// fall at once and still be paid.
    /// </summary>
    void Enter()
    {
        _game.Enter(GameModeType.Classic);
        _game.LetTimePass(300);
    }

    /// <summary>The hero comes into the second stage of the old challenge.</summary>
    void GoBehindFirstBoss()
    {
        // Floors count from 0 within a stage: 9 is the tenth, where the boss is, so clearing it
        // counts as floor 10 of the challenge.
        Save.Progress.currentFloorInStage = 9;
        ModeGame.Run.OnStageClear();
        // The end of the transition isn't enough: the new room must have entered a phase too,
        // because callers read the hero and his gold right after this.
        _game.Driver.StepUntil(
            () => !ModeGame.Run.onTransition && ModeGame.Run.CurrentRoomPhase != GameManager.RoomPhase.None,
            20
        );
    }
}
