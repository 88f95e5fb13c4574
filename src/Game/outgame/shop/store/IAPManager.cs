using System.Diagnostics.CodeAnalysis;
using Engine;
using OutGame.Auth;

namespace OutGame.IAP;

/// <summary>
/// Everything that is sold for money. <see cref="Flow"/> leads from the player's tap to the store, <see cref="Desk"/>
/// hears from the store which orders are paid, <see cref="Check"/> has our server give what was paid for, and
/// <see cref="Grant"/> takes that over. Only then is an order confirmed to the store, so that a purchase survives a
/// killed game, a lost connection and a change of account. <see cref="Orders"/> says where each order stands.
/// </summary>
public sealed partial class IAPManager : Singleton<IAPManager>, IForgetsAccount
{
    public IAPManager()
    {
        Catalog = new();
        Shelf = new(this);
        Orders = new();
        Passes = new(this);
        Flow = new(this);
        Desk = new(this);
        Check = new(this);
        Grant = new(this);
    }

    public static event Action OnCatalogLoaded
    {
        add => StoreNews.Now.CatalogLoaded += value;
        remove => StoreNews.Now.CatalogLoaded -= value;
    }
    public static event Action OnStoreProductsFetched
    {
        add => StoreNews.Now.ProductsFetched += value;
        remove => StoreNews.Now.ProductsFetched -= value;
    }

    /// <summary>Raised when an order waits to be given, or no longer does.</summary>
    public static event Action OnPendingOrderStateChanged
    {
        add => StoreNews.Now.OrdersChanged += value;
        remove => StoreNews.Now.OrdersChanged -= value;
    }

    /// <summary>Raised with the product.</summary>
    public static event Action<string> MembershipPurchaseSucceeded
    {
        add => StoreNews.Now.MembershipBought += value;
        remove => StoreNews.Now.MembershipBought -= value;
    }

    /// <summary>Raised with the pass, and once more for an order that was given before.</summary>
    public static event Action<string> BattlePassPurchaseSucceeded
    {
        add => StoreNews.Now.PassBought += value;
        remove => StoreNews.Now.PassBought -= value;
    }

    /// <summary>The store. A game that has another one adds it before it is first needed.</summary>
    public IStore Store => Game.Find<IStore>() ?? OpenOwnStore();

    internal PackageCatalog Catalog { get; }
    internal StoreShelf Shelf { get; }
    internal OrderBook Orders { get; }
    internal PassPurchases Passes { get; }
    internal PurchaseFlow Flow { get; }
    internal OrderDesk Desk { get; }
    internal OrderCheck Check { get; }
    internal PurchaseGrant Grant { get; }

    // The packages that the server offers.

    public bool HasLoadedPackageCatalogForCurrentContext => Catalog.IsCurrent;

    /// <summary>The server's name for the store.</summary>
    public static string GetCurrentPlatformToken() => "GP";

    public static bool IsLimitedPackageCategory(string category) =>
        PackageWords.CategoryOf(category) == StorePackage.Limited;

    /// <summary>Whether the server's answer says when an offer ends, or that it never does.</summary>
    public static bool IsValidLimitedPackageActivationAck(long firstSeenAt, long expiresAt, int purchaseWindowHours) =>
        firstSeenAt > 0 && (expiresAt > firstSeenAt || expiresAt < 1 && purchaseWindowHours < 1);

    public bool TryGetPackage(string? productId, [NotNullWhen(true)] out PackageEntry? entry) =>
        (entry = Catalog.Find(productId)) is not null;

    public List<PackageEntry> GetPackagesByCategory(string category) => Catalog.OfCategory(category);

    public List<PackageEntry> GetPackagesByRawCategory(string category) => Catalog.OfRawCategory(category);

    /// <returns>Whether an answer came that counts.</returns>
    public async Task<bool> ReloadPackageCatalogAsync(bool forceRefresh)
    {
        bool isNew = await Catalog.Read(forceRefresh);
        Shelf.FetchNew();
        return isNew;
    }

    /// <summary>Forgets everything, since another account plays from now on.</summary>
    public void InvalidatePackageCatalogForAccountChange()
    {
        Flow.End(product: "");
        Orders.Forget();
        Catalog.Forget("another account plays");
    }

    // The store.

    /// <exception cref="InvalidOperationException">
    /// The store knows none of the products. It may also fail with what the store says, or with a time-out.
    /// </exception>
    public Task LoadAndInitializeAsync() => Shelf.Open();

    /// <summary>
    /// Opens the store at the start, beside the game. False when it stays closed; the next purchase tries again.
    /// </summary>
    public Task<bool> TryOpenStoreAsync() => Shelf.TryOpen();

    public bool IsInitialized() => Shelf.IsOpen;

    /// <summary>The price as players read it; "-" for a product that the store doesn't know.</summary>
    public string GetLocalizedPrice(string productId) => Shelf.PriceOf(productId);

    /// <summary>
    /// What the button says that buys a product: its price, or that an order of it is still open. Then the button stays
    /// pressable, since each press has the store asked again.
    /// </summary>
    internal string PriceOrOrder(string product) =>
        Orders.IsWaiting(product) ? Game.Of<Texts>().Get("store.open") : GetLocalizedPrice(product);

    /// <summary>
    /// Whether the store sells a product. Nobody can buy it either while the server allows no more of it
    /// (<see cref="PackagesLeft.CanBuy"/>) or an order of it is open (<see cref="HasPendingFetchedOrder"/>).
    /// </summary>
    public bool IsProductAvailableForPurchase(string productId) => Shelf.Find(productId) is { IsForSale: true };

    /// <summary>
    /// Whether star gems are sold. Without a store there are no prices, and nothing that leads to one.
    /// </summary>
    public static bool SellsStarGems => Instance.IsProductAvailableForPurchase(Product_StarGem_20);

    public bool HasPickupStoreMetadata(string productId) =>
        Shelf.Find(productId) is { IsForSale: true, Price: > 0 } product
        && !string.IsNullOrWhiteSpace(product.PriceText);

    /// <summary>
    /// Whether the server offers a product now. Star gems, skin tickets and a game without advertisements always are.
    /// </summary>
    public bool IsProductPubliclyAvailable(string internalProductId) =>
        FixedCurrencyProductIds.Contains(internalProductId)
        || internalProductId == Product_AdRemoval
        || Catalog.Find(internalProductId) is not null;

    // Buying. What comes of it is told by messages, events and the reward popup.

    public void Purchase(string? productId) => Flow.Buy(productId).Watch("a purchase");

    public void PurchasePickupPackage(string? productId, string? periodId) =>
        Flow.Buy(productId, periodId).Watch("a purchase");

    public void PurchaseBattlePass(string passId, string iapProductId) => Passes.Buy(passId, iapProductId);

    /// <summary>
    /// Whether a product can't be bought again yet: it is paid and not given, or nobody knows what is left of it.
    /// </summary>
    public bool HasPendingFetchedOrderForProduct(string? internalProductId) => Orders.IsWaiting(internalProductId);

    public static bool HasPendingFetchedOrder(string? internalProductId) =>
        Instance.HasPendingFetchedOrderForProduct(internalProductId);

    /// <summary>Notes that the shop knows what is left of all packages.</summary>
    public static void NotifyPackagePurchaseStateRefreshed() => Instance.Orders.PackagesCounted();

    /// <summary>The same for supplies, which wait for nothing else.</summary>
    /// <param name="requestGeneration">Changes nothing.</param>
    public static void NotifyPickupPurchaseAvailabilityRefreshed(int requestGeneration) =>
        NotifyPackagePurchaseStateRefreshed();

    void IForgetsAccount.ForgetAccount() => InvalidatePackageCatalogForAccountChange();

    protected override void Created()
    {
        base.Created();
        if (!IsAlive)
            return;
        Passes.Remember();
        ReleaseChannelContext.OnChannelChanged += ChannelChanged;
    }

    protected override void Destroyed()
    {
        ReleaseChannelContext.OnChannelChanged -= ChannelChanged;
        base.Destroyed();
    }

    void ChannelChanged()
    {
        bool wasRead = Catalog.IsRead;
        Catalog.Forget("another channel");
        ShopManager.ResetForReleaseChannelChange();
        ShopManager.Instance.Packages.Forget();
        // Comes last, since it asks at once what is left, and whatever is cleared later would drop the answer.
        LimitedPackageCampService.ResetForReleaseChannelChange();
        if (wasRead && ReleaseChannelContext.IsResolved)
            ReloadPackageCatalogAsync(forceRefresh: false).Watch("reading the packages of another channel");
    }

    IStore OpenOwnStore()
    {
        var own = new ServerStore();
        Game.Add<IStore>(own);
        return own;
    }
}
