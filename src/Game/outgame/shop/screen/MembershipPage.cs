using Engine;
using OutGame.IAP;

/// <summary>The gift of the day, and all memberships. Those that the player doesn't have come first.</summary>
public sealed class MembershipPage : Component
{
    const float LetterSeconds = 1.5f;

    /// <summary>The cards in the order in which they stand for a player without any membership.</summary>
    public required MembershipCard adRemoval,
        goldenGoblin,
        fullness,
        mining;

    static ShopManager Shop => ShopManager.Instance;

    protected override void Enabled()
    {
        Shop.OnShopDataRefreshed += Show;
        IAPManager.OnCatalogLoaded += Show;
        IAPManager.OnStoreProductsFetched += Show;
        IAPManager.MembershipPurchaseSucceeded += Bought;
        Show();
    }

    protected override void Disabled()
    {
        Shop.OnShopDataRefreshed -= Show;
        IAPManager.OnCatalogLoaded -= Show;
        IAPManager.OnStoreProductsFetched -= Show;
        IAPManager.MembershipPurchaseSucceeded -= Bought;
    }

    /// <summary>A membership that has ended can be bought again.</summary>
    protected override void Update()
    {
        if (adRemoval.Look() | goldenGoblin.Look() | fullness.Look() | mining.Look())
            Show();
    }

    void Show()
    {
        adRemoval.Show(Shop.MembershipAdRemovalExpiresAt);
        goldenGoblin.Show(Shop.MembershipGoldenGoblinExpiresAt);
        fullness.Show(Shop.MembershipFullnessExpiresAt);
        mining.Show(Shop.MembershipMiningExpiresAt);
        int place = 0;
        MembershipCard[] cards = [adRemoval, goldenGoblin, fullness, mining];
        foreach (MembershipCard card in cards.OrderBy(static card => card.IsOwned))
            card.Object.Place = place++;
    }

    void Bought(string product)
    {
        Shop.OnMembershipPurchased(product);
        // A letter with its first gift is on the way, and gets its dot when it is there.
        if (IAPManager.IsRenewableMembership(product))
            After(LetterSeconds, static () =>
                FixedCanvasManager.InstanceOrNone?.RequestCampPinRefresh(CampPinTarget.Post)
            );
    }
}
