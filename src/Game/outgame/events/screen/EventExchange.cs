using OutGame.Backend;

/// <summary>Leads from an event's page to the event's own page of the exchange shop.</summary>
static class EventExchange
{
    /// <summary>Whether there is such a page, where everything is paid with the event's coin.</summary>
    public static async Task<bool> IsOpen(GenericEventStatus status)
    {
        await ShopManager.Instance.Exchange.Refresh(force: false);
        ItemIDType? coin = AccountItems.ItemOf(status.currencyRewardKey);
        return ShopManager.Instance.Exchange.Pages.Any(page =>
            page is { IsForEvent: true, IsScopedCurrencyPage: false, IsOpen: true, CostItems.Count: > 0 }
            && page.PageId == status.exchangePageId
            && page.CostItems.All(cost => AccountItems.ItemOf(cost.ItemKey) == coin)
        );
    }

    public static void Open(GenericEventStatus status)
    {
        Popups
            .Get<ExchangePopupUI>()
            .OpenWithEventCoinShopTab(
                status.currencyRewardKey,
                preferredCurrencyAccountId: null,
                status.exchangePageId
            );
        PopupCanvasManager.Instance.OpenExchangeShopPopup();
    }
}
