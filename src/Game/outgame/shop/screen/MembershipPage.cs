using Engine;
using OutGame.IAP;

/// <summary>The gift of the day, and all memberships. Those that one hasn't come first.</summary>
public sealed class MembershipPage : Component
{
    const float LetterSeconds = 1.5f;

    /// <summary>In the order in which they stand when one has none.</summary>
    public required MembershipCard adRemoval,
        goldenGoblin,
        fullness,
        mining;

    ShopManager? _shop;

    protected override void Enabled()
    {
        if ((_shop = ShopManager.Instance) is { } shop)
            shop.OnShopDataRefreshed += Show;
        IAPManager.OnCatalogLoaded += Show;
        IAPManager.OnStoreProductsFetched += Show;
        IAPManager.MembershipPurchaseSucceeded += Bought;
        Show();
    }

    protected override void Disabled()
    {
        if (_shop is { } shop)
            shop.OnShopDataRefreshed -= Show;
        IAPManager.OnCatalogLoaded -= Show;
        IAPManager.OnStoreProductsFetched -= Show;
        IAPManager.MembershipPurchaseSucceeded -= Bought;
    }

    void Show()
    {
        if (_shop is not { } shop)
            return;
        adRemoval.Show(shop.MembershipAdRemovalExpiresAt);
        goldenGoblin.Show(shop.MembershipGoldenGoblinExpiresAt);
        fullness.Show(shop.MembershipFullnessExpiresAt);
        mining.Show(shop.MembershipMiningExpiresAt);
        int place = 0;
        foreach (MembershipCard card in (MembershipCard[])[adRemoval, goldenGoblin, fullness, mining])
            if (!card.IsHis)
                card.Object.Place = place++;
        foreach (MembershipCard card in (MembershipCard[])[adRemoval, goldenGoblin, fullness, mining])
            if (card.IsHis)
                card.Object.Place = place++;
    }

    void Bought(string product)
    {
        _shop?.OnMembershipPurchased(product);
        // Its letter is on the way.
        if (IAPManager.IsRenewableMembership(product))
            After(LetterSeconds, static () =>
                FixedCanvasManager.InstanceOrNone?.RequestCampPinRefresh(CampPinTarget.Post)
            );
    }
}
