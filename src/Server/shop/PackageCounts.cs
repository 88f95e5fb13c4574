using System.Globalization;

namespace Server;

/// <summary>
/// How often the player has bought each package in the current day, week or month, and whether another purchase is
/// allowed. Packages for prize boards are counted separately for each period of a board.
/// </summary>
sealed class PackageCounts
{
    const int MostIntents = 10;

    /// <summary>The counts by package, or by package and period of a board.</summary>
    public Dictionary<string, PackageCount> counts = [];

    /// <summary>Purchases that the player has begun for a certain period of a board.</summary>
    public List<PickupIntent> intents = [];

    /// <param name="intent">The id of the purchase that was begun, for packages that are sold for a period.</param>
    /// <returns>False if the player can't buy the package, or not again.</returns>
    public static bool TryCount(Account account, string product, string intent)
    {
        // Everything that is sold but isn't a package can be bought without limit.
        if (account.Content.Find<StorePackage>(product) is not { } package)
            return true;
        if (package.pass.Length > 0)
            return !PremiumPasses.Has(account, Pass.IdNow(account, package.pass));
        if (!CampOffers.IsSold(account, package) || !IsAfter(account, package))
            return false;
        PackageCounts own = account.Get<PackageCounts>();
        PickupIntent? meant = own.intents.Find(one => one.id == intent && one.product == product);
        bool isInTime =
            !package.isForBoards
            || PeriodsOf(account, package)
                .Exists(period => period.periodId == meant?.period && HasBegun(account, period));
        if (!isInTime)
            return false;
        string name = meant is null ? product : KeyOf(product, meant.period);
        if (own.Left(account, package, name) == 0)
            return false;
        int made = own.Made(account, package, name);
        own.counts[name] = new() { time = TimeOf(account, package).Name, count = made + 1 };
        if (meant is not null)
            own.intents.Remove(meant);
        return true;
    }

    /// <summary>How many more of the package the player can buy; null for no limit.</summary>
    public static int? LeftOf(Account account, StorePackage package) =>
        account.Get<PackageCounts>().Left(account, package, package.Name);

    [Function("gameIapGetPackageCatalog")]
    static IapPackageCatalogResponse List(Account account, IapPackageCatalogRequest asked) =>
        new() { Packages = [.. OnSale(account).Select(package => Tell(account, package))] };

    [Function("gameIapGetPackagePurchaseAvailability")]
    static IapPackagePurchaseAvailabilityResponse TellLeft(
        Account account,
        IapPackagePurchaseAvailabilityRequest asked
    ) =>
        new()
        {
            ServerTimeUtc = Account.SecondOf(account.NowMs),
            Products = [.. OnSale(account).Select(package => TellLeft(account, package))],
        };

    [Function("iapPreparePickupPackagePurchase")]
    static PreparePickupPackagePurchaseResponse Prepare(Account account, PreparePickupPackagePurchaseRequest asked)
    {
        if (
            OnSale(account).FirstOrDefault(package => package.Name == asked.internalProductId) is not { } package
            || PeriodsOf(account, package).Find(period => period.periodId == asked.periodId) is not { } period
            || !HasBegun(account, period)
        )
            throw new RefusedException("NOT_FOUND", "That isn't sold now.");
        List<PickupIntent> intents = account.Get<PackageCounts>().intents;
        if (intents.Count >= MostIntents)
            intents.RemoveAt(0);
        intents.Add(
            new()
            {
                id = $"{Guid.NewGuid()}",
                product = asked.internalProductId,
                period = asked.periodId,
            }
        );
        return new() { intentId = intents[^1].id };
    }

    static IEnumerable<StorePackage> OnSale(Account account) =>
        account.Store == StoreMode.Closed ? [] : account.Content.All<StorePackage>();

    /// <summary>The current or next periods of all boards; empty for a package that doesn't depend on them.</summary>
    static List<PickupPackagePeriodFb> PeriodsOf(Account account, StorePackage package) =>
        !package.isForBoards
            ? []
            :
            [
                .. account
                    .Content.All<PrizeBoard>()
                    .Select(board => board.At(account.NowMs))
                    .Select(static time => new PickupPackagePeriodFb
                    {
                        periodId = time.Id,
                        startUtc = time.From / 1000,
                        endUtc = time.Until / 1000,
                    }),
            ];

    /// <summary>Whether the previous package was bought, for those that are sold in order.</summary>
    static bool IsAfter(Account account, StorePackage package) =>
        package.after.Length == 0 || account.Get<PackageCounts>().counts.ContainsKey(package.after);

    static bool HasBegun(Account account, PickupPackagePeriodFb period) =>
        period.startUtc <= account.Now.ToUnixTimeSeconds();

    static string KeyOf(string product, string period) => $"{product}/{period}";

    static PackageEntry Tell(Account account, StorePackage package) =>
        new()
        {
            Id = package.Name,
            InternalProductId = package.Name,
            StoreProductId = package.Name,
            Name = package.title,
            Category = package.category,
            DisplayOrder = package.displayOrder,
            ProductType = package.pass.Length > 0 ? "NonConsumable" : "Consumable",
            LimitType = NameOf(package.per),
            LimitCount = package.limit,
            EfficiencyMultiplier = package.efficiencyMultiplier,
            Pickups = PeriodsOf(account, package),
            Limited = package.offer is { } offer ? new() { purchaseWindowHoursAfterFirstSeen = offer.hours } : null,
            Rewards =
            [
                .. package.gifts.Select(static gift => new PackageReward
                {
                    Type = Rewards.NameOf(gift.item),
                    Amount = gift.count,
                }),
            ],
        };

    static string NameOf(LimitTime time) =>
        time switch
        {
            LimitTime.Day => "daily",
            LimitTime.Week => "weekly",
            LimitTime.Month => "monthly",
            _ => "",
        };

    static IapPackagePurchaseAvailabilityEntryFb TellLeft(Account account, StorePackage package)
    {
        PackageCounts own = account.Get<PackageCounts>();
        bool isOpen = own.IsOpen(account, package);
        return new()
        {
            ProductId = package.Name,
            LimitType = NameOf(package.per),
            LimitCount = package.limit,
            PurchasedCount = own.Made(account, package, package.Name),
            CanPurchase = isOpen,
            NextEligibleAt = isOpen ? "" : TimeOf(account, package).End,
            Pickups =
            [
                .. PeriodsOf(account, package)
                    .Select(period => new PickupPackageAvailabilityFb
                    {
                        PeriodId = period.periodId,
                        LimitCount = package.limit,
                        PurchasedCount = own.Made(account, package, KeyOf(package.Name, period.periodId)),
                        CanPurchase =
                            HasBegun(account, period)
                            && own.Left(account, package, KeyOf(package.Name, period.periodId)) != 0,
                    }),
            ],
        };
    }

    /// <summary>Whether the player can buy one more, apart from the periods of boards.</summary>
    bool IsOpen(Account account, StorePackage package)
    {
        if (package.pass.Length > 0)
            return !PremiumPasses.Has(account, Pass.IdNow(account, package.pass));
        return Left(account, package, package.Name) != 0
            && IsAfter(account, package)
            && !CampOffers.HasEnded(account, package);
    }

    /// <summary>The current day, week or month of the package's limit, and when it ends.</summary>
    static (string Name, string End) TimeOf(Account account, StorePackage package)
    {
        if (package.per == LimitTime.Never)
            return ("", "");
        if (package.per == LimitTime.Day)
            return (ShopDay.Of(account), Account.SecondOf(ShopDay.EndOf(account)));
        ShopRound round =
            package.per == LimitTime.Week ? ShopRound.Week(account.NowMs) : ShopRound.Month(account.NowMs);
        return (round.Begin.ToString("yyyy-MM-dd", CultureInfo.InvariantCulture), Account.SecondOf(round.EndMs));
    }

    /// <summary>How often it was bought in the current day, week or month.</summary>
    int Made(Account account, StorePackage package, string name)
    {
        if (!counts.TryGetValue(name, out PackageCount? made))
            return 0;
        string now = TimeOf(account, package).Name;
        if (made.time != now)
        {
            made.count = account.Get<PastDays>().Turn(name, made.time, now, made.count);
            made.time = now;
        }
        return made.count;
    }

    /// <summary>How many more can be bought; null for no limit.</summary>
    int? Left(Account account, StorePackage package, string name) =>
        package.limit == 0 ? null : Math.Max(0, package.limit - Made(account, package, name));
}

sealed class PackageCount
{
    public string time = "";
    public int count;
}

sealed class PickupIntent
{
    public string id = "",
        product = "",
        period = "";
}
