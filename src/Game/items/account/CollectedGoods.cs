using OutGame.Auth;
using OutGame.Backend;

/// <summary>Food, coins of events and fragments: what the account collects beside its purse.</summary>
static class CollectedGoods
{
    /// <summary>As the save and the server name it; null for anything else.</summary>
    public static string? FieldOf(ItemIDType item) =>
        AccountItems.Of(item) is { Place: ItemPlace.Collection } known ? known.Name : null;

    /// <summary>False, and nothing has changed, when there is too little or nobody is signed in.</summary>
    public static bool TryChangeAtOnce(string field, int delta, string reason, string key)
    {
        SaveLoadDataManager save = SaveLoadDataManager.Instance;
        if (
            delta == 0
            || AuthRuntimeContext.Uid.Length == 0
            || save.ApplyConsumablePersistentLocalDelta(field, delta) is not (>= 0 and var count)
        )
            return false;
        if (AccountItems.ItemOf(field) is { } item)
            ItemManager.Instance.NotifyItemCountChanged(item, count);
        if (delta > 0)
            save.MarkPendingCollectionInventoryPin();
        DurableOutboundQueue.Leave(
            QueueItemType.WalletMutatePersistentCurrency,
            key,
            new DurableOutboundQueue.WalletMutatePersistentCurrencyPayload
            {
                field = field,
                delta = delta,
                reason = reason,
            }
        );
        return true;
    }

    /// <summary>False, and nothing has changed, when the server refuses or can't be reached.</summary>
    public static async Task<bool> Change(string field, int delta, string reason, string key)
    {
        if (!await HasToldAll())
            return false;
        RewardSettlement.ReadTicket asked = RewardSettlement.CaptureReadTicket();
        var request = new WalletMutatePersistentCurrencyRequest
        {
            field = field,
            delta = delta,
            reason = reason,
            idempotencyKey = key,
        };
        ServerAnswer<WalletPersistentStateResponse> answer = await BackendClient.Ask(
            BackendClients.Wallet.MutatePersistentCurrencyAsync(request, CancellationToken.None)
        );
        if (!KarmaShopRecords.TryTake(answer.Said, asked))
            return false;
        RewardSettlement.MarkExact(RewardSettlement.PersistentBarrierKey(field));
        if (delta > 0)
            SaveLoadDataManager.Instance.MarkPendingCollectionInventoryPin();
        return true;
    }

    /// <summary>
    /// True when the server knows of all that this device has changed by itself. An answer to such a change, repeated
    /// later, would undo what was asked for meanwhile.
    /// </summary>
    /// <param name="kinds">Left out, changes of what was collected.</param>
    public static async Task<bool> HasToldAll(params QueueItemType[] kinds)
    {
        await DurableOutboundQueue.FinishFlushAsync(AuthRuntimeContext.Uid);
        return !DurableOutboundQueue
            .SnapshotForUid(AuthRuntimeContext.Uid)
            .Any(untold =>
                kinds.Length == 0
                    ? untold.type == QueueItemType.WalletMutatePersistentCurrency
                    : kinds.Contains(untold.type)
            );
    }
}
