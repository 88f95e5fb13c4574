using Engine;
using OutGame.Backend;

/// <summary>
/// Buys things for star gems, from the shop or from any screen that lacks some. Gems that were taken but aren't counted yet are among
/// those that he sees and chooses by; only counted ones pay, so a purchase may wait for them.
/// </summary>
static class GemPurchase
{
    const float MessageSeconds = 2;

    static PopupCanvasManager? Hub => PopupCanvasManager.InstanceOrNone;

    public static void Ask(ItemIDType item, int preferredQuantity = 1)
    {
        if (UserCurrencyManager.Rules.shop.Find(good => good.item == item) is { } good) Ask(item, good.gems, preferredQuantity);
    }

    public static void Ask(ItemIDType item, int price, int preferredQuantity)
    {
        int gems = RewardSettlement.GetDisplayStarGem();
        if (DataManager.Instance?.ItemDB is not { } items || items.GetItemByID((int)ItemIDType.StarGem) is not { } coin || items.GetItemByID((int)item) is not { } thing) return;
        if (gems < price) Hub?.OpenShopWithCurrencyTab();
        else Hub?.OpenExchangeConfirmPopupForDirectPurchase(coin, thing, price, gems, int.MaxValue, quantity => Buy(item, price, quantity), Math.Max(1, preferredQuantity), ShopGood.MostAtOnce);
    }

    /// <summary>False, and the question stays.</summary>
    static async Task<bool> Buy(ItemIDType item, int price, int quantity)
    {
        if (UserCurrencyManager.InstanceOrNone is not { } purse) return false;
        ExchangeConfirmPopupUI question = Popups.Get<ExchangeConfirmPopupUI>();
        // Whoever closes it or chooses another number meanwhile doesn't want this any more.
        switch (await RewardSettlement.EnsureSpendableAsync("StarGem", price * quantity, () => purse.StarGem, () => question is { IsAlive: true, IsOpen: true } && question.Quantity == quantity))
        {
            case RewardSettlement.SpendGate.Abandoned: return false;
            case RewardSettlement.SpendGate.RetryLater:
                Hub?.ShowSystemMessage("UI_PurchaseFailed_Info", MessageSeconds);
                return false;
            case RewardSettlement.SpendGate.Shortage:
                question.Close();
                Hub?.OpenShopWithCurrencyTab();
                return false;
        }
        if (!await purse.Purchases.Buy($"{item}", quantity))
        {
            // Without an answer it may be paid, and the next press of the same asks.
            Hub?.ShowSystemMessage(Payments.IsOpen(ShopPurchases.WishOf($"{item}", quantity)) ? Refusals.Unanswered : "UI_PurchaseFailed_Info", MessageSeconds);
            return false;
        }
        Hub?.OpenRewardPopup([new(item, quantity)]);
        return true;
    }
}
