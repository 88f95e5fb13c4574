using OutGame.Auth;
using OutGame.Backend;

/// <summary>Changes the counts of food, coins of events and fragments, which the account collects.</summary>
static class CollectedGoods
{
    /// <summary>The item's name in the save and at the server; null for an item that isn't collected.</summary>
    public static string? FieldOf(ItemIDType item) =>
        AccountItems.Of(item) is { Place: ItemPlace.Collection } known ? known.Name : null;

    /// <summary>False when nobody is signed in, nothing is to change, or there is too little.</summary>
    public static bool TryChangeAtOnce(string field, int delta, string reason, string key)
    {
        SaveLoadDataManager save = SaveLoadDataManager.Instance;
        if (
            delta == 0
            || AuthRuntimeContext.Uid.Length == 0
            || AccountItems.ItemOf(field) is not { } item
            || save.ApplyConsumablePersistentLocalDelta(field, delta) is not (>= 0 and var count)
        )
            return false;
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

    /// <summary>False when the server refuses or can't be reached. Then nothing has changed.</summary>
    public static async Task<bool> Change(string field, int delta, string reason, string key)
    {
        if (!await DurableOutboundQueue.TellAll(QueueItemType.WalletMutatePersistentCurrency))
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
}
