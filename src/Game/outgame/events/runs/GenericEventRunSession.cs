using OutGame.Auth;
using OutGame.Backend;

/// <summary>
/// What one run has brought for one event. It is stored until the server has settled it. Once the run has ended, its
/// counts don't change any more.
/// </summary>
public sealed partial class GenericEventRunSession
{
    const string OtherAccount = "The run belongs to another account.";

    public string eventId = "";

    /// <summary>A name of <see cref="GameModeType"/>.</summary>
    public string modeId = "";
    public string runId = "";
    public string ownerUserId = "";

    /// <summary>
    /// Added to the run's id when the run is continued on another machine: each machine settles its own part, and the
    /// server settles each id only once.
    /// </summary>
    public string part = "";
    public int dropCount;

    /// <summary>
    /// The server knows the run. Until then no coins fall, since nobody could say whether it will ever pay them.
    /// </summary>
    public bool begun;
    public bool settled;

    /// <summary>How the run ended; empty while it is under way.</summary>
    public string pendingReason = "";
    public int pendingDropCount;
    public int score;
    public int pendingScore;

    /// <summary>The event as the server last told it.</summary>
    public GenericEventStatus status = new();
    public string statusDayKey = "";
    public bool trackParticipation;

    /// <summary>The keys of the drops that were counted, so that none counts twice.</summary>
    public List<string> pickupKeys = [];

    public bool IsWaiting => !settled && pendingReason.Length > 0;
    bool IsUnderWay => begun && !settled && pendingReason.Length == 0;

    public async Task BeginAsync(
        GenericEventStatus config,
        string actualModeId,
        string actualRunId,
        bool participation,
        CancellationToken ct
    )
    {
        if (string.IsNullOrWhiteSpace(actualRunId))
            throw new ArgumentException("event/run required");
        if (
            runId.Length > 0
            && (runId, eventId, modeId, trackParticipation)
                != (actualRunId, config.eventId, actualModeId, participation)
        )
            throw new InvalidOperationException("run identity conflict");
        string uid = AuthRuntimeContext.Uid;
        bool isOthers = ownerUserId.Length > 0 && ownerUserId != uid;
        if (uid.Length == 0 || isOthers)
            throw new InvalidOperationException(OtherAccount);
        ownerUserId = uid;
        eventId = config.eventId;
        modeId = actualModeId;
        runId = actualRunId;
        trackParticipation = participation;
        ApplyStatus(
            await BackendClients.GenericEvent.BeginRunAsync(
                new()
                {
                    eventId = eventId,
                    modeId = modeId,
                    runId = runId + part,
                    trackParticipation = trackParticipation,
                },
                ct
            )
        );
        begun = true;
    }

    public async Task<GenericEventResponse> SettleAsync(string reason, CancellationToken ct)
    {
        if (!begun)
            throw new InvalidOperationException("The server doesn't know the run yet.");
        if (ownerUserId != AuthRuntimeContext.Uid)
            throw new InvalidOperationException(OtherAccount);
        PrepareSettlement(reason);
        GenericEventResponse answer = await BackendClients.GenericEvent.SettleRunAsync(
            new()
            {
                eventId = eventId,
                runId = runId + part,
                reason = pendingReason,
                dropCount = pendingDropCount,
                score = pendingScore,
            },
            ct
        );
        ApplyStatus(answer);
        settled = true;
        return answer;
    }

    /// <summary>Fixes how the run ended, and its counts at that moment. Later calls change nothing.</summary>
    public void PrepareSettlement(string reason)
    {
        if (reason is not (EventRunEnd.Completed or EventRunEnd.Defeated or EventRunEnd.Left))
            throw new ArgumentException($"No run ends by \"{reason}\".");
        if (pendingReason.Length == 0)
        {
            pendingReason = reason;
            pendingDropCount = dropCount;
            pendingScore = Math.Max(0, score);
        }
    }

    /// <returns>False when the run has no score, or has ended.</returns>
    public bool RecordMinigameScore(int value)
    {
        if (!IsUnderWay || !trackParticipation)
            return false;
        score = Math.Max(0, value);
        return true;
    }

    /// <summary>Stays as it is while this run goes on.</summary>
    internal GenericEventRunSession Copy()
    {
        var copy = (GenericEventRunSession)MemberwiseClone();
        copy.pickupKeys = [.. pickupKeys];
        return copy;
    }

    void ApplyStatus(GenericEventResponse answer)
    {
        status = answer.status ?? status;
        statusDayKey = DailyResetPolicy.DayKey();
    }
}
