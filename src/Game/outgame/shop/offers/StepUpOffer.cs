using Engine;
using Candidate = OutGame.IAP.LimitedPackageCampService.AutoPopupCandidate;

namespace OutGame.IAP;

/// <summary>
/// Three packages that are bought one after the other (the steps). They are unlocked by the first offer of all, and
/// open by themselves once the player has read what their stones are for and has played a run since. All of that is
/// kept in the save with the account it is true for, since several accounts may play on one device.
/// </summary>
sealed class StepUpOffer(CampOffers offers)
{
    const string Key = LimitedPackageCampService.StepUpBundleKey;

    /// <summary>Whether odd names were logged since the last <see cref="Forget"/>.</summary>
    bool _wasWarned;

    static SaveLoadDataManager Save => SaveLoadDataManager.Instance;
    static LocalData Local => Save.Local;
    static string Account => LimitedPackageCampService.ResolveAccountScopeUid();

    /// <summary>Whether the player has read what the stones of the steps are for.</summary>
    static bool KnowsStones => Account is { Length: > 0 } account && Local.limitedPackageStepUpUsageSeenUid == account;
    static bool IsWaitingForRun => KnowsStones && !Local.limitedPackageStepUpUsageRunCompleted;
    static bool HasPlayedSince => KnowsStones && Local.limitedPackageStepUpUsageRunCompleted;

    static bool WasUnlocked => IsSet(Local.limitedPackageStepUpUnlocked, Local.limitedPackageStepUpUnlockedUid);

    /// <summary>Whether the player has bought the offer that unlocks the steps, or is offered it now.</summary>
    bool HasMetFirst =>
        ShopManager.Instance.Packages.Find(CampOffer.First) is { PurchasedCount: > 0 }
        || offers.Book.Find(CampOffer.First) is { Eligible: true };

    public bool IsIntroduced => IsSet(Local.limitedPackageStepUpIntroShown, Local.limitedPackageStepUpIntroShownUid);

    /// <summary>
    /// Whether there is a door for the steps: the player was shown them, or would have been if no other offer had come.
    /// </summary>
    public bool HasDoor => (IsIntroduced || HasPlayedSince) && IsAvailable(Entries());

    public void Forget() => _wasWarned = false;

    public List<PackageEntry> Entries() =>
        IAPManager.Instance.HasLoadedPackageCatalogForCurrentContext
            ? Filter(IAPManager.Instance.GetPackagesByRawCategory(StorePackage.Steps))
            : [];

    public List<PackageEntry> Filter(IReadOnlyList<PackageEntry> packages)
    {
        List<PackageEntry> steps = [.. packages.Where(PackageWords.IsStep)];
        if (steps.Count > 0 || packages.Count == 0)
            return steps;
        if (!_wasWarned)
            Log.Warning(
                $"[offers] none of the {packages.Count} packages in {StorePackage.Steps} is called a step, so all are"
            );
        _wasWarned = true;
        return [.. packages];
    }

    public bool IsAvailable(IReadOnlyList<PackageEntry> steps) => offers.Book.IsShown && CanBuyAny(steps);

    /// <summary>Remembers that the steps are unlocked, since the offer that unlocks them ends one day.</summary>
    public void KeepUnlocked()
    {
        if (WasUnlocked || !HasMetFirst)
            return;
        Local.limitedPackageStepUpUnlocked = true;
        Local.limitedPackageStepUpUnlockedUid = Account;
        Keep();
    }

    /// <summary>
    /// The steps, if they may open by themselves, which they do once for each account. Null also while packages or
    /// boards aren't known; those are asked for then.
    /// </summary>
    /// <param name="needsPick">The server must have chosen them for this arrival.</param>
    public Candidate? FindIntroduction(bool needsPick)
    {
        if (needsPick && offers.IsProgressionPolicy && offers.Now.Pick.Package != Key)
            return null;
        if (IsIntroduced || SilencedOffers.Has(Key))
            return null;
        if (!IAPManager.Instance.HasLoadedPackageCatalogForCurrentContext)
        {
            offers.BeginAutoPopupCatalogPrefetch();
            return null;
        }
        List<PackageEntry> steps = Entries();
        bool isOpen = needsPick ? IsAvailable(steps) : CanBuyAny(steps);
        if (!isOpen || !IsReady(steps))
            return null;
        ShopManager shop = ShopManager.Instance;
        if (!shop.Boards.IsFetched)
        {
            shop.Boards.Read(force: false).Watch("asking for the boards of prizes");
            return null;
        }
        return shop.Boards.All.Any(IsForStones)
            ? Candidate.ForBundle(Key, LimitedPackageCampService.AutoPopupPresentation.StepUpBundle, steps)
            : null;
    }

    public void MarkIntroduced(string bundle)
    {
        if (bundle != Key || IsIntroduced)
            return;
        Local.limitedPackageStepUpIntroShown = true;
        Local.limitedPackageStepUpIntroShownUid = Account;
        Keep();
    }

    // Three things lead to the steps, all for one account: the player reads what the stones are for, begins a run, and
    // it ends.

    /// <param name="viewed">The account that has read it.</param>
    public void SeeUsage(string? viewed)
    {
        if (string.IsNullOrEmpty(viewed) || viewed != Account || KnowsStones)
            return;
        Local.limitedPackageStepUpUsageSeenUid = viewed;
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
        board is { IsOpen: true, Id.Length: > 0, Currency: ItemIDType.PickupCatalystStone };

    bool CanBuyAny(IReadOnlyList<PackageEntry> steps) => (WasUnlocked || HasMetFirst) && steps.Any(OfferBook.IsForSale);

    /// <summary>Whether the player is ready for the steps, and has bought none yet.</summary>
    static bool IsReady(List<PackageEntry> steps) =>
        HasPlayedSince
        && Save.IsHeroPickUpTutorialDone
        && steps.TrueForAll(static step => ShopManager.Instance.Packages.Find(step.Id) is { PurchasedCount: < 1 });

    static bool IsSet(bool flag, string owner) => flag && owner == Account;

    static void Keep() => Save.SaveCheckpoint(SaveMode.MetaOnly, immediate: true);
}
