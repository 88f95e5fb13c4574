namespace Server;

/// <summary>
/// Ends runs and gives their rewards. A save can be continued on two machines, so the same run may end twice. Then both
/// ends together are worth as much as the better one, and a victory counts even if the hero fell on the other machine.
/// </summary>
static class RunEnds
{
    const string IsLost = "ERR_RUN_ALREADY_DEFEATED";

    /// <summary>
    /// Records that a run has cleared its stage, which counts once. Null if that isn't possible; then <paramref
    /// name="refusal"/> tells why.
    /// </summary>
    public static StageClear? Clear(Account account, Run run, CampaignStageClearMetrics? metrics, out string refusal)
    {
        refusal = "";
        if (run.clear is { } known)
            return known;
        Journey journey = Journey.Of(account);
        if (!run.IsOpen)
            refusal = run.state == RunState.Lost ? IsLost : Runs.HasEnded;
        else if (!TryWalk(account, run, run.floors))
            refusal = Runs.NotYet;
        if (refusal.Length > 0)
            return null;
        journey.End(account, run, RunState.Cleared, run.floors);
        return Count(account, run, metrics);
    }

    public static RunRecordDeathV3Response Lose(Account account, Run? run, int clearedFloors, bool claimsReward)
    {
        bool wasLost = run?.state == RunState.Lost;
        // Both numbers are -1 as long as no reward was paid.
        int paidBefore = run?.paidStarSeeds ?? -1;
        string refusal = End(account, run, clearedFloors, claimsReward);
        int paid = run?.paidStarSeeds ?? -1;
        bool isPaid = paid >= 0 && refusal.Length == 0,
            wasPaid = paidBefore >= 0 && paid == paidBefore;
        // A repeated request is told the whole reward again, and a better end only what it has added.
        int granted = wasPaid ? paid : paid - Math.Max(0, paidBefore);
        Journey journey = Journey.Of(account);
        return new()
        {
            ok = refusal.Length == 0,
            error = refusal,
            deathCount = journey.deathCount,
            etag = journey.Tag,
            idempotent = wasLost,
            rewardClaimed = isPaid,
            rewardIdempotent = wasPaid,
            grantedStarSeed = isPaid ? granted : 0,
            starSeedBalanceAfter = Purse.Of(account)[Purse.StarSeed],
        };
    }

    /// <summary>
    /// The run for which this request claims the reward, recognised by the request's key. Devices give themselves the
    /// reward when they are offline, and report it later; null for any other request.
    /// </summary>
    public static Run? RewardedNow(Account account) =>
        account.Wish.Split(':') is ["runReward", var id, ..] ? Journey.Of(account).Find(account, id) : null;

    /// <summary>
    /// Accepts a reward that a device has given itself. If the run has ended on another machine too, only the
    /// difference to the reward paid there is added.
    /// </summary>
    public static bool TryReward(Account account, Run run, WalletMutateCurrencyRequest asked)
    {
        int missing = asked.delta - Math.Max(0, run.paidStarSeeds);
        if (missing > 0 && !Purse.TryChange(account, asked.currency, missing, asked.reason))
            return false;
        run.paidStarSeeds = Math.Max(run.paidStarSeeds, asked.delta);
        return true;
    }

    [Function("gameRunConfirmClear")]
    static RunConfirmClearResponse ConfirmClear(Account account, RunConfirmClearRequest asked)
    {
        Journey journey = Journey.Of(account);
        if (journey.Find(account, asked.runId) is not { } run)
            return Refuse(Runs.NotYet);
        if (!Campaign.IsFirstChapter(run.route) || run.route.stageIndex != asked.clearedStageIndex)
            return Refuse(Runs.OtherStage);
        bool isKnown = run.clear is not null,
            isPaid = run.paidStarSeeds >= 0;
        if (Clear(account, run, null, out string refusal) is not { } clear)
            return Refuse(refusal);
        if (asked.claimReward && !isPaid)
            Pay(account, run, run.floors);
        return new()
        {
            ok = true,
            serverRunId = run.id,
            clearedStageIndex = asked.clearedStageIndex,
            highestNormalStageCleared = Campaign.HighestNormal(account),
            campaignProgress = Campaign.Of(account),
            etag = journey.Tag,
            idempotent = isKnown,
            rewardClaimed = run.paidStarSeeds >= 0,
            grantedStarSeed = Math.Max(0, run.paidStarSeeds),
            starSeedBalanceAfter = Purse.Of(account)[Purse.StarSeed],
            rewardIdempotent = isPaid,
            firstClearRewardEligible = clear.isFirst,
            firstClearRewardStageIndex = clear.isFirst ? asked.clearedStageIndex : -1,
            grantedClearRewards = clear.isFirst ? [.. FirstClearRewards(account, run).Select(Tell)] : [],
        };

        RunConfirmClearResponse Refuse(string error) =>
            new() { error = error, highestNormalStageCleared = Campaign.HighestNormal(account) };

        static RunClearRewardEntryDto Tell(StageReward reward) =>
            new() { itemType = $"{reward.itemType}", amount = reward.amount };
    }

    /// <summary>The same for games that use this older name.</summary>
    [Function("gameRunConfirmBasicClear")]
    static RunConfirmClearResponse ConfirmBasicClear(Account account, RunConfirmClearRequest asked) =>
        ConfirmClear(account, asked);

    /// <summary>
    /// Ends a run whose hero has fallen. The same end reported again changes nothing. Another number of floors means
    /// that the run was continued on another machine.
    /// </summary>
    [Function("gameRunRecordDeath", "idempotencyKey", "clearedFloors")]
    static RunRecordDeathV3Response RecordDeath(Account account, RunRecordDeathV3Request asked) =>
        Lose(account, Journey.Of(account).Find(account, asked.runId), asked.clearedFloors, asked.claimReward);

    /// <summary>Clears are counted when they are confirmed, so this only tells their number.</summary>
    [Function("gameRunRecordClear")]
    static RunRecordClearResponse RecordClear(Account account, RunRecordClearRequest asked)
    {
        Journey journey = Journey.Of(account);
        return new()
        {
            ok = journey.Find(account, asked.runId) is { IsOpen: true } or { clear: not null },
            clearCount = journey.clearCount,
            etag = journey.Tag,
        };
    }

    /// <inheritdoc cref="RecordClear"/>
    [Function("progressRecordChapterClear")]
    static ProgressRecordChapterClearResponse RecordChapterClear(
        Account account,
        ProgressRecordChapterClearRequest asked
    )
    {
        Journey journey = Journey.Of(account);
        return new()
        {
            ok =
                journey.Find(account, asked.runId) is { } run
                && (run.IsOpen || run.clear is not null)
                && Chapters.BlockEndedBy(account, run.route) == asked.chapterIndex,
            chapterClearCount = journey.chapterClearCount,
            highestChapterCleared = journey.highestChapterCleared,
            etag = journey.Tag,
        };
    }

    /// <summary>
    /// Records the victory of a run that is already known as lost, because its hero has fallen on another machine or a
    /// sweep has ended it. The player keeps the victory and the stages that it has unlocked.
    /// </summary>
    [Function("gameRunKeepClear")]
    static RunKeepClearResponse KeepClear(Account account, RunKeepClearRequest asked)
    {
        Journey journey = Journey.Of(account);
        if (journey.Find(account, asked.runId) is not { } run)
            return new() { error = Runs.NotYet };
        if (run.clear is not null)
            return new() { ok = true };
        if (run.state != RunState.Lost)
            return new() { error = Runs.HasEnded };
        if (!TryWalk(account, run, run.floors))
            return new() { error = Runs.NotYet };
        journey.Count(account, run, run.floors);
        Pay(account, run, run.floors);
        Count(account, run, asked.metrics);
        return new() { ok = true };
    }

    static StageClear Count(Account account, Run run, CampaignStageClearMetrics? metrics)
    {
        Journey journey = Journey.Of(account);
        journey.clearCount++;
        if (Campaign.IsFirstChapter(run.route) && Chapters.BlockEndedBy(account, run.route) is { } block)
        {
            journey.chapterClearCount++;
            journey.highestChapterCleared = Math.Max(journey.highestChapterCleared, block);
        }
        run.clear = Campaign.Clear(account, run.route, metrics);
        // Later chapters can only be played once the first one is completed.
        Memberships.ClearStage(account, Campaign.IsFirstChapter(run.route) ? run.route.stageIndex + 1 : int.MaxValue);
        if (run.clear.isFirst)
            foreach (StageReward reward in FirstClearRewards(account, run))
                Purse.Of(account).Add($"{reward.itemType}", reward.amount);
        return run.clear;
    }

    /// <summary>
    /// Records how far the hero came. Returns the reason if that isn't possible, or else an empty text.
    /// </summary>
    static string End(Account account, Run? run, int clearedFloors, bool claimsReward)
    {
        if (run is null)
            return Runs.NotYet;
        if (run.state is not (RunState.Open or RunState.Lost))
            return Runs.HasEnded;
        int floors = Math.Clamp(clearedFloors, 0, run.floors);
        bool hadEnded = !run.IsOpen,
            isBetter = run.cleared >= 0 && floors > run.cleared;
        if (hadEnded && !isBetter)
            return "";
        Journey journey = Journey.Of(account);
        if (!TryWalk(account, run, floors))
            return Runs.NotYet;
        if (hadEnded)
            journey.Count(account, run, floors);
        else
        {
            journey.End(account, run, RunState.Lost, floors);
            journey.deathCount++;
        }
        // A device that is offline gives itself the reward, and reports it under a key that is the same on every
        // machine. So the second machine's report would be ignored, and its reward is paid here.
        if (claimsReward || hadEnded)
            Pay(account, run, floors);
        return "";
    }

    /// <summary>
    /// Uses up the time for the floors of an ended run. Two machines may have played at the same time, so floors that
    /// another end of the run has already reported take no time.
    /// </summary>
    static bool TryWalk(Account account, Run run, int floors) =>
        Journey.Of(account).TryWalk(account, floors - Math.Max(0, run.cleared));

    /// <summary>None if the content has lost the stage since the run began.</summary>
    static List<StageReward> FirstClearRewards(Account account, Run run) =>
        Chapters.FindStage(account, run.route)?.firstClearRewards ?? [];

    static void Pay(Account account, Run run, int floors)
    {
        Journey journey = Journey.Of(account);
        int paid = Math.Max(0, run.paidStarSeeds);
        // If the device has already claimed a part of the reward, only the rest is paid.
        int seeds = (int)
            Math.Clamp(journey.rewardLeft, 0, Math.Max(0, Campaign.StarSeeds(account, run, floors) - paid));
        journey.rewardLeft -= seeds;
        Purse.Of(account).Add(Purse.StarSeed, seeds);
        run.paidStarSeeds = paid + seeds;
    }
}
