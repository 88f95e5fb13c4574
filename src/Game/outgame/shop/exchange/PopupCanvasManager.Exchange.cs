public sealed partial class PopupCanvasManager
{
    public void OpenExchangeShopPopup() => Popups.Open<ExchangePopupUI>();

    /// <summary>
    /// Opens the exchange on the page of an event. If that isn't there yet, the shop turns to it as soon as it is.
    /// </summary>
    /// <param name="preferredCostItemId">The server's name of the thing that is paid with there.</param>
    /// <param name="preferredCurrencyAccountId">The page's own currency, if it has one.</param>
    public void OpenExchangeShopPopupForEventCoin(string? preferredCostItemId, string? preferredCurrencyAccountId)
    {
        Popups.Get<ExchangePopupUI>().OpenWithEventCoinShopTab(preferredCostItemId, preferredCurrencyAccountId, null);
        OpenExchangeShopPopup();
    }
}
