using System.Security.Cryptography;

namespace Server;

/// <summary>Starts runs, and handles them while they are open. <see cref="RunEnds"/> ends them.</summary>
static class Runs
{
    public const string NotEnoughStamina = "ERR_NOT_ENOUGH_SATIETY",
        OtherStage = "ERR_RUN_STAGE_MISMATCH",
        HasEnded = "ERR_RUN_ALREADY_ENDED";

    /// <summary>
    /// Tells the game to try again later: the request that pays for the run may still be on its way, or there hasn't
    /// been enough time for its floors.
    /// </summary>
    public const string NotYet = "ERR_RUN_SESSION_PENDING";

    public const int LongestId = 100;

    /// <summary>The run has ended and can't be continued.</summary>
    const string Over = "ERR_RUN_ID_MISMATCH";
    const string Locked = "ERR_NORMAL_STAGE_LOCKED",
        WrongPrice = "ERR_INVALID_AMOUNT";

    public static OpenedRun Open(Account account, RunWish wish)
    {
        Journey journey = Journey.Of(account);
        StaminaRules rules = account.Economy.stamina;
        // Whether the player is a member isn't checked here, unlike for a sweep. A run may have been played offline and
        // reported long afterwards, when the membership has ended. So the game decides which multipliers it offers.
        int multiplier = rules.Limit(wish.Multiplier);
        if (wish.Id.Length > LongestId)
            throw new RefusedException("INVALID_ARGUMENT", "The name of the run is too long.");
        if (journey.Find(account, wish.Id) is { } known)
            return OpenAgain(account, known, wish, multiplier);
        if (Chapters.FindStage(account, wish.Route) is not { } stage || !Campaign.IsUnlocked(account, wish.Route))
            return new(null, Locked);
        if (wish.Amount != rules.PriceOf(multiplier))
            return new(null, WrongPrice);
        if (!Stamina.TrySpend(account, wish.Amount, wish.SecondsAgo))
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
            scale = ScaleOf(account, wish),
        };
        journey.Open(run);
        return new(run);

        static long Seed(long asked) => asked > 0 ? asked : RandomNumberGenerator.GetInt32(1, int.MaxValue);
    }

    /// <summary>The reward scale that the game has shown to the player, but no more than the stage pays now.</summary>
    static float ScaleOf(Account account, RunWish wish)
    {
        float now = wish.IsListed ? Campaign.ScaleAtGate(account, wish.Route) : Campaign.Scale(account, wish.Route);
        return Math.Min(Math.Clamp(wish.Scale, StarSeedReward.LeastScale, 1), now);
    }

    /// <summary>
    /// Handles a request for a run that has already been started, because the answer was lost. The player may have
    /// chosen another multiplier in the meantime, and can still change it for the difference in price until the first
    /// floor is cleared.
    /// </summary>
    static OpenedRun OpenAgain(Account account, Run run, RunWish wish, int multiplier)
    {
        if (run.state == RunState.GivenUp)
            return new(null, HasEnded, IsKnown: true);
        if (!run.route.IsSame(wish.Route))
            return new(null, OtherStage, IsKnown: true);
        if (!run.IsOpen || multiplier == run.multiplier)
            return new(run, IsKnown: true);
        if (run.checkpoint > 0 || run.isBossDefeated || wish.Amount != account.Economy.stamina.PriceOf(multiplier))
            return new(null, WrongPrice, IsKnown: true);
        Stamina stamina = Stamina.Of(account);
        if (wish.Amount < run.paid)
            stamina.GiveBack(run.paid - wish.Amount);
        else if (!Stamina.TrySpend(account, wish.Amount - run.paid))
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
    /// Ends a run because its next room can't be created. The stamina is given back, and the player keeps what was
    /// found. After the boss is defeated there is no next room, so then this is refused: otherwise the victory would be
    /// free.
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
            // The request that pays for this run may still be on its way, and must then be refused.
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

/// <param name="Run">The run; null if it was refused, and then <paramref name="Refusal"/> tells why.</param>
/// <param name="IsKnown">Whether the run had already been started.</param>
readonly record struct OpenedRun(Run? Run, string Refusal = "", bool IsKnown = false);
