using System.Diagnostics.CodeAnalysis;
using Engine;
using OutGame.Auth;

namespace OutGame.Backend;

/// <summary>
/// Changes that the game has made by itself and the server still has to learn, in order and each once. Code that
/// changes the save puts its message here at once, without an await between. So both go to the disk in one step, and
/// only then does the server hear of it.
/// </summary>
public static partial class DurableOutboundQueue
{
    /// <summary>A raid's result that was kept has reached the server. Also tells the account.</summary>
    public static event Action<string, BorderBlockadeSubmitRunResponse>? OnBorderBlockadeSubmitSucceeded
    {
        add => Listeners.RaidSubmitted += value;
        remove => Listeners.RaidSubmitted -= value;
    }

    /// <summary>The reward of a story was paid. Also tells the account and the key of the item.</summary>
    public static event Action<string, string, HeroDictionaryClaimResponse>? OnHeroDictionaryClaimSucceeded
    {
        add => Listeners.EntryClaimed += value;
        remove => Listeners.EntryClaimed -= value;
    }

    public static bool IsFlushInProgress => Flush.IsRunning;

    static QueueListeners Listeners => Game.Own<QueueListeners>();

    static OutboundFlush Flush => Game.Own<OutboundFlush>();

    static OutboundQueue Queue
    {
        get
        {
            OutboundQueue queue = Game.Own<OutboundQueue>();
            queue.Load();
            return queue;
        }
    }

    /// <summary>
    /// Tells the server of a change, once, as soon as it can be reached. Called right after the change of the save,
    /// without an await between.
    /// </summary>
    /// <param name="payload">Null for a change that is told by its key alone.</param>
    /// <param name="uid">Left out, the account that is signed in.</param>
    /// <param name="wasSent">The change was sent before without an answer, so the server may know it.</param>
    /// <param name="starSeeds">What the answer will bring. The purse shows them at once.</param>
    /// <returns>False for something that could never be sent.</returns>
    public static bool Leave(
        QueueItemType kind,
        string key,
        object? payload,
        string? uid = null,
        bool wasSent = false,
        int starSeeds = 0
    )
    {
        uid ??= AuthRuntimeContext.Uid;
        QueueItem item = new()
        {
            uid = uid,
            type = kind,
            idempotencyKey = key,
            payloadJson = payload is null ? "{}" : Game.Own<WireJson>().Write(payload),
        };
        if (!Enqueue(item))
            return false;
        if (wasSent)
            UntoldChanges.MarkSent(item);
        if (starSeeds > 0)
        {
            UntoldChanges.Expect(item, "StarSeed", starSeeds);
            UserCurrencyManager.Instance.Currencies.ShowStarSeeds(starSeeds);
        }
        TryFlushAsync(uid).Watch("telling the server");
        return true;
    }

    /// <summary>
    /// False for an item that could never be sent. Doesn't wait for the disk, which gets a refused item again later.
    /// </summary>
    public static bool Enqueue(QueueItem? item) =>
        // False also for a raid's result that the disk refuses: the caller then keeps his own copy.
        TryAdd(item) && !(IsRaid(item) && Queue.IsRefused);

    /// <summary>
    /// True when the item is on the disk, together with the change that it tells. Otherwise it is out of the queue
    /// again, and the caller takes the change back. Only a raid's result stays.
    /// </summary>
    public static async Task<bool> TryEnqueuePersisted(QueueItem item)
    {
        if (!TryAdd(item))
            return false;
        bool isKept = await Queue.Persist();
        if (isKept)
            return true;
        if (!IsRaid(item))
            Queue.Remove(one => one == item);
        return false;
    }

    /// <summary>Removes the item, even while it is being sent.</summary>
    public static bool RemoveByIdempotencyKey(string uid, QueueItemType type, string idempotencyKey) =>
        RemoveWhere(uid, item => item.type == type && item.idempotencyKey == idempotencyKey) > 0;

    public static int RemoveWhere(string uid, Predicate<QueueItem> isMeant) =>
        Queue.Remove(item => item.uid == uid && isMeant(item));

    /// <summary>Ends when all that waits now is on the disk, or when the disk refuses it.</summary>
    public static Task<bool> PersistAsync() => Queue.Persist();

    // What waits.

    public static bool HasPending(string? uid, QueueItemType type, string idempotencyKey) =>
        Has(uid, item => item.type == type && item.idempotencyKey == idempotencyKey);

    public static bool HasPending(string? uid, QueueItemType type) => Has(uid, item => item.type == type);

    public static bool HasPendingAstraUpgradeForUid(string uid) =>
        Has(uid, static item => item.type == QueueItemType.AstraUpgradeStat);

    public static bool HasPendingSatietyForUid(string uid) =>
        Has(uid, static item => item.type is QueueItemType.WalletSpendSatiety or QueueItemType.WalletAddSatiety);

    /// <summary>True for the start of a run from an older release, in which the server named the runs.</summary>
    public static bool HasPendingLegacyNormalRunStartForUid(string uid) =>
        Has(uid, static item =>
            item.type == QueueItemType.WalletSpendSatiety
            && !IsEventModeSatietySpendKey(item.idempotencyKey)
            && IsLegacyServerIssuedRunPayload(item.payloadJson)
        );

    /// <summary>The items themselves, in order.</summary>
    public static IReadOnlyList<QueueItem> SnapshotForUid(string? uid) =>
        string.IsNullOrEmpty(uid) ? [] : [.. Queue.Items.Where(item => item.uid == uid)];

    public static int CountPendingClaimItemsForUid(string? uid) =>
        SnapshotForUid(uid).Count(static item => IsClaimType(item.type));

    /// <summary>True for items that bring something that the player was promised.</summary>
    public static bool IsClaimType(QueueItemType type) =>
        type
            is QueueItemType.QuestClaimMilestone
                or QueueItemType.QuestClaimSingle
                or QueueItemType.QuestClaimAll
                or QueueItemType.MailClaimSingle
                or QueueItemType.PassClaimAll
                or QueueItemType.AchievementClaim
                or QueueItemType.MembershipClaimStarGem
                or QueueItemType.DailyGiftClaim
                or QueueItemType.CampaignClaimStarRewards
                or QueueItemType.SweepTicketClaimPackageDailySupply
                or QueueItemType.StoneAdd
                or QueueItemType.HeroDictionaryClaim;

    /// <summary>Asks for this very object, not for an item like it.</summary>
    public static bool IsStillQueued(QueueItem? item) => Game.Own<OutboundQueue>().Has(item);

    public static bool IsEventModeSatietySpendKey(string key) =>
        key.StartsWith("spendSatietyLocal:event_mode_entry:", StringComparison.Ordinal);

    public static bool IsLegacyServerIssuedRunPayload(string payloadJson)
    {
        try
        {
            return !string.IsNullOrEmpty(payloadJson)
                && Game.Own<WireJson>().Read<WalletSpendSatietyPayload>(payloadJson)
                    is {
                        suppressRunIdAssignment: false,
                        clientRunSessionVersion: <= 0,
                        clientRunId: null or "",
                        clientRunSeed: <= 0,
                        clientKarmaRngSeed: <= 0
                    };
        }
        catch (FormatException)
        {
            return false;
        }
    }

    // Sending.

    /// <summary>
    /// Sends all items of that account that are due. While that runs, another call only makes it look once more.
    /// </summary>
    public static Task TryFlushAsync(string? currentUid, CancellationToken ct = default)
    {
        Game.Own<OutboundQueue>().Load();
        return Flush.Run(currentUid, ct);
    }

    /// <summary>
    /// Like <see cref="TryFlushAsync"/>, but ends only when all was sent. Before a player spends something, the server
    /// must have counted what he has earned.
    /// </summary>
    public static async Task FinishFlushAsync(string? currentUid, CancellationToken ct = default)
    {
        await TryFlushAsync(currentUid, ct);
        // Another call may be sending already, and then the one above ends at once.
        while (IsFlushInProgress && !ct.IsCancellationRequested)
            await Task.Yield();
    }

    /// <summary>
    /// Sends everything, and returns true when no change of these kinds is left. Otherwise the answer to such a change
    /// could come late, and undo a newer one.
    /// </summary>
    public static async Task<bool> TellAll(params QueueItemType[] kinds)
    {
        await FinishFlushAsync(AuthRuntimeContext.Uid);
        return !Has(AuthRuntimeContext.Uid, item => kinds.Contains(item.type));
    }

    internal static void FlushDue()
    {
        string uid = AuthRuntimeContext.Uid;
        Game.Own<OutboundQueue>().Load();
        if (Flush.HasDue(uid))
            Flush.Run(uid, CancellationToken.None).Watch("sending what waits for the server");
    }

    internal static long NowUnixMs() => Game.Current.Clock.GetUtcNow().ToUnixTimeMilliseconds();

    // Items that stay until the server has them.

    /// <summary>Empty while nobody is signed in.</summary>
    public static string BorderBlockadeAuthenticatedUid() => AuthRuntimeContext.Uid;

    /// <summary>False when the result isn't on the disk yet. It waits in the queue all the same.</summary>
    public static async Task<bool> PreserveBorderBlockadeResult(
        string uid,
        string eventId,
        string releaseChannel,
        BorderBlockadeSubmitRunRequest request
    ) =>
        !string.IsNullOrWhiteSpace(request.attemptId)
        && !string.IsNullOrWhiteSpace(eventId)
        && await TryEnqueuePersisted(
            new()
            {
                uid = uid,
                type = QueueItemType.BorderBlockadeSubmitRun,
                idempotencyKey = request.idempotencyKey,
                payloadJson = Game.Own<WireJson>()
                    .Write(
                        new BorderBlockadeResultPayload
                        {
                            eventId = eventId,
                            releaseChannel = releaseChannel,
                            request = request,
                        }
                    ),
            }
        );

    public static bool HasDueBorderBlockadeResult(string uid) =>
        ReleaseChannelContext.IsResolved
        && !IsFlushInProgress
        && !Flush.IsPausedForAppCheck(uid)
        && Has(uid, static item =>
            item is { type: QueueItemType.BorderBlockadeSubmitRun, retrySuspended: false } && OutboundFlush.IsDue(item)
        );

    /// <summary>Called when the inventory has room again.</summary>
    public static void RetryPendingStoneAddsNow(string uid)
    {
        if (MakeDue(uid, static item => item.type == QueueItemType.StoneAdd))
            TryFlushAsync(uid).Watch("sending stones");
    }

    public static void RetryPendingHeroDictionaryClaimNow(string uid, string idempotencyKey) =>
        MakeDue(uid, item => item.type == QueueItemType.HeroDictionaryClaim && item.idempotencyKey == idempotencyKey);

    // For the log.

    public static string UidSuffix(string? uid) =>
        string.IsNullOrEmpty(uid) ? "<n/a>"
        : uid.Length <= 6 ? uid
        : uid[^6..];

    public static string ShortKey(string key) =>
        string.IsNullOrEmpty(key) ? "<n/a>"
        : key.Length <= 12 ? key
        : key[..12];

    /// <summary>A raid's result is kept once, however often it comes.</summary>
    static bool TryAdd([NotNullWhen(true)] QueueItem? item)
    {
        if (!QueueItemCheck.TryPrepare(item))
            return false;
        if (!IsRaid(item) || !HasPending(item.uid, item.type, item.idempotencyKey))
            Queue.Add(item);
        return true;
    }

    static bool IsRaid(QueueItem item) => item.type == QueueItemType.BorderBlockadeSubmitRun;

    static bool MakeDue(string? uid, Predicate<QueueItem> isMeant)
    {
        QueueItem[] meant = [.. SnapshotForUid(uid).Where(item => isMeant(item))];
        foreach (QueueItem item in meant)
        {
            item.nextAttemptUnixMs = NowUnixMs();
            Queue.Update(item);
        }
        return meant.Length > 0;
    }

    static bool Has(string? uid, Predicate<QueueItem> isMeant)
    {
        if (string.IsNullOrEmpty(uid))
            return false;
        foreach (QueueItem item in Queue.Items)
            if (item.uid == uid && isMeant(item))
                return true;
        return false;
    }
}
