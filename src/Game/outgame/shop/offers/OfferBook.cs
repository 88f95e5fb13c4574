namespace OutGame.IAP;

/// <summary>What the server offers to this player, and until when.</summary>
sealed class OfferBook(CampOffers offers)
{
    const int UsualHours = 48;

    Dictionary<string, IapLimitedOfferStateFb> _offers = new(StringComparer.Ordinal);

    /// <summary>Whether there is an answer of the server that counts. Without one there are no offers.</summary>
    public bool IsOpen { get; private set; }

    /// <summary>Whether the camp shows offers, which it does once the server has answered to this arrival.</summary>
    public bool IsShown => IsOpen && offers.Now.IsAnswered;

    /// <summary>All packages that the server may offer, also before its first answer.</summary>
    public IEnumerable<string> Packages => LimitedPackageCampService.CampPackageIds.Union(_offers.Keys);

    /// <summary>What the player can open and buy in the camp now, in the order of the doors.</summary>
    public IEnumerable<(IapLimitedOfferStateFb Offer, PackageEntry Package)> Available =>
        Packages
            .Select(FindAvailable)
            .OfType<(IapLimitedOfferStateFb Offer, PackageEntry Package)>()
            .OrderBy(static found => found.Package.DisplayOrder);

    static IAPManager Store => IAPManager.Instance;

    public IapLimitedOfferStateFb? Find(string? package) => _offers.GetValueOrDefault(package ?? "");

    /// <summary>Whether the player can open and buy it in the camp now.</summary>
    public bool IsAvailable(string? package) => FindAvailable(package) is not null;

    /// <summary>An offer that <see cref="IsAvailable"/>, and its package. Null for any other.</summary>
    public (IapLimitedOfferStateFb Offer, PackageEntry Package)? FindAvailable(string? package) =>
        IsShown
        && Find(package) is { } offer
        && IsRunning(offer)
        && Store.Catalog.Find(package) is { } entry
        && PackageWords.IsLimited(entry.Category)
        && IsForSale(entry)
            ? (offer, entry)
            : null;

    /// <returns>The offers that were known before; null when there was no answer that counted.</returns>
    public IReadOnlyDictionary<string, IapLimitedOfferStateFb>? Take(IapLimitedOfferSyncResponse told)
    {
        Dictionary<string, IapLimitedOfferStateFb>? before = IsOpen ? _offers : null;
        IsOpen = true;
        _offers = new(StringComparer.Ordinal);
        foreach (IapLimitedOfferStateFb offer in told.Offers)
            if (offer.PackageId.Length > 0)
                _offers[offer.PackageId] = offer;
        WriteTimes();
        return before;
    }

    /// <summary>The player has seen the offer, and the server has begun its time.</summary>
    public void Begin(string package, IapLimitedOfferActivateResponse told)
    {
        Write(package, told.FirstSeenAt, told.ExpiresAt, told.UnlimitedTime);
        if (Find(package) is not { } offer)
            return;
        offer.Status = LimitedOfferStatus.Active;
        offer.ShowNew = false;
        offer.ReminderEligible = false;
        offer.FirstSeenAt = told.FirstSeenAt;
        offer.ExpiresAt = told.ExpiresAt;
        offer.RemainingMs = told.RemainingMs;
        offer.UnlimitedTime = told.UnlimitedTime;
        offer.RevivalCount = told.RevivalCount;
    }

    /// <summary>Offers nothing until the next answer.</summary>
    public void Close()
    {
        IsOpen = false;
        _offers.Clear();
    }

    /// <summary>
    /// Copies the times into the packages, where all screens read them. Each new catalog needs that: it knows how long
    /// an offer may last, but not when this player has first seen it.
    /// </summary>
    public void WriteTimes()
    {
        foreach ((string package, IapLimitedOfferStateFb offer) in _offers)
            if (offer.IsIn(LimitedOfferStatus.New))
                Write(package, firstSeen: 0, end: 0, offer.UnlimitedTime);
            else
                Write(package, offer.FirstSeenAt, offer.ExpiresAt, offer.UnlimitedTime);
    }

    public static int HoursOf(string package) => HoursOf(Store.Catalog.Find(package)?.Limited);

    /// <summary>Whether the player may buy one more, and has no order of it that is still open.</summary>
    public static bool IsForSale(PackageEntry package) =>
        !IAPManager.HasPendingFetchedOrder(package.Id)
        && ShopManager.Instance.Packages.Find(package.Id) is { CanPurchase: true };

    static int HoursOf(LimitedPackageMetadataFb? times) =>
        times is { purchaseWindowHoursAfterFirstSeen: > 0 and var hours } ? hours : UsualHours;

    static bool IsRunning(IapLimitedOfferStateFb offer) =>
        offer.IsIn(LimitedOfferStatus.New)
        || offer.IsIn(LimitedOfferStatus.Active)
            && (offer.ExpiresAt < 1 || DailyResetPolicy.NowUtcMs < offer.ExpiresAt);

    static void Write(string package, long firstSeen, long end, bool isEndless)
    {
        if (Store.Catalog.Find(package) is not { } entry)
            return;
        LimitedPackageMetadataFb times = entry.Limited ??= new();
        times.firstSeenAt = firstSeen;
        times.expiresAt = end;
        times.unlimitedTime = isEndless;
        times.purchaseWindowHoursAfterFirstSeen = isEndless ? 0 : HoursOf(times);
    }
}
