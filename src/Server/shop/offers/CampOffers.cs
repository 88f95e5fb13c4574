namespace Server;

/// <summary>
/// Packages that are offered to a player in the camp for a limited time. The server decides when, by the player's
/// progress.
/// </summary>
sealed class CampOffers
{
    public const long HourMs = 3_600_000;

    const string Manual = "manual",
        First = "first",
        NotToday = "suppress_today";

    public Dictionary<string, OfferTime> offers = [];

    /// <summary>
    /// When offers have opened by themselves, in milliseconds since 1970. Each offer does so only once, so the list
    /// stays short.
    /// </summary>
    public List<long> opened = [];
    public bool wereStepsShown;

    /// <summary>The day on which the player has asked to see no more offers.</summary>
    public string refusedDay = "";

    /// <summary>
    /// Whether the player can buy the package now. Limited packages can only be bought while they are offered.
    /// </summary>
    public static bool IsSold(Account account, StorePackage package) =>
        package.offer is null
        || account.Get<CampOffers>().offers.GetValueOrDefault(package.Name)?.HasEnded(account) == false;

    /// <summary>Whether the package was offered to the player and its time is over.</summary>
    public static bool HasEnded(Account account, StorePackage package) =>
        account.Get<CampOffers>().offers.GetValueOrDefault(package.Name)?.HasEnded(account) == true;

    [Function("iapSyncLimitedPackageOffers")]
    static IapLimitedOfferSyncResponse Sync(Account account, IapLimitedOfferSyncRequest asked)
    {
        if (account.Store == StoreMode.Closed)
            return new() { ServerTimeMs = account.NowMs };
        CampOffers own = account.Get<CampOffers>();
        foreach (StorePackage package in account.Content.All<StorePackage>())
            if (
                package.offer is { } offer
                && !own.offers.ContainsKey(package.Name)
                && OfferMoments.HasCome(account, offer, asked)
            )
                own.offers.Add(package.Name, new() { since = account.NowMs });
        string pick = own.Pick(account, asked);
        return new()
        {
            Enabled = true,
            ProgressionPolicy = true,
            ServerTimeMs = account.NowMs,
            CampReturnCount = OfferMoments.Returns(account),
            First24HourCap = account.Economy.store.offersAtFirst,
            LaterCap = account.Economy.store.offersADay,
            AutoPopupPackageId = pick,
            AutoPopupSource = pick.Length > 0 ? First : "",
            ConfigRevision = 1,
            Offers = [.. own.offers.Select(offer => offer.Value.Tell(account, offer.Key))],
        };
    }

    /// <summary>Starts the time of an offer, because the player sees it now. Asking again changes nothing.</summary>
    [Function("iapActivateLimitedPackageOffer")]
    static IapLimitedOfferActivateResponse Activate(Account account, IapLimitedOfferActivateRequest asked)
    {
        if (account.Store == StoreMode.Closed)
            throw NotOffered();
        CampOffers own = account.Get<CampOffers>();
        if (asked.packageId == CampOffer.Steps)
            return own.ShowSteps(account, asked);
        if (
            account.Content.Find<StorePackage>(asked.packageId)?.offer is not { } offer
            || own.offers.GetValueOrDefault(asked.packageId) is not { } time
            || time.HasEnded(account)
        )
            throw NotOffered();
        bool begins = time.firstSeen == 0;
        if (begins)
        {
            time.firstSeen = account.NowMs;
            time.end = account.NowMs + offer.hours * HourMs;
            own.CountOpening(account, asked);
        }
        return new()
        {
            PackageId = asked.packageId,
            Source = asked.source,
            OpenSource = asked.source,
            WindowStarted = begins,
            ServerTimeMs = account.NowMs,
            FirstSeenAt = time.firstSeen,
            ExpiresAt = time.end,
            RemainingMs = time.end - account.NowMs,
        };

        static RefusedException NotOffered() => new("FAILED_PRECONDITION", "This isn't offered.");
    }

    [Function("iapRecordLimitedPackageOfferEvent")]
    static IapLimitedOfferEventResponse Record(Account account, IapLimitedOfferEventRequest asked)
    {
        if (account.Store == StoreMode.Closed)
            return new();
        if (asked.eventType == NotToday)
            account.Get<CampOffers>().refusedDay = account.Day;
        return new() { Recorded = account.Get<OfferEvents>().TryAdd(account, asked) };
    }

    IapLimitedOfferActivateResponse ShowSteps(Account account, IapLimitedOfferActivateRequest asked)
    {
        if (!wereStepsShown)
            CountOpening(account, asked);
        wereStepsShown = true;
        return new()
        {
            PackageId = CampOffer.Steps,
            UnlimitedTime = true,
            Source = asked.source,
            OpenSource = asked.source,
            ServerTimeMs = account.NowMs,
            FirstSeenAt = account.NowMs,
        };
    }

    void CountOpening(Account account, IapLimitedOfferActivateRequest asked)
    {
        if (asked.source != Manual)
            opened.Add(account.NowMs);
    }

    /// <summary>
    /// The offer that should open by itself now: the newest one that the player hasn't seen. Empty if there is none.
    /// </summary>
    string Pick(Account account, IapLimitedOfferSyncRequest asked)
    {
        StoreRules rules = account.Economy.store;
        bool isFirstDay = account.NowMs - account.Get<AccountProfile>().createdAt < GameDays.DayMs;
        // The player may have just refused on the device, before the server was told.
        bool isRefused = refusedDay == account.Day || asked.suppressedPackageIds.Count > 0,
            wereEnough = isFirstDay
                ? opened.Count >= rules.offersAtFirst
                : opened.Count(time => GameDays.KeyAt(time) == account.Day) >= rules.offersADay;
        if (isRefused || wereEnough)
            return "";
        if (asked.stepUpIntroEligible && !wereStepsShown && offers.ContainsKey(CampOffer.First))
            return CampOffer.Steps;
        return offers
            .Where(offer => offer.Value.firstSeen == 0 && !OfferTime.IsBought(account, offer.Key))
            .OrderByDescending(static offer => offer.Value.since)
            .Select(static offer => offer.Key)
            .FirstOrDefault("");
    }
}
