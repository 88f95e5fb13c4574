using System.Security.Cryptography;

namespace Server;

/// <summary>What happens to a run between its stamina and its reward.</summary>
static class Runs
{
    public const string NotEnoughStamina = "ERR_NOT_ENOUGH_SATIETY",
        OtherStage = "ERR_RUN_STAGE_MISMATCH";

    /// <summary>Nobody goes on with it.</summary>
    const string Over = "ERR_RUN_ID_MISMATCH";
    const string Locked = "ERR_NORMAL_STAGE_LOCKED",
        WrongPrice = "ERR_INVALID_AMOUNT",
        IsLost = "ERR_RUN_ALREADY_DEFEATED",
        HasEnded = "ERR_RUN_ALREADY_ENDED";

    /// <summary>
    /// The game asks again: its stamina may still be on the way, or its floors can't have been walked yet.
    /// </summary>
    const string NotYet = "ERR_RUN_SESSION_PENDING";
    public const int LongestId = 100;

    /// <summary>The run, or why it isn't granted.</summary>
    public static (Run? Run, string Refusal, bool IsKnown) Open(Account account, RunWish wish)
    {
        Journey journey = Journey.Of(account);
        StaminaRules rules = account.Economy.stamina;
        int multiplier = Math.Clamp(wish.Multiplier, 1, rules.highestMultiplier);
        if (wish.Id.Length > LongestId)
            throw new RefusedException("INVALID_ARGUMENT", "The name of the run is too long.");
        if (journey.Find(account, wish.Id) is { } known)
            return OpenAgain(account, known, wish, multiplier);
        if (Campaign.Find(account, wish.Route) is not { } stage || !Campaign.IsUnlocked(account, wish.Route))
            return (null, Locked, false);
        if (wish.Amount != rules.runCost * multiplier)
            return (null, WrongPrice, false);
        if (!Stamina.Of(account).TrySpend(wish.Amount))
            return (null, NotEnoughStamina, false);
        var run = new Run
        {
            id = wish.Id.Length > 0 ? wish.Id : Guid.NewGuid().ToString("N"),
            route = wish.Route,
            seed = Seed(wish.Seed),
            karmaSeed = Seed(wish.KarmaSeed),
            startedAtTicks = account.Now.UtcTicks,
            playerType = wish.PlayerType,
            paid = wish.Amount,
            multiplier = multiplier,
            floors = stage.totalFloors,
            scale = Math.Min(
                Math.Clamp(wish.Scale, 0.01f, 1),
                wish.IsListed ? Campaign.ListedScale(account, wish.Route) : Campaign.Scale(account, wish.Route)
            ),
        };
        journey.Open(run);
        return (run, "", false);

        static long Seed(long asked) => asked > 0 ? asked : RandomNumberGenerator.GetInt32(1, int.MaxValue);
    }

    /// <summary>
    /// Whoever missed the answer asks again, and may want another multiplier by then. Until a floor was walked he gets
    /// it for the difference.
    /// </summary>
    static (Run? Run, string Refusal, bool IsKnown) OpenAgain(Account account, Run run, RunWish wish, int multiplier)
    {
        if (run.state == RunState.GivenUp)
            return (null, HasEnded, true);
        if (!IsSame(run.route, wish.Route))
            return (null, OtherStage, true);
        if (!run.IsOpen || multiplier == run.multiplier)
            return (run, "", true);
        if (run.checkpoint > 0 || run.isBossDefeated || wish.Amount != account.Economy.stamina.runCost * multiplier)
            return (null, WrongPrice, true);
        Stamina stamina = Stamina.Of(account);
        if (wish.Amount < run.paid)
            stamina.GiveBack(run.paid - wish.Amount);
        else if (!stamina.TrySpend(wish.Amount - run.paid))
            return (null, NotEnoughStamina, true);
        (run.paid, run.multiplier) = (wish.Amount, multiplier);
        return (run, "", true);
    }

    public static bool IsSame(CampaignStageRoute one, CampaignStageRoute? other) =>
        other is not null
        && one.chapterId == other.chapterId
        && one.difficulty == other.difficulty
        && one.stageIndex == other.stageIndex;

    [Function("gameRunConfirmClear")]
    static RunConfirmClearResponse ConfirmClear(Account account, RunConfirmClearRequest asked)
    {
        Journey journey = Journey.Of(account);
        Run? run = journey.Find(account, asked.runId);
        if (run is not null && (!Campaign.IsFirstChapter(run.route) || run.route.stageIndex != asked.clearedStageIndex))
            return new() { error = OtherStage };
        bool isKnown = run?.clear is not null,
            isPaid = run?.paidStarSeeds >= 0;
        if (Clear(account, run, null, out StageClear? clear) is { Length: > 0 } refusal)
            return new() { error = refusal, highestNormalStageCleared = Campaign.HighestNormal(account) };
        if (asked.claimReward && !isPaid)
            Pay(account, run!, run!.floors); // Or it could not be cleared.
        return new()
        {
            ok = true,
            serverRunId = run!.id,
            clearedStageIndex = asked.clearedStageIndex,
            highestNormalStageCleared = Campaign.HighestNormal(account),
            campaignProgress = Campaign.Of(account),
            etag = journey.Tag,
            idempotent = isKnown,
            rewardClaimed = run.paidStarSeeds >= 0,
            grantedStarSeed = Math.Max(0, run.paidStarSeeds),
            starSeedBalanceAfter = Purse.Of(account)[Purse.StarSeed],
            rewardIdempotent = isPaid,
            firstClearRewardEligible = clear!.isFirst,
            firstClearRewardStageIndex = clear.isFirst ? asked.clearedStageIndex : -1, // A run that is cleared has it.
            grantedClearRewards = clear.isFirst
                ?
                [
                    .. FirstClearRewards(account, run)
                        .Select(reward => new RunClearRewardEntryDto
                        {
                            itemType = $"{reward.itemType}",
                            amount = reward.amount,
                        }),
                ]
                : [],
        };
    }

    /// <summary>For games that know no other way. It counts the same.</summary>
    [Function("gameRunConfirmBasicClear")]
    static RunConfirmClearResponse ConfirmBasicClear(Account account, RunConfirmClearRequest asked) =>
        ConfirmClear(account, asked);

    /// <summary>
    /// Told again, it is known. With other floors it comes from another machine, where the same run was played too.
    /// </summary>
    [Function("gameRunRecordDeath", "idempotencyKey", "clearedFloors")]
    static RunRecordDeathV3Response RecordDeath(Account account, RunRecordDeathV3Request asked) =>
        Lose(account, Journey.Of(account).Find(account, asked.runId), asked.clearedFloors, asked.claimReward);

    /// <summary>Clears are counted when they are confirmed; this only tells how many there are.</summary>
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
                && Campaign.BlockEndedBy(account, run.route) == asked.chapterIndex,
            chapterClearCount = journey.chapterClearCount,
            highestChapterCleared = journey.highestChapterCleared,
            etag = journey.Tag,
        };
    }

    [Function("saveCheckpoint")]
    static SaveCheckpointResponse Checkpoint(Account account, SaveCheckpointRequest asked)
    {
        Journey journey = Journey.Of(account);
        if (journey.Find(account, asked.runId) is not { } run)
            return new() { error = NotYet };
        if (!run.IsOpen)
            return new() { error = Over, serverRunId = run.id };
        run.checkpoint = Math.Clamp(asked.nextFloor, run.checkpoint, run.floors);
        if (Enum.IsDefined((StageType)asked.stageType) && asked.survivedFloor1Based > 0)
            journey.Survived(asked.stageType, Math.Min(asked.survivedFloor1Based, run.floors));
        return new()
        {
            ok = true,
            checkpointFloor = run.checkpoint,
            serverRunId = run.id,
            etag = journey.Tag,
        };
    }

    [Function("runValidateContinue")]
    static RunValidateContinueResponse ValidateContinue(Account account, RunValidateContinueRequest asked)
    {
        Journey journey = Journey.Of(account);
        if (journey.Find(account, asked.runId) is not { } run)
            return new() { error = NotYet, etag = journey.Tag };
        return new()
        {
            ok = true,
            serverRunId = run.id,
            runInProgress = run.IsOpen,
            checkpointFloor = run.checkpoint,
            etag = journey.Tag,
        };
    }

    /// <summary>
    /// The stamina comes back at once. What was found so far stays, and counts for the next run. Behind the boss there
    /// is no room that could fail, and its defeat would be free.
    /// </summary>
    [Function("runAbortRoomInstantiateFailure")]
    static RunAbortRoomInstantiateFailureResponse Abort(Account account, RunAbortRoomInstantiateFailureRequest asked)
    {
        Journey journey = Journey.Of(account);
        Stamina stamina = Stamina.Of(account);
        var answer = new RunAbortRoomInstantiateFailureResponse
        {
            serverRunId = asked.runId,
            maxSatiety = Stamina.MostOf(account),
        };
        if (journey.Find(account, asked.runId) is { IsOpen: true, isBossDefeated: false } run)
        {
            journey.End(account, run, RunState.GivenUp, 0);
            stamina.GiveBack(run.paid);
            (answer.ok, answer.runAborted, answer.refundedSatiety) = (true, true, run.paid);
        }
        else if (asked.runId.Length is > 0 and <= LongestId && journey.Find(account, asked.runId) is null)
        {
            // Its payment may still be on the way, and must find that nobody plays it any more.
            Journey.Refuse(account, asked.runId);
            answer.ok = answer.runAborted = true;
        }
        else
            answer.error = HasEnded;
        (answer.satiety, answer.etag) = (stamina.points, journey.Tag);
        return answer;
    }

    /// <summary>Empty when the run is cleared. It counts for its own stage, once.</summary>
    public static string Clear(Account account, Run? run, CampaignStageClearMetrics? metrics, out StageClear? clear)
    {
        clear = run?.clear;
        Journey journey = Journey.Of(account);
        if (run is null)
            return NotYet;
        if (clear is not null)
            return "";
        if (!run.IsOpen)
            return run.state == RunState.Lost ? IsLost : HasEnded;
        if (!journey.TryWalk(account, run.floors))
            return NotYet;
        journey.End(account, run, RunState.Cleared, run.floors);
        clear = Count(account, run, metrics);
        return "";
    }

    /// <summary>
    /// One run may end on two machines. Nobody who has fallen on the other one loses what he has won, and no stage
    /// closes again.
    /// </summary>
    [Function("gameRunKeepClear")]
    static RunKeepClearResponse KeepClear(Account account, RunKeepClearRequest asked)
    {
        Journey journey = Journey.Of(account);
        if (journey.Find(account, asked.runId) is not { } run)
            return new() { error = NotYet };
        if (run.clear is not null)
            return new() { ok = true };
        if (run.state != RunState.Lost)
            return new() { error = HasEnded };
        if (!journey.TryWalk(account, run.floors))
            return new() { error = NotYet };
        journey.Count(account, run, run.floors);
        Pay(account, run, run.floors);
        Count(account, run, asked.metrics);
        return new() { ok = true };
    }

    static StageClear Count(Account account, Run run, CampaignStageClearMetrics? metrics)
    {
        Journey journey = Journey.Of(account);
        journey.clearCount++;
        if (Campaign.IsFirstChapter(run.route) && Campaign.BlockEndedBy(account, run.route) is >= 0 and var block)
        {
            journey.chapterClearCount++;
            journey.highestChapterCleared = Math.Max(journey.highestChapterCleared, block);
        }
        run.clear = Campaign.Clear(account, run.route, metrics);
        // Who plays elsewhere has all of the first chapter behind him.
        Memberships.ClearStage(account, Campaign.IsFirstChapter(run.route) ? run.route.stageIndex + 1 : int.MaxValue);
        if (run.clear.isFirst)
            foreach (StageReward reward in FirstClearRewards(account, run))
                Purse.Of(account).Add($"{reward.itemType}", reward.amount);
        return run.clear;
    }

    public static RunRecordDeathV3Response Lose(Account account, Run? run, int clearedFloors, bool claimsReward)
    {
        Journey journey = Journey.Of(account);
        int before = run?.paidStarSeeds ?? -1;
        var answer = new RunRecordDeathV3Response
        {
            idempotent = run?.state == RunState.Lost,
            rewardIdempotent = before >= 0,
        };
        if (run is null)
            answer.error = NotYet;
        else if (run.state is not (RunState.Open or RunState.Lost))
            answer.error = HasEnded;
        else if (
            Math.Clamp(clearedFloors, 0, run.floors) is var floors
            && (run.IsOpen || run.cleared >= 0 && floors > run.cleared)
        )
        {
            // Without a line each device gives its reward itself. Both do so under one key, and the second one would
            // bring nothing.
            claimsReward |= !run.IsOpen;
            if (!journey.TryWalk(account, floors - Math.Max(0, run.cleared)))
                answer.error = NotYet;
            else
            {
                if (!run.IsOpen)
                    journey.Count(account, run, floors);
                else
                {
                    journey.End(account, run, RunState.Lost, floors);
                    journey.deathCount++;
                }
                if (claimsReward)
                    Pay(account, run, floors);
            }
        }
        if (answer.error.Length == 0 && run?.paidStarSeeds is >= 0 and var seeds)
            (answer.rewardClaimed, answer.rewardIdempotent, answer.grantedStarSeed) = (
                true,
                seeds == before,
                seeds == before ? seeds : seeds - Math.Max(0, before)
            );
        (answer.ok, answer.deathCount, answer.etag, answer.starSeedBalanceAfter) = (
            answer.error.Length == 0,
            journey.deathCount,
            journey.Tag,
            Purse.Of(account)[Purse.StarSeed]
        );
        return answer;
    }

    /// <summary>The run whose reward a device has given itself, as it does without a line. Its key says so.</summary>
    public static Run? RewardedNow(Account account) =>
        account.Wish.Split(':') is ["runReward", var id, ..] ? Journey.Of(account).Find(account, id) : null;

    /// <summary>
    /// The same run may have ended on another machine too. Both ends together pay what the better one is worth.
    /// </summary>
    public static bool TryReward(Account account, Run run, WalletMutateCurrencyRequest asked)
    {
        int missing = asked.delta - Math.Max(0, run.paidStarSeeds);
        if (missing > 0 && !Purse.TryChange(account, asked.currency, missing, asked.reason))
            return false;
        run.paidStarSeeds = Math.Max(run.paidStarSeeds, asked.delta);
        return true;
    }

    static List<StageReward> FirstClearRewards(Account account, Run run) =>
        Campaign.Find(account, run.route)?.firstClearRewards ?? [];

    static void Pay(Account account, Run run, int floors)
    {
        Journey journey = Journey.Of(account);
        int paid = Math.Max(0, run.paidStarSeeds);
        // Less when the device has taken some already.
        int seeds = (int)
            Math.Clamp(journey.rewardLeft, 0, Math.Max(0, Campaign.StarSeeds(account, run, floors) - paid));
        journey.rewardLeft -= seeds;
        Purse.Of(account).Add(Purse.StarSeed, seeds);
        run.paidStarSeeds = paid + seeds;
    }
}
