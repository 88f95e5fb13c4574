using Engine;
using OutGame.Backend;
using static OutGame.Backend.DurableOutboundQueue;

/// <summary>
/// Takes the server's word on the end of a run: whether it counts, and what it pays. The result screen may be waiting
/// for that at <see cref="RunVerdicts"/>.
/// </summary>
static class RunEndAnswers
{
    static UserCurrencyManager Purse => UserCurrencyManager.Instance;
    static RunVerdicts Verdicts => Game.Own<RunVerdicts>();

    /// <summary>
    /// Called when the server will never count this end of a run. Tells that to the result screen, and replaces what
    /// this device had counted by what the server knows.
    /// </summary>
    public static void Disown(string runId, string error)
    {
        Verdicts.Tell(runId, new(error));
        Recover().Watch("reading what counts");

        static async Task Recover()
        {
            ServerSnapshot.Apply(await ServerSnapshot.FetchAsync(), appliesHighest: true, owner: null);
            await Purse.Currencies.Read();
        }
    }

    public static async Task TakeDeath(
        QueueItem item,
        string runId,
        RunRecordDeathV3Response answer,
        ReadTicket asked,
        CancellationToken ct
    )
    {
        // A repeated answer tells an old count, and the hero may have died again since.
        if (!answer.idempotent)
            SaveLoadDataManager.Instance.Server.deathCount = answer.deathCount;
        TakeStarSeeds(item, answer.rewardClaimed, answer.starSeedBalanceAfter, answer.idempotent, asked);
        Verdicts.Tell(
            runId,
            await IsOthers(answer.rewardClaimed && answer.rewardIdempotent, ct)
                ? new(RunVerdict.EndedElsewhere)
                : new(null, answer.rewardClaimed ? Math.Max(0, answer.grantedStarSeed) : null)
        );
    }

    /// <summary>
    /// Whether the server knew of this end from another device. If it did, that device has also sent a copy of its
    /// save. Without one, this device has told it before, and only the answer was lost.
    /// </summary>
    /// <param name="isKnown">The server has already known of this end.</param>
    public static async Task<bool> IsOthers(bool isKnown, CancellationToken ct) =>
        isKnown
        && BackendEndpoints.IsElsewhere
        && (await BackendClient.Ask(BackendClients.Save.GetSnapshotAsync(ct))).Granted is { json.Length: > 0 };

    /// <param name="isRepeated">The server has only repeated an earlier answer, so its balance may be old.</param>
    public static void TakeStarSeeds(QueueItem item, bool isClaimed, int balance, bool isRepeated, ReadTicket asked)
    {
        UntoldChanges.MarkTold(item);
        // The purse asks for the balance itself when it gets a repeated answer.
        bool tellsBalance = isClaimed && balance >= 0;
        if (isRepeated || tellsBalance)
            Purse.Currencies.TakeBalance(ItemIDType.StarSeed, balance, asked, isRepeated).Watch("reading the purse");
    }

    /// <summary>
    /// The server doesn't count this end. Unless that may change, this item and all others of the clear are done.
    /// </summary>
    public static ExecuteResult Refuse(QueueItem item, string runId, string error)
    {
        if (RunVerdict.MayPass(error))
            return item.TryLater(error);
        Log.Warning($"[queue] the end of run {UidSuffix(runId)} is refused: {error}");
        // The server would refuse these as well.
        RemoveWhere(item.uid, other =>
            other.type is QueueItemType.RunRecordClear or QueueItemType.ProgressRecordChapterClear
            && Messages.Of(other).RunOf(other) == runId
        );
        Disown(runId, error);
        return ExecuteResult.Success;
    }
}
