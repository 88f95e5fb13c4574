using OutGame.Ads;
using OutGame.Auth;
using OutGame.Backend;

/// <summary>
/// The shop, and what the server tells of it. Each part keeps its own state, and tells its own listeners when that has
/// changed.
/// </summary>
public partial class ShopManager : Singleton<ShopManager>, IForgetsAccount
{
    readonly List<IShopPart> _parts = [];

    public ShopManager()
    {
        Members = Add(new MembershipTimes());
        Exchange = Add(new ExchangeCatalogue());
        Gems = Add(new DailyGemGift());
        Box = Add(new DailyFreeBoxes());
        Tickets = Add(new DailyTickets());
        Add(new WeeklyChoice());
        Boards = Add(new PrizeBoards());
        Packages = Add(new PackagesLeft());
        Orders = new(Exchange);
    }

    public MembershipTimes Members { get; }
    public ExchangeCatalogue Exchange { get; }
    public DailyGemGift Gems { get; }
    public DailyFreeBoxes Box { get; }
    public DailyTickets Tickets { get; }
    public PrizeBoards Boards { get; }
    public PackagesLeft Packages { get; }
    public ExchangeOrders Orders { get; }

    /// <summary>Everything in the shop that costs nothing.</summary>
    public IEnumerable<IFreeGift> Gifts => _parts.OfType<IFreeGift>();

    static PendingExchanges Exchanges => Engine.Game.Own<PendingExchanges>();

    /// <summary>
    /// Null for a player who needs no advertisements and gets each reward at once, and until the server has said so.
    /// </summary>
    public static AdsManager? Ads => Instance.Members.HasToWatch ? AdsManager.Instance : null;

    /// <summary>Ends when the server has told what the shop begins with, or can't be reached.</summary>
    public Task? InitialShopSyncTask { get; private set; }

    public Task Initialize() => InitialShopSyncTask = ReadForCamp(isForced: false);

    /// <inheritdoc cref="IShopPart.ReadForCamp"/>
    public Task ReadForCamp(bool isForced) => Task.WhenAll(_parts.Select(part => part.ReadForCamp(isForced)).ToList());

    public void ForgetAccount()
    {
        foreach (IShopPart part in _parts)
            part.Forget();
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

    protected override void Created()
    {
        base.Created();
        // The shop subscribes before any screen does, so the counts are new by the time the screens hear of the change.
        if (IsAlive)
            Exchanges.Changed += Exchange.Recount;
    }

    protected override void Update()
    {
        foreach (IShopPart part in _parts)
            part.Look(Clock);
    }

    protected override void Destroyed()
    {
        Exchanges.Changed -= Exchange.Recount;
        base.Destroyed();
    }

    /// <summary>Every part is looked after by the shop, and a gift among them also has its dots.</summary>
    T Add<T>(T part)
        where T : IShopPart
    {
        _parts.Add(part);
        return part;
    }
}
