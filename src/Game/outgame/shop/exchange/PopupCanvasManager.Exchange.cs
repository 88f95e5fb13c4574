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

    /// <summary>Asks how many of an offer.</summary>
    /// <param name="onConfirmAsync">Gets the number. False, and the question stays.</param>
    /// <param name="onClosed">Whatever he has answered.</param>
    public void OpenExchangeConfirmPopup(
        string exchangeId,
        Func<int, Task<bool>> onConfirmAsync,
        int preferredQuantity = 1,
        Action? onClosed = null
    ) => Popups.Get<ExchangeConfirmPopupUI>().PrepareAndOpen(exchangeId, onConfirmAsync, preferredQuantity, onClosed);

    /// <summary>Asks how many of something that another screen sells.</summary>
    public void OpenExchangeConfirmPopupForDirectPurchase(
        Item costItem,
        Item rewardItem,
        int unitCost,
        int ownedCostAmount,
        int remainingPurchaseCount,
        Func<int, Task<bool>> onConfirmAsync,
        int preferredQuantity = 1,
        int maxSelectableQuantity = int.MaxValue
    ) =>
        Popups
            .Get<ExchangeConfirmPopupUI>()
            .PrepareAndOpenDirectPurchase(
                costItem,
                rewardItem,
                unitCost,
                ownedCostAmount,
                remainingPurchaseCount,
                onConfirmAsync,
                preferredQuantity,
                maxSelectableQuantity
            );
}
