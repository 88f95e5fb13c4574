/*
 * Plays runs of one challenge chapter against a server whose line can be cut, slowed or given a
 * fixed answer, and checks that checkpoint gems arrive exactly once. Begin starts a run, BeatBoss
 * or a forced death moves it on, and Save with a restart shows what outlives the process. The
 * tests write the floor and the continues straight into the save instead of playing up to them.
 * Payment may come some time after the call that earned it, so the balance is awaited by stepping
 * the driver.
 */
using OutGame.Auth;
using Xunit;
using Progress = ChallengeChapterProgressService;

public sealed class ChallengeChapterProgressServiceTests : IDisposable
{
    const string Border = "classic_002";

    readonly ModeGame _game = new();

    /// <summary>
    /// xUnit makes a new instance for each case, so each has a game of its own, which Dispose ends.
    /// </summary>
    public ChallengeChapterProgressServiceTests() => _game.BeDeveloper();

    public void Dispose() => _game.Dispose();

    [Theory]
    [InlineData(LineState.Cut)]
    [InlineData(LineState.Unheard)]
    public void Gems_that_the_server_did_not_hear_of_are_paid_later_also_when_another_run_came_between(LineState line)
    {
        int gems = ModeGame.Save.Server.starGem;
        _game.Driver.Server.Behave(line, lost: 50);
        // The second run gets further than the first, so two claims wait at once, and the later
        // one must not swallow the hundred gems of the earlier.
        foreach (int floor in (ReadOnlySpan<int>)[10, 20])
        {
            Begin();
            ModeGame.Save.Progress.classicRun.highestCheckpointFloorClearedThisRun = floor;
            ModeGame.Run.ActivePlayer?.ForceKill();
            Assert.Equal("", _game.Confirm(isVictory: false, ModeGame.SoonSeconds));
        }
        _game.Driver.Server.Behave(LineState.Calm);
        // The restart comes after the line is calm again, so the claims have to come from what was
        // stored, not from memory.
        _game.Restart();
        // A hundred for each of the two checkpoints.
        _game.Driver.StepUntil(() => ModeGame.Save.Server.starGem == gems + 2 * 100, 10);
        Assert.Equal(20, Progress.GetClaimedThrough(Border, 1, 40));
        Assert.Equal(20, Progress.GetBestFloor(Border, 1, 40));
        Assert.Equal(1, Progress.GetSelectedLevel(Border, 1));
        // Null shows that nothing was left to send.
        Assert.Null(_game.Driver.Ask(_ => Progress.RetryPendingClaimAsync(Border)));
    }

    [Fact]
    public void Its_last_boss_opens_the_next_level_and_another_account_knows_nothing_of_it()
    {
        Begin();
        // Segment 3 and floor 9 stand for the last boss, so the OnStageClear that follows ends the
        // chapter.
        ModeGame.Save.Progress.classicRun.currentSegmentIndex = 3;
        ModeGame.Save.Progress.currentFloorInStage = 9;
        ModeGame.Run.OnStageClear();
        // Three checkpoints with a hundred gems, and the last one with three hundred.
        Assert.Equal($"x{3 * 100 + 300}", _game.Confirm(isVictory: true));
        Assert.Equal((1, 2), (Progress.GetHighestClearedLevel(Border, 1), Progress.GetSelectedLevel(Border, 1)));
        // The session is kept to return to this account below. ClearAll comes before each change
        // of account, so that neither reads what the other left in memory.
        AuthResult? own = AuthRuntimeContext.Instance.CurrentAuth;
        AccountScopedCacheCoordinator.ClearAll();
        _game.Driver.SignIn("somebody else");
        Assert.Equal((0, 1), (Progress.GetHighestClearedLevel(Border, 15), Progress.GetSelectedLevel(Border, 15)));
        AccountScopedCacheCoordinator.ClearAll();
        AuthRuntimeContext.Instance.SetSession(own);
        // Without a line the progress that was last told counts.
        _game.Driver.Server.IsCut = true;
        Assert.Equal(
            1,
            _game.Driver.Ask(_ => Progress.EnsureLoadedAsync(Border, 15, 40, force: true)).highestClearedLevel
        );
        // The legacy chapter is refused with an exception, not answered with a default level.
        Assert.Throws<ArgumentException>(() => Progress.GetSelectedLevel(ChallengeChapterRuntime.LegacyChapterId, 1));
    }

    /// <param name="closesGame">He may play on at another device, and never come back to this one.</param>
    [Theory]
    [InlineData(false)]
    [InlineData(true)]
    public void Gems_that_were_won_without_a_line_come_once_the_line_is_back(bool closesGame)
    {
        // Players come by it.
        Engine.Game.Own<ModeEntryFlow>();
        Begin();
        // The driver's balance is read at both ends, because the closing case never waits for the
        // game's own copy to change.
        int gems = _game.Driver.Balance("StarGem");
        ModeGame.Save.Progress.classicRun.currentSegmentIndex = 3;
        ModeGame.Save.Progress.currentFloorInStage = 9;
        _game.Driver.Server.IsCut = true;
        ModeGame.Run.OnStageClear();
        _game.Confirm(isVictory: true);
        _game.Driver.Server.IsCut = false;
        // The line is back in both cases. One has only the moment of quitting to send the claim,
        // the other up to sixty seconds of play.
        if (closesGame)
            _game.Driver.Ask(_ => _game.Driver.Game.Application.Quit());
        else
            _game.Driver.StepUntil(() => ModeGame.Save.Server.starGem > gems, maxSeconds: 60);
        Assert.Equal(gems + 3 * 100 + 300, _game.Driver.Balance("StarGem"));
    }

    [Fact]
    public void Whoever_closes_the_game_as_soon_as_its_last_boss_has_fallen_has_won_though_he_cant_go_on()
    {
        Begin();
        // Three used continues leave none, as the test with the last continue shows: it starts
        // from 2, goes on once and has 0 left.
        ModeGame.Save.ActiveRun.continueUsedCount = 3;
        _game.FellLastBoss();
        _game.Restart();
        _game.Driver.StepUntil(static () => Progress.GetHighestClearedLevel(Border, 1) == 1, 10);
    }

    [Theory]
    [InlineData(false)]
    [InlineData(true)]
    public void An_interrupted_run_is_paid_for_its_bosses_once_it_cant_go_on(bool restarts)
    {
        int gems = ModeGame.Save.Server.starGem;
        Begin();
        BeatBoss();
        Save();
        _game.Restart();
        // As long as the run can go on, its claim is held back and the retry sends nothing. Only
        // giving the run up releases the hundred gems.
        Assert.True(ModeGame.Run.TryGetChallengeContinueInfo(out _));
        Assert.Null(_game.Driver.Ask(_ => Progress.RetryPendingClaimAsync(Border)));
        ModeGame.Run.AbandonClassicContinueForNewEntry();
        if (restarts)
            _game.Restart();
        _game.Driver.StepUntil(() => ModeGame.Save.Server.starGem == gems + 100, 20);
    }

    /// <summary>Claims of an earlier start may be sent only now, when the line was slow.</summary>
    [Fact]
    public void A_run_on_its_last_continue_is_paid_for_the_bosses_that_follow()
    {
        int gems = ModeGame.Save.Server.starGem;
        Begin();
        BeatBoss();
        // Going on below uses the third continue, so the run comes back with none left.
        ModeGame.Save.ActiveRun.continueUsedCount = 2;
        Save();
        _game.Restart();
        Assert.True(ModeGame.Run.ContinueChallengeFromEventModePopup());
        _game.WaitForRun();
        Assert.Equal(0, Continues.Left(ModeGame.Save.ActiveRun));
        Assert.Null(_game.Driver.Ask(_ => Progress.RetryPendingClaimAsync(Border)));
        BeatBoss();
        ModeGame.Run.ActivePlayer?.ForceKill();
        // The boss before the restart and the one after it are paid together, 100 each.
        Assert.Equal("x200", _game.Confirm(isVictory: false));
        _game.Driver.StepUntil(() => ModeGame.Save.Server.starGem == gems + 2 * 100, 10);
    }

    [Fact]
    public void A_reward_that_was_paid_isnt_offered_again_by_an_older_answer()
    {
        // The first question takes a second to be answered. After half of it the delay is lifted,
        // so the claim sent later is answered earlier.
        _game.Driver.Server.DelaySeconds = 1;
        Task<ChallengeChapterProgressDto> asked = Progress.EnsureLoadedAsync(Border, 15, 40, force: true);
        _game.Driver.Run(0.5f);
        _game.Driver.Server.DelaySeconds = 0;
        _game.Driver.Server.Instead = new Dictionary<string, string>
        {
            ["gameChallengeClaimChapterReward"] =
                """{"ok":true,"data":{"ok":true,"progress":{"chapterId":"classic_002","checkpointClaims":"""
                + """[{"challengeLevel":1,"claimedThroughFloor":10}]}}}""",
        };
        int told = 0;
        Progress.Changed += () => told++;
        _game.Driver.Ask(_ => Progress.ClaimAsync(new() { chapterId = Border, claimId = "first" }));
        Assert.NotEqual(0, told);
        // The older question must still be open here, or the test would prove nothing about a late
        // answer.
        Assert.Equal((false, 10), (asked.IsCompleted, Progress.GetClaimedThrough(Border, 1, 40)));
        _game.Driver.StepUntil(() => asked.IsCompleted, 3);
        // The late answer knows nothing of the claim, and must not set the 10 back.
        Assert.Equal(10, Progress.GetClaimedThrough(Border, 1, 40));
    }

    /// <summary>Begins a run beyond the border, which the server believes to have lasted ten minutes.</summary>
    void Begin()
    {
        StageManager stages = StageManager.Instance;
        stages.SetSelectedGameMode(GameModeType.Classic, saveImmediately: false);
        // The chapter has to be prepared before the run starts, and forceReset drops what an
        // earlier run in the same test left of it.
        Assert.True(
            stages.Segments.Prepare(
                stages.challengeChapterDefinitions.Find(chapter => chapter.chapterId == Border),
                forceReset: true
            )
        );
        Assert.True(ModeGame.Run.TryStartSpecialModeFromLobby(GameModeType.Classic, 1, 1, "", 0));
        _game.WaitForRun();
        _game.LetTimePass(600);
    }

    /// <summary>The hero comes into the next stage.</summary>
    void BeatBoss()
    {
        ModeGame.Save.Progress.currentFloorInStage = 9;
        ModeGame.Run.OnStageClear();
        // The next call needs a room to act in, so this waits until the transition is over and a
        // phase has begun.
        _game.Driver.StepUntil(
            () => !ModeGame.Run.onTransition && ModeGame.Run.CurrentRoomPhase != GameManager.RoomPhase.None,
            20
        );
    }

    void Save()
    {
        // FinishSaving waits for the write, so that a restart right after it finds this
        // checkpoint.
        ModeGame.Save.SaveRuntimeCheckpointAtGateway(immediate: true);
        _game.Driver.FinishSaving();
    }
}
