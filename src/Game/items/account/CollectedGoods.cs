/*
 * Changes the counts of collected goods in two ways. TryChangeAtOnce alters the save first, tells
 * the listeners and leaves a message for the server in the durable queue. Change has that queue
 * told first, asks the server and takes over its answer; only event coins go the quick way there.
 * Both refuse what FieldOf has no name for.
 */
using Engine;
using OutGame.Auth;
using OutGame.Backend;

/// <summary>Food, coins of events and fragments, which the account collects.</summary>
public sealed class CollectedGoods : IThingPlace
{
    /// <summary>The item's name in the save and at the server; null for an item that isn't collected.</summary>
    public static string? FieldOf(ItemIDType item) =>
        AccountItems.Of(item) is { Place: ItemPlace.Collection } known ? known.Name : null;

    public bool TryChangeAtOnce(ItemIDType thing, int amount, string reason, string? key)
    {
        SaveLoadDataManager save = SaveLoadDataManager.Instance;
        // The delta is applied last, so a zero amount, a missing account or an item without a
        // field leaves the save alone. A null or negative result also ends here, before anyone is
        // told or anything is queued.
        if (
            amount == 0
            || AuthRuntimeContext.Uid.Length == 0
            || FieldOf(thing) is not { } field
            || save.ApplyConsumablePersistentLocalDelta(field, amount) is not (>= 0 and var count)
        )
            return false;
        ItemManager.Instance.NotifyItemCountChanged(thing, count);
        if (amount > 0)
            save.MarkPendingCollectionInventoryPin();
        DurableOutboundQueue.Leave(
            QueueItemType.WalletMutatePersistentCurrency,
            FoundThings.KeyOf(key),
            new DurableOutboundQueue.WalletMutatePersistentCurrencyPayload
            {
                field = field,
                delta = amount,
                reason = reason,
            }
        );
        return true;
    }

    public async Task<bool> Change(ItemIDType thing, int amount, string reason, string? key)
    {
        // Coins of events are counted while the hero plays, so nobody waits for them.
        if (thing == ItemIDType.EventCoin)
            return Game.Own<FoundThings>().Once(key, one => TryChangeAtOnce(thing, amount, reason, one));
        // Changes still in the queue must be told first, or the server would answer with a count
        // that lacks them.
        if (
            amount == 0
            || FieldOf(thing) is not { } field
            || !await DurableOutboundQueue.TellAll(QueueItemType.WalletMutatePersistentCurrency)
        )
            return false;
        var request = new WalletMutatePersistentCurrencyRequest
        {
            field = field,
            delta = amount,
            reason = reason,
        };
        ServerAnswer<WalletPersistentStateResponse> answer = await BackendClient.Pay(
            request,
            BackendClients.Wallet.MutatePersistentCurrencyAsync,
            wish: $"collected:{field}:{amount}:{reason}:{key}",
            newKey: FoundThings.KeyOf(key)
        );
        if (!KarmaShopRecords.TryTake(answer.Said, answer.Asked))
            return false;
        RewardSettlement.MarkExact(RewardSettlement.PersistentBarrierKey(field));
        // New fragments may now fill a box. TryChangeAtOnce doesn't convert them; FoundThings.Give
        // does that after it.
        if (amount > 0)
        {
            SaveLoadDataManager.Instance.MarkPendingCollectionInventoryPin();
            await ItemManager.Instance.Fragments.ConvertAll();
        }
        return true;
    }
}
