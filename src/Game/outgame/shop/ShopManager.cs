using Engine;
using OutGame.Ads;
using OutGame.Auth;
using OutGame.Backend;

/// <summary>
/// The shop, and what the server tells of it. Each part, such as <see cref="Gems"/>, keeps its own state; the other
/// public members are single lines that lead to a part.
/// </summary>
public partial class ShopManager : Singleton<ShopManager>, IForgetsAccount
{
    public ShopManager()
    {
        Members = new(this);
        Packages = new(this);
        Orders = new(Exchange);
    }

    public MembershipTimes Members { get; }
    public DailyGemGift Gems { get; } = new();
    public DailyFreeBoxes Box { get; } = new();
    public DailyTickets Tickets { get; } = new();
    public OutGame.Backend.DimensionBanners Banners { get; } = new();
    public PackagesLeft Packages { get; }

    /// <summary>Memberships or packages were told anew.</summary>
    public event Action? OnShopDataRefreshed;

    /// <summary>
    /// Null for a player who needs no advertisements and gets each reward at once, and until the server has said so.
    /// </summary>
    public static AdsManager? Ads => Instance.Members.HasToWatch ? AdsManager.Instance : null;

    /// <summary>Ends when the server has told what the shop begins with, or can't be reached.</summary>
    public Task? InitialShopSyncTask { get; private set; }

    public Task Initialize() =>
        InitialShopSyncTask = Task.WhenAll(
            SyncMembershipFromCloudAsync(force: false),
            Gems.Read(),
            Box.Read(),
            Banners.Read(force: false),
            Banners.ReadProgress(),
            Packages.Read(isForced: false)
        );

    public static void ClearAccountScopedCache()
    {
        Instance.Members.Forget();
        Instance.Exchange.Forget();
        Instance.Gems.Forget();
        Instance.Box.Forget();
        Instance.Tickets.Forget();
        Instance.Banners.Forget();
        Instance.Packages.Forget();
    }

    /// <summary>
    /// Forgets the exchange and the season at the border, since another release channel may have others.
    /// </summary>
    public static void ResetForReleaseChannelChange()
    {
        BorderBlockadeService.ClearAccountScopedCache();
        BackendClients.Shop.InvalidateExchangeShopConfigCache();
        Instance.Exchange.Forget();
    }

    internal void TellRefreshed() => OnShopDataRefreshed.Tell("shop");

    void IForgetsAccount.ForgetAccount() => ClearAccountScopedCache();

    protected override void Created()
    {
        base.Created();
        // The shop subscribes before any screen does, so the counts are new by the time the screens hear of the change.
        if (IsAlive)
            ExchangePendingOverlay.OnChanged += Exchange.Recount;
    }

    protected override void Update()
    {
        Gems.Look(Clock);
        Box.Look(Clock);
        Tickets.Look(Clock);
    }

    protected override void Destroyed()
    {
        ExchangePendingOverlay.OnChanged -= Exchange.Recount;
        base.Destroyed();
    }
}
