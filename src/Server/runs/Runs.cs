using System.Security.Cryptography;

namespace Server;

/// <summary>A run from its stamina on, as long as it is open. <see cref="RunEnds"/> tells the rest.</summary>
static class Runs
{
    public const string NotEnoughStamina = "ERR_NOT_ENOUGH_SATIETY",
        OtherStage = "ERR_RUN_STAGE_MISMATCH",
        HasEnded = "ERR_RUN_ALREADY_ENDED";

    /// <summary>
    /// With this answer the game asks again: its stamina may still be on the way, or its floors can't have been walked
    /// yet.
    /// </summary>
    public const string NotYet = "ERR_RUN_SESSION_PENDING";

    public const int LongestId = 100;

    /// <summary>Nobody can go on with such a run.</summary>
    const string Over = "ERR_RUN_ID_MISMATCH";
    const string Locked = "ERR_NORMAL_STAGE_LOCKED",
        WrongPrice = "ERR_INVALID_AMOUNT";

    public static OpenedRun Open(Account account, RunWish wish)
    {
        Journey journey = Journey.Of(account);
        StaminaRules rules = account.Economy.stamina;
        // Unlike a sweep, a run may be told long after it was played, when he is no member any more. So his device says
        // whether he could put in more.
        int multiplier = Math.Clamp(wish.Multiplier, 1, rules.highestMultiplier);
        if (wish.Id.Length > LongestId)
            throw new RefusedException("INVALID_ARGUMENT", "The name of the run is too long.");
        if (journey.Find(account, wish.Id) is { } known)
            return OpenAgain(account, known, wish, multiplier);
        if (Campaign.Find(account, wish.Route) is not { } stage || !Campaign.IsUnlocked(account, wish.Route))
            return new(null, Locked);
        if (wish.Amount != rules.runCost * multiplier)
            return new(null, WrongPrice);
        if (!Stamina.Of(account).TrySpend(wish.Amount))
            return new(null, NotEnoughStamina);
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
                Math.Clamp(wish.Scale, StarSeedReward.LeastScale, 1),
                wish.IsListed ? Campaign.ListedScale(account, wish.Route) : Campaign.Scale(account, wish.Route)
            ),
        };
        journey.Open(run);
        return new(run);

        static long Seed(long asked) => asked > 0 ? asked : RandomNumberGenerator.GetInt32(1, int.MaxValue);
    }

    public static bool IsSame(CampaignStageRoute one, CampaignStageRoute? other) =>
        other is not null
        && one.chapterId == other.chapterId
        && one.difficulty == other.difficulty
        && one.stageIndex == other.stageIndex;

    /// <summary>
    /// Answers a wish for a run that is known. Whoever missed the answer asks again, and may want another multiplier by
    /// then. Until a floor was walked he gets it for the difference.
    /// </summary>
    static OpenedRun OpenAgain(Account account, Run run, RunWish wish, int multiplier)
    {
        if (run.state == RunState.GivenUp)
            return new(null, HasEnded, IsKnown: true);
        if (!IsSame(run.route, wish.Route))
            return new(null, OtherStage, IsKnown: true);
        if (!run.IsOpen || multiplier == run.multiplier)
            return new(run, IsKnown: true);
        if (run.checkpoint > 0 || run.isBossDefeated || wish.Amount != account.Economy.stamina.runCost * multiplier)
            return new(null, WrongPrice, IsKnown: true);
        Stamina stamina = Stamina.Of(account);
        if (wish.Amount < run.paid)
            stamina.GiveBack(run.paid - wish.Amount);
        else if (!stamina.TrySpend(wish.Amount - run.paid))
            return new(null, NotEnoughStamina, IsKnown: true);
        run.paid = wish.Amount;
        run.multiplier = multiplier;
        return new(run, IsKnown: true);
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
    /// Ends a run whose next room can't be made. The stamina comes back at once. What was found so far stays, and
    /// counts for the next run. Behind the boss there is no room that could fail, and its defeat would be free.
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
        Run? run = journey.Find(account, asked.runId);
        if (run is { IsOpen: true, isBossDefeated: false })
        {
            journey.End(account, run, RunState.GivenUp, 0);
            stamina.GiveBack(run.paid);
            answer.ok = true;
            answer.runAborted = true;
            answer.refundedSatiety = run.paid;
        }
        else if (run is null && asked.runId.Length is > 0 and <= LongestId)
        {
            // The run's payment may still be on the way, and must find that nobody plays it any more.
            Journey.Refuse(account, asked.runId);
            answer.ok = answer.runAborted = true;
        }
        else
            answer.error = HasEnded;
        answer.satiety = stamina.points;
        answer.etag = journey.Tag;
        return answer;
    }
}

/// <param name="Run">Null when it isn't granted; then the refusal says why.</param>
/// <param name="IsKnown">Whether the run was asked for before.</param>
readonly record struct OpenedRun(Run? Run, string Refusal = "", bool IsKnown = false);
