using System.Diagnostics.CodeAnalysis;
using Engine;
using OutGame.Auth;

namespace OutGame.Backend;

/// <summary>
/// Tells the server of changes that the game has already made by itself, in order and each exactly once, even if the
/// game is closed or offline for days. Code that changes the save must add its item right away, without an await in
/// between: then both are written to the disk in one step. Only after that is the item sent.
/// </summary>
public static partial class DurableOutboundQueue
{
    public static bool IsFlushInProgress => Flush.IsRunning;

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
    /// Adds an item for a change that was just made in the save, without an await in between, and starts the sending.
    /// </summary>
    /// <param name="payload">Null if the key says everything.</param>
    /// <param name="uid">By default, the account that is signed in.</param>
    /// <param name="wasSent">The change was sent before without an answer, so the server may already know it.</param>
    /// <param name="starSeeds">How many star seeds the server will pay for it. The purse shows them at once.</param>
    /// <returns>False for an item that could never be sent.</returns>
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
        var item = QueueItem.Of(uid, kind, key, payload);
        if (!Enqueue(item))
            return false;
        if (wasSent)
            UntoldChanges.MarkSent(item);
        if (starSeeds > 0)
        {
            UntoldChanges.ExpectSeeds(item, starSeeds);
            UserCurrencyManager.Instance.Currencies.ShowStarSeeds(starSeeds);
        }
        TryFlushAsync(uid).Watch("telling the server");
        return true;
    }

    /// <summary>
    /// Adds an item without waiting for the disk. If the disk refuses it, it is written again later. False for an item
    /// that could never be sent.
    /// </summary>
    public static bool Enqueue(QueueItem? item) =>
        // Also false for what nothing else remembers, while the disk refuses to write: then the caller keeps a copy.
        TryAdd(item) && !(Messages.Of(item).IsOnlyCopy && Queue.IsRefused);

    /// <summary>
    /// Adds an item, and waits until it is on the disk together with the change that it tells. If that fails, the item
    /// is removed again, and the caller must undo the change. Only what nothing else remembers stays in the queue.
    /// </summary>
    public static async Task<bool> TryEnqueuePersisted(QueueItem item)
    {
        if (!TryAdd(item))
            return false;
        bool isKept = await Queue.Persist();
        if (isKept)
            return true;
        if (!Messages.Of(item).IsOnlyCopy)
            Queue.Remove(one => one == item);
        return false;
    }

    /// <summary>Removes the item, even while it is being sent.</summary>
    public static bool RemoveByIdempotencyKey(string uid, QueueItemType type, string idempotencyKey) =>
        RemoveWhere(uid, item => item.type == type && item.idempotencyKey == idempotencyKey) > 0;

    public static int RemoveWhere(string uid, Predicate<QueueItem> isMeant) =>
        Queue.Remove(item => item.uid == uid && isMeant(item));

    /// <summary>Waits until the queue is on the disk. False if the disk refuses it.</summary>
    public static Task<bool> PersistAsync() => Queue.Persist();

    // Sending.

    /// <summary>
    /// Sends all items of that account that are due. If that is already under way, it only looks for new ones once more
    /// before it ends, and this call returns at once.
    /// </summary>
    public static Task TryFlushAsync(string? currentUid, CancellationToken ct = default)
    {
        Game.Own<OutboundQueue>().Load();
        return Flush.Run(currentUid, ct);
    }

    /// <summary>
    /// Like <see cref="TryFlushAsync"/>, but always waits until the sending has ended. Called before the player spends
    /// something, because the server must first know what he has earned.
    /// </summary>
    public static async Task FinishFlushAsync(string? currentUid, CancellationToken ct = default)
    {
        await TryFlushAsync(currentUid, ct);
        // If another call was already sending, the one above has returned at once.
        while (IsFlushInProgress && !ct.IsCancellationRequested)
            await Task.Yield();
    }

    /// <summary>
    /// Sends everything, and tells whether no change of these kinds is left. The caller's next request depends on them:
    /// its answer tells balances that would lack the changes that are still waiting.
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

    // For the log.

    public static string UidSuffix(string? uid) =>
        string.IsNullOrEmpty(uid) ? "<n/a>"
        : uid.Length <= 6 ? uid
        : uid[^6..];

    public static string ShortKey(string key) =>
        key.Length == 0 ? "<n/a>"
        : key.Length <= 12 ? key
        : key[..12];

    /// <summary>
    /// Adds an item. One that nothing else remembers may be there already, and then isn't added again.
    /// </summary>
    static bool TryAdd([NotNullWhen(true)] QueueItem? item)
    {
        if (item is null)
            return false;
        Message message = Messages.Of(item);
        if (item.uid.Length == 0 || item.idempotencyKey.Length == 0 || !message.TryCorrect(item))
        {
            Log.Warning($"[queue] {item.type} could never be sent: {item.idempotencyKey} {item.payloadJson}");
            return false;
        }
        if (!message.IsOnlyCopy || !HasPending(item.uid, item.type, item.idempotencyKey))
            Queue.Add(item);
        return true;
    }

    /// <inheritdoc cref="MakeDue(string?, Predicate{QueueItem})"/>
    internal static bool MakeDue(string? uid, QueueItemType type, string key) =>
        MakeDue(uid, item => item.type == type && item.idempotencyKey == key);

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
}
