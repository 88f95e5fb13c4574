using Engine;
using OutGame.Backend;
using Candidate = OutGame.IAP.LimitedPackageCampService.AutoPopupCandidate;

namespace OutGame.IAP;

/// <summary>
/// Three packages, one after the other. They come once the player knows what their stones are for, and has played a run
/// since.
/// </summary>
sealed class StepUpOffer(ArrivalOffers offers)
{
    const string Key = LimitedPackageCampService.StepUpBundleKey,
        Category = "limited_bundle",
        Word = "step",
        FirstOffer = "limited_package_startadventure";

    static readonly IReadOnlyList<string> _stones =
    [
        "pickupcatalyststone",
        "pickupcatalyst",
        "dimensionalcatalyststone",
    ];

    bool _wasShown,
        _wasWarned;

    static SaveLoadDataManager Save => SaveLoadDataManager.Instance;
    static LocalData Local => Save.Local;
    static string Account => LimitedPackageCampService.ResolveAccountScopeUid();

    static bool IsWaitingForRun =>
        Account is { Length: > 0 } account
        && Local.limitedPackageStepUpUsageSeenUid == account
        && !Local.limitedPackageStepUpUsageRunCompleted;

    public bool IsIntroduced => IsSet(Local.limitedPackageStepUpIntroShown, Local.limitedPackageStepUpIntroShownUid);

    /// <summary>
    /// Whether there is a door for the steps: the player was shown them, or would have been if no other offer had come.
    /// </summary>
    public bool HasDoor
    {
        get
        {
            bool isReady =
                Local.limitedPackageStepUpUsageRunCompleted && Local.limitedPackageStepUpUsageSeenUid == Account;
            return (IsIntroduced || isReady) && IsAvailable(Entries());
        }
    }

    public void Forget()
    {
        _wasShown = false;
        _wasWarned = false;
    }

    public List<PackageEntry> Entries() =>
        IAPManager.Instance.HasLoadedPackageCatalogForCurrentContext
            ? Filter(IAPManager.Instance.GetPackagesByRawCategory(Category))
            : [];

    public List<PackageEntry> Filter(IReadOnlyList<PackageEntry> packages)
    {
        List<PackageEntry> steps = [.. packages.Where(static package => HasWord(package.Id) || HasWord(package.Name))];
        if (steps.Count > 0 || packages.Count == 0)
            return steps;
        if (!_wasWarned)
            Log.Warning($"[offers] none of the {packages.Count} packages in {Category} is called a step, so all are");
        _wasWarned = true;
        return [.. packages];

        static bool HasWord(string name) => PackageCatalog.Plain(name).Contains(Word, StringComparison.Ordinal);
    }

    public bool IsAvailable(IReadOnlyList<PackageEntry> steps) =>
        !offers.Book.IsHidden && IsUnlocked() && steps.Any(OfferBook.IsForSale);

    /// <summary>Steps may open by themselves, once for each account.</summary>
    /// <param name="needsPick">The server must have chosen them for this arrival.</param>
    public Candidate? FindIntroduction(bool needsPick)
    {
        if (needsPick && offers.IsProgressionPolicy && offers.Openings.Pick.Package != Key)
            return null;
        if (_wasShown || IsIntroduced || OfferOpenings.IsSuppressedToday(Key))
            return null;
        if (!IAPManager.Instance.HasLoadedPackageCatalogForCurrentContext)
        {
            offers.BeginAutoPopupCatalogPrefetch();
            return null;
        }
        List<PackageEntry> steps = Entries();
        bool isOpen = needsPick ? IsAvailable(steps) : IsUnlocked() && steps.Any(OfferBook.IsForSale);
        return isOpen && IsReady(steps)
            ? Candidate.ForBundle(Key, LimitedPackageCampService.AutoPopupPresentation.StepUpBundle, steps)
            : null;
    }

    public void MarkIntroduced(string bundle)
    {
        if (bundle != Key)
            return;
        _wasShown = true;
        if (IsIntroduced)
            return;
        Local.limitedPackageStepUpIntroShown = true;
        Local.limitedPackageStepUpIntroShownUid = Account;
        Keep();
    }

    /// <summary>
    /// Tells the server that the steps have opened by themselves, which may happen once a day. That is told only once
    /// they are seen, so a late or lost answer takes nothing from the player.
    /// </summary>
    public async Task<bool> AcknowledgeOpening()
    {
        if (!offers.IsProgressionPolicy)
            return true;
        if (offers.Openings.Pick.Package != Key)
            return false;
        ArrivalOffers.Context asked = offers.Now;
        ServerAnswer<IapLimitedOfferActivateResponse> answer = await BackendClient.Ask(
            BackendClients.Iap.ActivateLimitedPackageOfferAsync(
                new()
                {
                    packageId = Key,
                    source = "first",
                    campEventId = asked.Arrival,
                },
                CancellationToken.None
            )
        );
        if (
            answer.Granted is not { UnlimitedTime: true } told
            || asked != offers.Now
            || told.PackageId != Key
            || !IAPManager.IsValidLimitedPackageActivationAck(told.FirstSeenAt, told.ExpiresAt, 0)
        )
            return false;
        offers.Openings.DropPick();
        return true;
    }

    // Three things lead to the steps, all for one account: the player reads what the stones are for, begins a run, and
    // it ends.

    /// <param name="viewed">The account that has read it.</param>
    public void SeeUsage(string? viewed)
    {
        if (
            Account is not { Length: > 0 } account
            || viewed != account
            || Local.limitedPackageStepUpUsageSeenUid == account
        )
            return;
        Local.limitedPackageStepUpUsageSeenUid = account;
        Local.limitedPackageStepUpUsageRunId = "";
        Local.limitedPackageStepUpUsageRunCompleted = false;
        Keep();
    }

    public void BeginRun(StageType stage)
    {
        if (
            Save.CurrentGameMode != GameModeType.Normal
            || Save.ActiveRun.runId is not { Length: > 0 } run
            || stage is StageType.None or StageType.Tutorial or StageType.Camp
            || !IsWaitingForRun
            || Local.limitedPackageStepUpUsageRunId == run
        )
            return;
        Local.limitedPackageStepUpUsageRunId = run;
        Keep();
    }

    public void CompleteRun(string? run, string? owner)
    {
        if (
            string.IsNullOrEmpty(run)
            || !string.IsNullOrEmpty(owner) && owner != Account
            || !IsWaitingForRun
            || Local.limitedPackageStepUpUsageRunId != run
        )
            return;
        Local.limitedPackageStepUpUsageRunCompleted = true;
        Keep();
    }

    public static bool IsForStones(DimensionBannerData? board) =>
        board is { IsOpen: true, Id.Length: > 0 } && _stones.Contains(PackageCatalog.Plain(board.CostType));

    /// <summary>Whether the player was ever offered, or has bought, what comes before the steps.</summary>
    bool IsUnlocked()
    {
        if (IsSet(Local.limitedPackageStepUpUnlocked, Local.limitedPackageStepUpUnlockedUid))
            return true;
        if (
            ShopManager.Instance.Packages.Find(FirstOffer) is not { PurchasedCount: > 0 }
            && offers.Book.Find(FirstOffer) is not { Eligible: true }
        )
            return false;
        Local.limitedPackageStepUpUnlocked = true;
        Local.limitedPackageStepUpUnlockedUid = Account;
        Keep();
        return true;
    }

    /// <summary>
    /// Whether no step was bought yet, and there is a board on which their stones are worth something.
    /// </summary>
    static bool IsReady(List<PackageEntry> steps)
    {
        if (
            !Local.limitedPackageStepUpUsageRunCompleted
            || Account is not { Length: > 0 } account
            || Local.limitedPackageStepUpUsageSeenUid != account
            || !Save.IsHeroPickUpTutorialDone
        )
            return false;
        ShopManager shop = ShopManager.Instance;
        if (!steps.TrueForAll(step => shop.Packages.Find(step.Id) is { PurchasedCount: < 1 }))
            return false;
        if (shop.DimensionSummonFetched)
            return shop.DimensionBanners.Any(IsForStones);
        shop.RefreshDimensionSummonConfigAsync(forceRefresh: false).Watch("asking for the boards of prizes");
        return false;
    }

    static bool IsSet(bool flag, string owner) => flag && owner == Account;

    static void Keep() => Save.SaveCheckpoint(SaveMode.MetaOnly, immediate: true);
}
