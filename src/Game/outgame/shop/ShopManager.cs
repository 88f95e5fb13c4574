using Engine;
using OutGame.Backend;

/// <summary>The shop, and what the server tells of it. Each of its subjects keeps its own state; what others call is one line that leads there.</summary>
public partial class ShopManager : Singleton<ShopManager>
{
    public ShopManager()
    {
        (Members, Orders) = (new(this), new(Exchange));
        Packages.Changed += TellRefreshed;
    }

    public Memberships Members { get; }
    public DailyGems Gems { get; } = new();
    public FreeBox Box { get; } = new();
    public DimensionBanners Banners { get; } = new();
    public PackageAvailability Packages { get; } = new();

    /// <summary>Memberships or packages were told anew.</summary>
    public event Action? OnShopDataRefreshed;

    /// <summary>Null where none can be shown, and for whoever needs none: he gets the reward at once.</summary>
    public static IRewardedAds? Ads => InstanceOrNone is { IsAdRemovalActive: true } ? null : Game.Find<IRewardedAds>();

    /// <summary>Ends when the server has told what the shop begins with, or can't be reached.</summary>
    public Task? InitialShopSyncTask { get; private set; }

    public Task Initialize() => InitialShopSyncTask = Task.WhenAll(SyncMembershipFromCloudAsync(force: false), Gems.Read(), Box.Read(), Banners.Read(force: false), Banners.ReadProgress(), Packages.Read(isNew: false));

    public static void ClearAccountScopedCache()
    {
        if (InstanceOrNone is not { } shop) return;
        shop.Members.Forget();
        shop.Exchange.Forget();
        shop.Gems.Forget();
        shop.Box.Forget();
        shop.Banners.Forget();
        shop.Packages.Forget();
    }

    /// <summary>False when the server refuses or can't be reached.</summary>
    public Task<bool> PurchaseShopItemAsync(string itemTypeStr, int quantity) => UserCurrencyManager.Instance?.PurchaseShopItemSecureAsync(itemTypeStr, quantity) ?? Task.FromResult(false);

    /// <summary>The membership has brought its gems of today, or the server says why not.</summary>
    /// <param name="newStarGemBalance">0 when it isn't told.</param>
    /// <param name="newAccelerationTicketBalance">-1 when it isn't told.</param>
    public void ApplyDailyStarGemServerResult(long newStarGemBalance, int newAccelerationTicketBalance)
    {
        RewardSettlement.ApplyConfirmed(DailySupply.From(newStarGemBalance > 0 ? newStarGemBalance : -1, newAccelerationTicketBalance), freshGrant: true);
        RefreshDailyStarGemStatusAsync().Watch("asking for the gems of the day");
    }

    /// <summary>Whether the gems of today can be taken.</summary>
    public Task RefreshDailyStarGemStatusAsync() => Gems.Read();

    internal void TellRefreshed() => OnShopDataRefreshed?.Invoke();

    protected override void Created()
    {
        base.Created();
        // The first to hear of it: all that show an offer ask for what is left of it.
        if (IsAlive) ExchangePendingOverlay.OnChanged += Exchange.Recount;
    }

    protected override void Update()
    {
        Gems.Look(Clock);
        Box.Look(Clock);
    }

    protected override void Destroyed()
    {
        ExchangePendingOverlay.OnChanged -= Exchange.Recount;
        base.Destroyed();
    }
}
