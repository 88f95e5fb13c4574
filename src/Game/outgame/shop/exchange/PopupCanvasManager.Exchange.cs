public sealed partial class PopupCanvasManager
{
    public void OpenExchangeShopPopup() => Popups.Open<ExchangePopupUI>();

    /// <summary>On the page of that event. When it isn't there yet, the shop turns to it as soon as it is.</summary>
    /// <param name="preferredCostItemId">What is paid with there, as the server calls it.</param>
    /// <param name="preferredCurrencyAccountId">The page's own money, if it has any.</param>
    public void OpenExchangeShopPopupForEventCoin(string? preferredCostItemId, string? preferredCurrencyAccountId)
    {
        Popups.Get<ExchangePopupUI>().OpenWithEventCoinShopTab(preferredCostItemId, preferredCurrencyAccountId, null);
        OpenExchangeShopPopup();
    }
}
