/*
 * Sends changes to the account's collection, and applies the state that the server returns. Each
 * method calls the server, checks that the answer is usable, and only then changes local state, so
 * a failed attempt leaves that as it was. StatOf and IsStat also serve QueueItemCheck, which
 * corrects the names of stats when an item is taken into the queue.
 */
using Engine;
using OutGame.Analytics;
using static OutGame.Backend.DurableOutboundQueue;

namespace OutGame.Backend;

/// <summary>
/// Tells the server of items that the account has collected, of unlocked blessings, and of upgrades at Astra's, which
/// make all heroes stronger.
/// </summary>
static class CollectionCalls
{
    public static async Task<ExecuteResult> Items(QueueItem item, InventoryGrantPayload said, CancellationToken ct)
    {
        // Taken before the request, so that the answer is applied with the moment of asking and
        // not that of its arrival.
        RewardSettlement.ReadTicket asked = RewardSettlement.CaptureReadTicket();
        InventoryResponse answer = await BackendClients.Inventory.GrantItemsAsync(
            new()
            {
                grants = [new() { itemId = said.itemId, count = said.amount }],
                reason = said.reason,
                idempotencyKey = item.idempotencyKey,
            },
            ct
        );
        // Without entries there is no inventory to apply, so the change stays untold and is tried
        // again with the same key.
        if (answer.entries is null)
            return ExecuteResult.Retry;
        // Marked before the answer is applied: the server's inventory now includes this grant,
        // which must no longer count as untold.
        UntoldChanges.MarkTold(item);
        PersistentItemManager.Instance.ApplyInventoryResponse(answer, asked);
        return ExecuteResult.Success;
    }

    public static async Task<ExecuteResult> Collected(
        QueueItem item,
        WalletMutatePersistentCurrencyPayload said,
        CancellationToken ct
    )
    {
        RewardSettlement.ReadTicket asked = RewardSettlement.CaptureReadTicket();
        // Never cancelled: the server may have counted the change already, and would only repeat its outdated answer.
        WalletPersistentStateResponse answer = await BackendClients.Wallet.MutatePersistentCurrencyAsync(
            new()
            {
                field = said.field,
                delta = said.delta,
                reason = said.reason,
                idempotencyKey = item.idempotencyKey,
            },
            CancellationToken.None
        );
        // Written before the check, so that a retried item keeps the server's reason. A good
        // answer overwrites the reason of an earlier attempt.
        item.lastError = answer.error;
        if (!answer.ok)
            return ExecuteResult.Retry;
        UntoldChanges.MarkTold(item);
        KarmaShopRecords.Take(answer, asked);
        // The barrier is kept per field, so only the currency of this change is marked as exact.
        RewardSettlement.MarkExact(RewardSettlement.PersistentBarrierKey(said.field));
        return ExecuteResult.Success;
    }

    public static async Task<ExecuteResult> Blessing(QueueItem item, BlessSetUnlockPayload said, CancellationToken ct)
    {
        BlessUnlockResponseFb answer = await BackendClients.Bless.SetUnlockAsync(
            new()
            {
                blessItemId = said.blessItemId,
                unlocked = true,
                idempotencyKey = item.idempotencyKey,
            },
            ct
        );
        // Nothing is marked or saved for a failed unlock, which is sent again.
        if (!answer.ok)
            return ExecuteResult.Retry;
        RewardSettlement.MarkExact(RewardSettlement.BlessingsBarrierKey);
        SaveLoadDataManager.Instance.ApplyBlessUnlockSnapshot(
            answer.unlockedBlessItemIds,
            discoveredIds: null,
            save: true
        );
        return ExecuteResult.Success;
    }

    public static async Task<ExecuteResult> Astra(QueueItem item, AstraUpgradeStatPayload said, CancellationToken ct)
    {
        // The payload's name goes through the same correction as in QueueItemCheck: " ATK " is
        // trimmed, lowered to "atk" and becomes "attack".
        string stat = StatOf(said.statType);
        // An unknown name such as "speed" passes through StatOf unchanged and fails here, before
        // any request is made.
        if (!IsStat(stat))
        {
            Log.Error($"[DurableOutboundQueue] invalid astra payload statType={said.statType}");
            return ExecuteResult.DeadLetter;
        }
        RewardSettlement.ReadTicket asked = RewardSettlement.CaptureReadTicket();
        AstraUpgradeStatResponse answer = await FirebaseAstraBackendClient.Instance.UpgradeStatAsync(
            new() { statType = stat, idempotencyKey = item.idempotencyKey },
            ct
        );
        // An answer without ok is final here, unlike in the methods above: the upgrade is reported
        // to the telemetry as failed and the item becomes a dead letter.
        if (answer.ok)
        {
            UntoldChanges.MarkTold(item);
            AstraManager.Instance.ApplyAstraUpgradeServerResult(answer, asked);
            RetentionTelemetry.OnAstraUpgradeServerResult(item.uid, item.idempotencyKey, ok: true, null);
            return ExecuteResult.Success;
        }
        Log.Warning($"[DurableOutboundQueue] astra upgrade rejected statType={stat} error={answer.error}");
        RetentionTelemetry.OnAstraUpgradeServerResult(item.uid, item.idempotencyKey, ok: false, answer.error);
        return ExecuteResult.DeadLetter;
    }

    /// <summary>The server's name for a stat.</summary>
    public static string StatOf(string said) =>
        said.Trim().ToLowerInvariant() switch
        {
            "attack" or "atk" => "attack",
            "hp" or "health" => "hp",
            var other => other,
        };

    /// <summary>
    /// Expects a name that StatOf has already corrected: "atk" itself is not accepted.
    /// </summary>
    public static bool IsStat(string name) => name is "attack" or "hp";
}
