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
        view.rerollAdButton.Clicked += RerollAfterAd;
        view.rerollAdFreeButton.Clicked += RerollForNothing;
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
        view.rerollAdButton.isPressable = !IsAdRunning;
    }

    /// <summary>Whatever the ad still answers, it brings no new goods any more.</summary>
    public void ForgetAd() => IsAdRunning = false;

    void RerollAfterAd()
    {
        // The player may have got rid of ads since the buttons were drawn.
        if (ShopManager.Ads is not { } ads)
        {
            RerollForNothing();
            return;
        }
        if (IsAdRunning || shop.Stock is not { RerollCount: 0, IsOwing: false } stock)
            return;
        IsAdRunning = true;
        shop.Refresh();
        ads.ShowRewardedAd(
            AdPlacement.ShopMcReroll,
            () => End(() => shop.Reroll(stock)),
            () => End(() => PopupCanvasManager.Instance.ShowSystemMessage("ad_load_failed")),
            () => End(null)
        );

        void End(Action? then)
        {
            if (!IsAdRunning)
                return;
            IsAdRunning = false;
            // The hero may have entered another room meanwhile.
            if (shop.Stock == stock)
                then?.Invoke();
            shop.Refresh();
        }
    }

    void RerollForNothing()
    {
        if (!IsAdRunning && shop.Stock is { RerollCount: 0, IsOwing: false } stock)
            shop.Reroll(stock);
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
