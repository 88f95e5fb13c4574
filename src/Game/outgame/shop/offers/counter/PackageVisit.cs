using Engine;
using OutGame.Backend;
using OutGame.IAP;

/// <summary>
/// A package for a limited time. That begins when the player has really seen it, and he can't buy before the server has
/// confirmed it.
/// </summary>
sealed class PackageVisit(LimitedPackagePopupUI counter, string package, string source)
    : OfferVisit(counter, package, source)
{
    bool _isConfirmed;

    /// <summary>Whether the store has named an order for it. Until then, the player may still cancel.</summary>
    bool _isOrdered;

    public override void Show()
    {
        if (Store.Catalog.Find(Id) is not { } entry)
        {
            Counter.Close();
            return;
        }
        Counter.Lay(entry, LimitedPackagePopupUI.ResolvePackageTitle(Id, entry.Name), about: Id);
        Counter.buy.Object.IsOn = Store.IsProductAvailableForPurchase(Id) && Offers.Book.IsAvailable(Id);
        Counter.buy.isPressable = _isConfirmed;
        Counter.notToday.Object.IsOn = true;
        Count();
    }

    public override void ShowAnew()
    {
        _isOrdered |= Store.HasPendingFetchedOrderForProduct(Id);
        if (ShopManager.Instance.Packages.CanBuy(Id))
        {
            Show();
            return;
        }
        if (_isOrdered)
            Counter.goods.Tick();
        Leave(_isOrdered ? "offer.bought" : "offer.over");
    }

    public override void Buy(PackageEntry entry)
    {
        if (TimeLeft(entry) <= TimeSpan.Zero)
            Leave("offer.over");
        else if (_isConfirmed && Offers.Book.IsAvailable(Id))
            Store.Purchase(Id);
    }

    public override void End(bool isSilenced)
    {
        if (isSilenced && SilencedOffers.TryAdd(Id))
            Offers.Reports.Record(Id, "suppress_today").Watch("what he doesn't want to see today");
        if (_isConfirmed)
            TellClosed(
                _isOrdered ? "purchase"
                : IsOver ? "expired"
                : "dismiss"
            );
    }

    protected override void Seen()
    {
        TellSeen();
        Confirm().Watch("an offer that was seen");
    }

    protected override void Count()
    {
        TimeSpan? left = Store.Catalog.Find(Id) is { } entry ? TimeLeft(entry) : null;
        Counter.remainTime.Object.IsOn = left is not null;
        if (left is not { } rest)
            return;
        Counter.remainTime.Show("time.clock", new TimeLeft((long)rest.TotalMilliseconds));
        if (rest <= TimeSpan.Zero)
            Leave("offer.over");
    }

    async Task Confirm()
    {
        string? refusal = await Offers.Now.Begin(Id, Source);
        _isConfirmed = refusal is null;
        if (!Counter.Shows(this))
        {
            if (_isConfirmed)
                TellClosed("close");
        }
        else if (refusal is null)
            Counter.Refresh();
        else
        {
            // A player who has opened it himself reads why it closes.
            if (IsManual)
                PurchaseFlow.ShowFailure(refusal);
            Counter.Close();
        }
        OfferDoors.Refresh();
    }

    void TellClosed(string why) => Offers.Reports.RecordClosed(Id, why).Watch("an offer that was closed");

    /// <summary>Null for an offer without an end.</summary>
    static TimeSpan? TimeLeft(PackageEntry entry) =>
        LimitedPackageRemainTimeUtil.TryGetRemaining(entry, out TimeSpan left) ? left : null;
}
