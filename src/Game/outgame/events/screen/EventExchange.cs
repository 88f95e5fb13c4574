using OutGame.Backend;

/// <summary>Leads from an event's page to the event's own page of the exchange shop.</summary>
static class EventExchange
{
    /// <summary>
    /// Looks for such a page, where everything is paid with the event's coin. Null when there is one, and otherwise the
    /// key of what the player reads.
    /// </summary>
    public static async Task<string?> WhyShut(GenericEventStatus status)
    {
        bool isKnown = await ShopManager.Instance.Exchange.Refresh(force: false);
        ItemIDType? coin = AccountItems.ItemOf(status.currencyRewardKey);
        bool isOpen = ShopManager.Instance.Exchange.Pages.Any(page =>
            page is { IsForEvent: true, IsScopedCurrencyPage: false, IsOpen: true, CostItems.Count: > 0 }
            && page.PageId == status.exchangePageId
            && page.CostItems.All(cost => AccountItems.ItemOf(cost.ItemKey) == coin)
        );
        return isOpen ? null
            : isKnown ? "UI_EventNotActive_Info"
            : SystemMessages.Unreachable;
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
