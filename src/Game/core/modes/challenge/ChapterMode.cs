/*
 * Settles a run of a later chapter through one claim, which ClaimOf builds from the saved run
 * state. While the run goes on, a beaten boss or a victory only hands the present claim to
 * ChallengeChapterProgressService.Keep. At the end Co_Pay and Co_GiveBack both lead to Co_Settle,
 * which sends it and adds what was granted to the result. Without a run state nothing is kept or
 * claimed.
 */
using System.Collections;
using Engine;
using OutGame.Backend;

/// <summary>
/// A later chapter of the challenge. The whole run is settled with one claim. If the server doesn't answer, the claim
/// is sent again, at the next start at the latest.
/// </summary>
sealed class ChapterMode : ChallengeMode
{
    public override bool ClaimsByItself => true;
    public override bool IsPaidUnderResult => false;

    protected override ChallengeEntry? Chapter =>
        StageManager.Instance.challengeChapterDefinitions.Find(one =>
            one.chapterId == ChallengeChapterRuntime.GetEffectiveChapterId(State)
        )
            is { } chapter
            ? new LaterChallenge(chapter)
            : null;

    /// <summary>A chapter may have numbers of its own.</summary>
    public override EventModeLevelRow? OwnRow(int level)
    {
        string id = ChallengeChapterRuntime.GetEffectiveChapterId(State);
        // A known chapter without a level table also gives null, but only an unknown id is logged.
        if (StageManager.Instance.challengeChapterDefinitions.Find(one => one.chapterId == id) is { } chapter)
            return chapter.levelTable?.GetRow(level);
        Log.Error($"[ChallengeChapter] the chapter {id} is unknown");
        return null;
    }

    public override int LevelFrom(int chosen) => Math.Clamp(chosen, 1, ChallengeRules.Levels);

    /// <summary>Only the first chapter keeps the best floor of each level.</summary>
    public override void FloorReached() { }

    public override IEnumerator Co_Pay(ModeResult result) => Co_Settle(isWon: true, result);

    /// <summary>
    /// The inherited version would begin an event attempt if it found none. Claims here go by the
    /// run's rewardClaimId instead.
    /// </summary>
    public override EventAttemptPendingStore.PendingEventAttempt? FindEntry() => null;

    public override IEnumerator Co_GiveBack(ModeLoss loss, ModeResult result) => Co_Settle(isWon: false, result);

    /// <summary>
    /// The floor isn't needed: Note has already raised the run's noted checkpoint, and ClaimOf
    /// reads that through FloorToPay.
    /// </summary>
    protected override void Owe(int floor)
    {
        if (State is { } run)
            ChallengeChapterProgressService.Keep(ClaimOf(run, isWon: false));
    }

    protected override void OweVictory()
    {
        if (State is { } run)
            ChallengeChapterProgressService.Keep(ClaimOf(run, isWon: true));
    }

    static IEnumerator Co_Settle(bool isWon, ModeResult result)
    {
        if (!Play.Counts || State is not { } run)
            yield break;
        ChallengeChapterClaimRequest reached = ClaimOf(run, isWon);
        Task<ChallengeChapterClaimResponse?> claim = ChallengeChapterProgressService.ClaimAsync(reached);
        yield return Wait.Ended(claim, ModeResult.LongestWaitSeconds);
        // A claim still under way when the wait ends counts as unsettled, so its rewards don't
        // appear in this result.
        if (claim is { IsCompletedSuccessfully: true, Result: { ok: true } answer })
            result.Rewards.AddRange(GrantedThings.Of(RewardSettlement.From(answer.grantedRewards)));
        else
            Log.Warning(
                "[ChallengeChapter] the run isn't settled yet, and is claimed again later. "
                    + $"chapter={run.chapterId} claim={run.rewardClaimId} checkpoint={reached.clearedCheckpointFloor}"
            );
    }

    /// <summary>All that the run has reached by now.</summary>
    static ChallengeChapterClaimRequest ClaimOf(ClassicRunState run, bool isWon)
    {
        // The id is made once and saved before any claim carries it, so a repeat, even after a
        // restart, names the same claim.
        if (string.IsNullOrWhiteSpace(run.rewardClaimId))
        {
            run.rewardClaimId = $"challenge:{Guid.NewGuid():N}";
            Save.SaveGame();
        }
        // The total must be at least 1, or Math.Clamp throws. With a total of 40, a checkpoint of
        // 10 and a floor index of 12, a lost run reports floor 13 and checkpoint 10; a won one
        // reports 40 for both.
        int total = ChallengeChapterRuntime.GetTotalFloors(run);
        int checkpoint = isWon ? total : Math.Min(FloorToPay(), total);
        return new()
        {
            claimId = run.rewardClaimId,
            chapterId = ChallengeChapterRuntime.GetEffectiveChapterId(run),
            challengeLevel = Math.Max(1, Save.Progress.selectedEventModeLevel),
            reachedFloor1Based = isWon
                ? total
                : Math.Max(checkpoint, Math.Clamp(run.currentGlobalFloorIndex + 1, 1, total)),
            clearedCheckpointFloor = checkpoint,
            markCleared = isWon,
        };
    }
}
