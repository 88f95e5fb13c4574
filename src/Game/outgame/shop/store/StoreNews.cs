using Engine;

namespace OutGame.IAP;

/// <summary>Tells screens what has changed. A screen may listen before there is a store.</summary>
sealed class StoreNews
{
    public event Action? CatalogLoaded,
        ProductsFetched,
        OrdersChanged;
    public event Action<string>? MembershipBought,
        PassBought;

    public static StoreNews Now => Game.Own<StoreNews>();

    public void TellCatalog() => CatalogLoaded.Tell("store");

    public void TellProducts() => ProductsFetched.Tell("store");

    public void TellOrders() => OrdersChanged.Tell("store");

    public void TellMembership(string product) => MembershipBought.Tell(product, "store");

    public void TellPass(string pass) => PassBought.Tell(pass, "store");
}
