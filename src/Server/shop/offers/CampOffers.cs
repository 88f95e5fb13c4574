namespace Server;

/// <summary>
/// Packages that a player is offered in the camp for a while. When one comes follows from what he has done here,
/// whatever his device tells.
/// </summary>
sealed class CampOffers
{
    public const string FirstOffer = "limited_package_startadventure";
    public const long HourMs = 3_600_000;

    /// <summary>The three steps, which have no end, open by themselves under this name.</summary>
    const string Steps = "step_up_06";

    const string Manual = "manual",
        First = "first",
        NotToday = "suppress_today";

    public Dictionary<string, OfferTime> offers = [];

    /// <summary>
    /// The moments in which offers opened by themselves; in milliseconds since 1970. Each does so once, so there are
    /// never many.
    /// </summary>
    public List<long> opened = [];
    public bool wereStepsShown;

    /// <summary>The day on which the player wants no more offers.</summary>
    public string refusedDay = "";

    /// <summary>Whether the player may buy a package. Whoever orders what isn't offered to him gets nothing.</summary>
    public static bool IsSold(Account account, StorePackage package) =>
        package.offer is null
        || account.Get<CampOffers>().offers.GetValueOrDefault(package.Name)?.HasEnded(account) == false;

    /// <summary>Whether the package was offered and its time is over.</summary>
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

    /// <summary>
    /// The player really sees the offer, and from now on its time runs. Whoever missed the answer may ask again.
    /// </summary>
    [Function("iapActivateLimitedPackageOffer")]
    static IapLimitedOfferActivateResponse Activate(Account account, IapLimitedOfferActivateRequest asked)
    {
        if (account.Store == StoreMode.Closed)
            throw NotOffered();
        CampOffers own = account.Get<CampOffers>();
        if (asked.packageId == Steps)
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
            PackageId = Steps,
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
    /// The offer that may open by itself now: the newest that the player has never seen, for that is what he needs.
    /// Empty for none.
    /// </summary>
    string Pick(Account account, IapLimitedOfferSyncRequest asked)
    {
        StoreRules rules = account.Economy.store;
        bool isFirstDay = account.NowMs - account.Get<AccountProfile>().createdAt < GameDays.DayMs;
        // The player's device may have told his refusal to nobody yet.
        bool isRefused = refusedDay == account.Day || asked.suppressedPackageIds.Count > 0,
            wereEnough = isFirstDay
                ? opened.Count >= rules.offersAtFirst
                : opened.Count(time => GameDays.KeyAt(time) == account.Day) >= rules.offersADay;
        if (isRefused || wereEnough)
            return "";
        if (asked.stepUpIntroEligible && !wereStepsShown && offers.ContainsKey(FirstOffer))
            return Steps;
        return offers
            .Where(offer => offer.Value.firstSeen == 0 && !OfferTime.IsBought(account, offer.Key))
            .OrderByDescending(static offer => offer.Value.since)
            .Select(static offer => offer.Key)
            .FirstOrDefault("");
    }
}
