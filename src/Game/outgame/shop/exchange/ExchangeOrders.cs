using Engine;
using OutGame.Auth;

namespace OutGame.Backend;

/// <summary>
/// Makes exchanges. What was chosen is there at once, and the server hears of it as soon as it can be reached.
/// </summary>
public sealed class ExchangeOrders(ExchangeCatalogue catalogue)
{
    /// <summary>Whether the account that has asked for an exchange still plays.</summary>
    /// <param name="item">Null checks the account alone.</param>
    public static bool IsOfWhoPlays(int account, string uid, QueueItem? item) =>
        account == AccountScopedCacheCoordinator.CurrentGeneration
        && uid == AuthRuntimeContext.Uid
        && (string.IsNullOrEmpty(item?.uid) || item.uid == AuthRuntimeContext.Uid);

    /// <summary>Tells the player why nothing was exchanged.</summary>
    public static void TellRefusal(string error, ItemIDType cost)
    {
        if (error is "ERR_INSUFFICIENT_CURRENCY" or "FAILED_PRECONDITION")
            Price.TellShortage(cost);
        else
            Refusals.TellUnpaid(error);
    }

    static PendingExchanges Exchanges => Game.Own<PendingExchanges>();
    static ExchangeSettlement Settlement => Game.Own<ExchangeSettlement>();

    /// <summary>
    /// Makes an exchange. False, and nothing has changed, when the offer doesn't allow it; the player reads of a
    /// shortage.
    /// </summary>
    public async Task<bool> Make(ExchangeShopItemData cost, ExchangeShopItemData reward, int quantity)
    {
        if (quantity < 1 || cost.Amount < 1 || reward.Amount < 1 || string.IsNullOrWhiteSpace(cost.ExchangeId))
            return Refuse("the offer or the number is empty");
        if (AccountItems.ItemOf(cost.ItemKey) is not { } paid || AccountItems.ItemOf(reward.ItemKey) is not { } got)
            return Refuse("this release doesn't know the price or the reward");
        if (quantity > cost.Left)
            return Refuse("fewer are left");
        ExchangeShopPageData? page = catalogue.Find(cost.ExchangeId)?.Page;
        if (page is { IsOpen: false })
        {
            // The server would refuse it, but without a line the player would have the goods until then.
            Refusals.TellUnpaid("ERR_EXCHANGE_CLOSED");
            return false;
        }
        long price = (long)cost.Amount * quantity;
        if (price > ExchangeFunds.SpendableOn(page, paid))
        {
            Price.TellShortage(paid);
            return false;
        }
        string uid = AuthRuntimeContext.Uid;
        if (uid.Length == 0)
            return Refuse("nobody is signed in");
        return await Send(
            uid,
            new()
            {
                exchangeId = cost.ExchangeId,
                pageId = page?.PageId ?? "",
                currencyAccountId = page?.CurrencyAccountId ?? "",
                quantity = quantity,
                costItemKey = cost.ItemKey,
                totalCost = (int)price,
                costItemIdType = (int)paid,
                rewardItemKey = reward.ItemKey,
                totalReward = (int)Math.Min(int.MaxValue, (long)reward.Amount * quantity),
                rewardItemIdType = (int)got,
            }
        );

        bool Refuse(string why)
        {
            Log.Warning($"[exchange] {quantity} of \"{cost.ExchangeId}\" can't be had: {why}");
            return false;
        }
    }

    /// <summary>Takes over an exchange that the server has made.</summary>
    public async Task TakeOver(ShopExecuteExchangePayload exchange, ShopExecuteExchangeResponseFb told, QueueItem item)
    {
        // Once the price is subtracted from the page's balance, it must no longer be set aside as well.
        if (
            exchange.currencyAccountId.Length > 0
            && catalogue.TakeBalance(told, exchange.exchangeId, exchange.currencyAccountId)
        )
            Exchanges.CountCost(item);
        bool areAllSettled = await Settlement.TakeOver(exchange, item);
        if (areAllSettled)
        {
            // The reward is new in the bag, unless another account plays by now.
            if (item.uid == AuthRuntimeContext.Uid)
                SaveLoadDataManager.Instance.MarkPendingCollectionInventoryPin();
            await ReadPages();
        }
        // The event that counts shells shows its own number, which may be older.
        if (
            (ItemIDType)exchange.costItemIdType == ItemIDType.EventCoin
            || (ItemIDType)exchange.rewardItemIdType == ItemIDType.EventCoin
        )
            ShellCollectEventService.Instance.ApplyExternalEventCoinBalance(
                ItemManager.Instance.GetItemCount(ItemIDType.EventCoin)
            );
    }

    /// <summary>
    /// Takes back an exchange that the server refuses, or never hears of. What is known here may be wrong, so it is
    /// read anew.
    /// </summary>
    public async Task TakeBack(ShopExecuteExchangePayload exchange, ShopExecuteExchangeResponseFb? told)
    {
        if (told is not null)
            catalogue.TakeBalance(told, exchange.exchangeId, exchange.currencyAccountId);
        await ExchangeSettlement.ReadAnew(exchange);
        await ReadPages();
    }

    /// <summary>Shows the reward as soon as the exchange is kept on this machine, and can't be forgotten.</summary>
    async Task<bool> Send(string uid, ShopExecuteExchangePayload exchange)
    {
        IReadOnlyList<RewardPopup.RewardItemData> promised =
        [
            new((ItemIDType)exchange.rewardItemIdType, exchange.totalReward),
        ];
        bool isKept = await Exchanges.Take(
            uid,
            PurseCalls.KeyOf($"shop_exchange:{exchange.exchangeId}:q:{exchange.quantity}"),
            exchange,
            promised
        );
        if (!isKept)
        {
            Log.Warning($"[exchange] {exchange.quantity} of \"{exchange.exchangeId}\" could not be kept");
            Refusals.TellUnpaid();
            return false;
        }
        PopupCanvasManager.Instance.rewards.Show(promised);
        DurableOutboundQueue.TryFlushAsync(uid).Watch("telling the server of an exchange");
        return true;
    }

    /// <summary>Reads the pages anew, if they were read before.</summary>
    Task ReadPages() => catalogue.IsFetched ? catalogue.Refresh(force: true) : Task.CompletedTask;
}
