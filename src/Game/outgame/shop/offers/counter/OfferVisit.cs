using Engine;
using OutGame.IAP;

/// <summary>
/// One opening of Zeriz's counter: what lies there, and what becomes of it. Each kind of offer has a class. Each
/// opening is a new object, so that a late answer to an earlier one can't change what is shown now.
/// </summary>
/// <param name="id">The id of a package or a bundle.</param>
/// <param name="source">Why the counter has opened.</param>
abstract class OfferVisit(LimitedPackagePopupUI counter, string id, string source)
{
    const float FarewellSeconds = 1.5f;

    bool _isInSight,
        _isSeen;

    /// <summary>When the counter closes by itself, in real time. Null while there is something to buy.</summary>
    double? _leavesAt;
    double _countedAt;

    public string Id => id;

    /// <summary>There is nothing to buy any more, and the player reads why.</summary>
    public bool IsOver => _leavesAt is not null;

    protected LimitedPackagePopupUI Counter => counter;
    protected string Source => source;
    protected bool IsManual => OfferArrival.IsManual(source);

    protected static CampOffers Offers => LimitedPackageCampService.Own;
    protected static IAPManager Store => IAPManager.Instance;

    /// <summary>Lays the offer on the counter, or closes that when there is none.</summary>
    public abstract void Show();

    /// <summary>Called when what is sold has changed.</summary>
    public virtual void ShowAnew() => Show();

    /// <param name="package">What the player has tapped. It may have ended by now.</param>
    public abstract void Buy(PackageEntry package);

    /// <summary>The counter has closed.</summary>
    /// <param name="isSilenced">The player doesn't want to see this offer again today.</param>
    public virtual void End(bool isSilenced) { }

    /// <summary>Called in each step in which the counter is open.</summary>
    public void Look(Clock clock)
    {
        // Seen means that a whole picture of it was on the screen, so it counts one step later.
        if (!_isInSight)
            _isInSight = true;
        else if (!_isSeen)
        {
            _isSeen = true;
            Seen();
        }
        if (_leavesAt is { } end)
        {
            if (clock.IsRealOver(end))
                counter.Close();
        }
        else if (clock.IsRealOver(_countedAt + 1))
        {
            _countedAt = clock.RealTime;
            Count();
        }
    }

    /// <summary>Called once, when the player has seen the offer.</summary>
    protected virtual void Seen() { }

    /// <summary>Called once a second, for offers that end.</summary>
    protected virtual void Count() { }

    /// <summary>Tells why nothing can be bought here any more, and closes the counter a moment later.</summary>
    protected void Leave(string why)
    {
        _leavesAt = counter.Clock.RealTime + FarewellSeconds;
        counter.price.Show(why);
        counter.buy.isPressable = false;
        OfferDoors.Refresh();
    }

    /// <summary>Reports that the player has seen an offer of the camp.</summary>
    protected void TellSeen()
    {
        if (!IsManual)
            Offers.Reports.TellSeen(id, "auto_popup");
        Offers.Reports.TellOpened(id, source, Offers.Now.Present(source));
    }
}
