using Engine;
using OutGame.Ads;

/// <summary>
/// The buttons that bring new goods. The first time that costs an ad, or nothing for players without ads. After that it
/// costs gold.
/// </summary>
sealed class ShopRerolls(ShopPopupController shop)
{
    public bool IsAdRunning { get; private set; }

    public void Bind(NPCShopPopupUI view)
    {
        foreach (Button button in new[] { view.rerollAdButton, view.rerollAdFreeButton })
            button.Clicked += () => RerollFirst().Watch("new goods for an advertisement");
        view.rerollGoldButton.Clicked += RerollForGold;
        view.rerollGoldCostText.Value = AnimatedCurrencyDisplay.FormatNumber(shop.goods.rerollGold);
    }

    /// <param name="isOffered">False while something is chosen: other buttons lie there then.</param>
    public void Show(NPCShopPopupUI view, ShopStock stock, bool isOffered)
    {
        bool isFirst = stock.RerollCount == 0;
        view.rerollAdButton.Object.IsOn = isOffered && isFirst && ShopManager.Ads is not null;
        view.rerollAdFreeButton.Object.IsOn = isOffered && isFirst && ShopManager.Ads is null;
        view.rerollGoldButton.Object.IsOn = isOffered && !isFirst;
        view.rerollGoldButton.Object.Need<ButtonFace>().OnlyRefuses = ItemManager.Instance.Gold < shop.goods.rerollGold;
        view.rerollAdButton.isPressable = !IsAdRunning;
    }

    /// <summary>Whatever the ad still answers, it brings no new goods any more.</summary>
    public void ForgetAd() => IsAdRunning = false;

    async Task RerollFirst()
    {
        if (IsAdRunning || shop.Stock is not { RerollCount: 0, IsOwing: false } stock)
            return;
        IsAdRunning = true;
        shop.Refresh();
        bool isEarned = await AdsManager.Earn(AdPlacement.ShopMcReroll);
        if (!IsAdRunning)
            return;
        IsAdRunning = false;
        // The hero may have entered another room meanwhile.
        if (isEarned && shop.Stock == stock)
            shop.Reroll(stock);
        shop.Refresh();
    }

    void RerollForGold()
    {
        if (IsAdRunning || shop.Stock is not { RerollCount: > 0, IsOwing: false } stock)
            return;
        if (ItemManager.Instance.SpendGold(shop.goods.rerollGold))
            shop.Reroll(stock);
        else
            shop.Refuse();
    }
}
