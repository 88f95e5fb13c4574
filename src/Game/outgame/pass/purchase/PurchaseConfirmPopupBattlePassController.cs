/*
 * Open clears the popup, shows it and starts a load that fills in price, button and reward preview
 * from the pass detail. Pressing the button only hands the pass and product ids to the store; the
 * result comes back through the store's events, which are listened to between Enabled and
 * Disabled. A request number shared by Open, Disabled and the load decides whether an answer still
 * counts.
 */
using Engine;
using OutGame.Backend;
using OutGame.IAP;
using static PassService;

/// <summary>
/// Shows what the special side of a pass costs, and which rewards it would bring at once. The store does the rest, and
/// tells the player itself if something goes wrong.
/// </summary>
public sealed class PurchaseConfirmPopupBattlePassController : Component
{
    const int MostColumns = 3;

    public required Text priceText;
    public required Rows rewardContentRoot;
    public required Box none;
    public required Button confirmButton;

    string _currentPassId = "",
        _currentIapProductId = "";
    int _previewRequestVersion;

    public void Open(string passId)
    {
        _currentPassId = passId;
        _currentIapProductId = "";
        confirmButton.isPressable = false;
        priceText.Value = "";
        rewardContentRoot.Object.IsOn = false;
        none.Object.IsOn = false;
        Object.Need<PurchaseConfirmPopupBattlePassUI>().Open();
        LoadAndShowRewardPreviewAsync(++_previewRequestVersion).Watch("looking at the special side");
    }

    /// <summary>
    /// Reads both ids when pressed, so this one handler serves whichever pass was opened last.
    /// </summary>
    protected override void Created() =>
        confirmButton.Authored += () => IAPManager.Instance.PurchaseBattlePass(_currentPassId, _currentIapProductId);

    protected override void Enabled()
    {
        IAPManager.BattlePassPurchaseSucceeded += OnBattlePassPurchaseSucceeded;
        IAPManager.OnPendingOrderStateChanged += ShowPrice;
    }

    protected override void Disabled()
    {
        // Makes a load still under way stale, so that it can't fill or close the popup later.
        _previewRequestVersion++;
        IAPManager.BattlePassPurchaseSucceeded -= OnBattlePassPurchaseSucceeded;
        IAPManager.OnPendingOrderStateChanged -= ShowPrice;
    }

    async Task LoadAndShowRewardPreviewAsync(int request)
    {
        BattlePassDetail? pass = await GetBattlePassDetailAsync(_currentPassId, forceRefresh: false);
        // A newer Open or a Disabled during the wait has raised the number, and this answer may
        // belong to another pass.
        if (request != _previewRequestVersion)
            return;
        if (pass is null)
        {
            Object.Need<PurchaseConfirmPopupBattlePassUI>().Close();
            Refusals.Tell();
            return;
        }
        _currentIapProductId = pass.iapProductId;
        IAPManager store = IAPManager.Instance;
        ShowPrice();
        confirmButton.isPressable = store.IsProductPubliclyAvailable(_currentIapProductId);
        int reached = GetReachedPassLevel(pass);
        // Sums the unclaimed special rewards up to the reached level by item type. With level 2
        // claimed and 5 reached, levels 3 to 5 count, and 100 and 50 of one item become a single
        // 150.
        List<BattlePassTierReward> rewards =
        [
            .. pass
                .tiers.Where(tier => pass.premiumClaimedLevel < tier.tier && tier.tier <= reached)
                .SelectMany(static tier => tier.premiumRewards)
                .GroupBy(
                    static reward => ItemManager.CanonicalToItemIDType(reward.type),
                    static reward => reward.amount
                )
                .OrderBy(static sum => (int)sum.Key)
                .Select(static sum => new BattlePassTierReward { type = $"{sum.Key}", amount = sum.Sum() }),
        ];
        rewardContentRoot.Object.IsOn = rewards.Count > 0;
        none.Object.IsOn = rewards.Count == 0;
        // No rewards still give 1 column, 2 give 2, and 7 give 3.
        rewardContentRoot.columns = Math.Clamp(rewards.Count, 1, MostColumns);
        rewardContentRoot.Show(rewards, static (PassRewardItemSlot slot, BattlePassTierReward reward) =>
            slot.Setup(reward, isLocked: false, canClaim: false, isClaimed: false)
        );
    }

    void ShowPrice()
    {
        // The id is empty until the pass has loaded, so an order event before then leaves the
        // price blank.
        if (_currentIapProductId.Length > 0)
            priceText.Value = IAPManager.Instance.PriceOrOrder(_currentIapProductId);
    }

    void OnBattlePassPurchaseSucceeded(string passId)
    {
        if (passId.Equals(_currentPassId, StringComparison.OrdinalIgnoreCase))
            Object.Need<PurchaseConfirmPopupBattlePassUI>().Close();
    }
}
