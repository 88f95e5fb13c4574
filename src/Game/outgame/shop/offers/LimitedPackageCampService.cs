using System.Collections;
using System.Diagnostics.CodeAnalysis;
using Engine;
using OutGame.Auth;

namespace OutGame.IAP;

/// <summary>
/// The way to the packages that the camp offers for a limited time. Code that sells, summons, merges or ends a run
/// reports it here, and needn't know which offers that brings.
/// </summary>
public static class LimitedPackageCampService
{
    /// <summary>Three packages that are bought one after the other go by this name.</summary>
    public const string StepUpBundleKey = CampOffer.Steps;

    /// <summary>
    /// Packages that others who build on this game know, whether this server offers them or not. What is offered, the
    /// server says: another package needs no line here.
    /// </summary>
    public static readonly IReadOnlyList<string> CampPackageIds =
    [
        CampOffer.First,
        "limited_package_heroselect",
        "limited_package_startshinecrystal",
        "limited_package_epicequip",
        "limited_package_starguidance",
        "limited_package_aio",
        "limited_package_epicequip2",
        "limited_package_firststep",
        "limited_package_chapter2ready",
        "limited_package_barkanslayer",
        "limited_package_refill_shine",
        "limited_package_refill_catalyst",
        "limited_package_refill_pickup",
        "limited_package_refill_phantasm",
        "limited_package_refill_grindstone",
        "limited_package_refill_equipment_ticket",
        "limited_package_epic_ascension",
        "limited_package_growth_aio2",
    ];

    /// <summary>
    /// What an arrival in the camp asks for offers. A test may put its own there; all else goes to <see cref="Own"/>.
    /// </summary>
    public static ICampOffers Offers => Game.Find<ICampOffers>() ?? Own;

    internal static CampOffers Own => Game.Own<CampOffers>();

    // The offers.

    /// <summary>The account that offers belong to. Empty for a player who was never signed in.</summary>
    public static string ResolveAccountScopeUid() => SaveLoadDataManager.Instance.Identity.Owner;

    public static bool TryGetOfferState(string packageId, [NotNullWhen(true)] out IapLimitedOfferStateFb? offer) =>
        (offer = Own.Book.Find(packageId)) is not null;

    public static bool TryGetLastOpenInfo(string packageId, out string openSource, out string openTrigger) =>
        Own.Reports.TryGetOpening(packageId, out openSource, out openTrigger);

    public static bool IsAvailableOnCamp(string? packageId) => Own.Book.IsAvailable(packageId);

    public static bool IsStepUpBundleAvailableOnCamp() => Own.Steps.IsAvailable(GetStepUpBundleEntries());

    public static List<PackageEntry> GetStepUpBundleEntries() => Own.Steps.Entries();

    /// <summary>Leaves only the steps of the bundle, without what the server puts beside them.</summary>
    public static List<PackageEntry> FilterStepUpBundleEntries(IReadOnlyList<PackageEntry> entries) =>
        Own.Steps.Filter(entries);

    /// <summary>Whether the stones of the steps are worth something on a board.</summary>
    public static bool IsValidStepUpUsageBanner(DimensionBannerData? banner) => StepUpOffer.IsForStones(banner);

    /// <summary>The next opening of the offer counts as one by itself, and not by a tap.</summary>
    /// <param name="packageId">The id of a package, or the key of a bundle.</param>
    public static void PrepareAutoPopupOpen(string packageId) => Own.Now.Prepare(packageId);

    /// <summary>The server's time, in milliseconds since 1970.</summary>
    public static long GetServerNowEpochMs() => DailyResetPolicy.NowUtcMs;

    /// <summary>Writes into the packages when each offer ends, which is lost when they are read anew.</summary>
    public static void ReapplyOfferTimesToCatalog() => Own.Book.WriteTimes();

    // News of what the player does.

    /// <param name="accountGeneration">The account that has bought something, or could not.</param>
    public static void NotifyCommerceStateChanged(int accountGeneration)
    {
        if (accountGeneration == AccountScopedCacheCoordinator.CurrentGeneration)
            Work(static () => Own.Work.done.Purchases++);
    }

    /// <summary>The player has too few stones for the next prize.</summary>
    public static void NotifyPickupReplenishmentRequested(string? bannerId, int accountGeneration)
    {
        if (string.IsNullOrEmpty(bannerId) || accountGeneration != AccountScopedCacheCoordinator.CurrentGeneration)
            return;
        Own.Work.board = bannerId;
        NotifyCommerceStateChanged(accountGeneration);
    }

    /// <summary>The player looks for tickets in the shop.</summary>
    public static void NotifyTicketReplenishmentRequested() => Work(static () => Own.Work.done.Tickets++);

    /// <summary>Something was merged, or a slot raised.</summary>
    public static void NotifyEquipmentWorkSucceeded() => Work(static () => Own.Work.done.Equipment++);

    public static void NotifySpecialModeRunEnded() => Own.Work.done.SpecialModes++;

    /// <param name="globalStageIndex0Based">Below 0 for an unknown one.</param>
    /// <param name="stepUpRunId">The id that the run had when it was won. The same is true of its owner.</param>
    public static void NotifyNormalRunCleared(int globalStageIndex0Based, string? stepUpRunId, string? stepUpOwnerUid)
    {
        Own.Steps.CompleteRun(stepUpRunId, stepUpOwnerUid);
        Own.RunEnds.Add(hasFallen: false, globalStageIndex0Based + 1);
    }

    /// <param name="isCombatDeath">False when the player has given up.</param>
    public static void NotifyDeathInStage(int globalStageIndex0Based, bool isCombatDeath)
    {
        const int EpicEquipUnlockMinStageNumber = 5;
        if (globalStageIndex0Based < 0)
            return;
        int stage = globalStageIndex0Based + 1;
        SaveLoadDataManager save = SaveLoadDataManager.Instance;
        if (isCombatDeath)
            Own.Steps.CompleteRun(save.ActiveRun.runId, ResolveAccountScopeUid());
        Own.RunEnds.Add(hasFallen: true, stage);
        if (stage < EpicEquipUnlockMinStageNumber || save.Server.epicEquipLimitedPackageEligible)
            return;
        save.Server.epicEquipLimitedPackageEligible = true;
        save.SaveCheckpoint(SaveMode.MetaOnly, immediate: true);
        ToldProgress.Tell();
    }

    public static void NotifyStepUpUsageRunStarted(StageType stage) => Own.Steps.BeginRun(stage);

    /// <summary>The player has read what the stones of a board are for.</summary>
    public static void NotifyStepUpUsageDetailClosed(string? viewedUid) => Own.Steps.SeeUsage(viewedUid);

    public static void NotifyOfferImpression(string packageId, string placement) =>
        Own.Reports.TellSeen(packageId, placement);

    /// <summary>Tells the server that the session is over, since the player leaves the game.</summary>
    public static Task RecordSessionEndAsync() => Own.Reports.EndSession();

    // When another account comes.

    /// <summary>Forgets everything, since another account plays from now on.</summary>
    public static void ClearAccountScopedCache()
    {
        Own.Forget(isOtherAccount: true);
        IAPManager.Instance.InvalidatePackageCatalogForAccountChange();
    }

    public static void ResetForReleaseChannelChange() => Own.Forget(isOtherAccount: false);

    /// <summary>What has happened may bring another offer, as soon as nothing else is open.</summary>
    static void Work(Action note)
    {
        note();
        GameManager.Instance.QueueCommerceEquipmentReturn();
    }

    /// <summary>
    /// An offer that may open by itself: a single package, or a bundle that is bought step by step. It says itself when
    /// it may, and how the counter shows it.
    /// </summary>
    public sealed class AutoPopupCandidate
    {
        AutoPopupCandidate(Predicate<CampOffers> mayOpen, Func<LimitedPackagePopupUI, IEnumerator> read)
        {
            MayOpen = mayOpen;
            Co_Read = read;
        }

        public AutoPopupPresentation Presentation { get; private init; }
        public string PackageId { get; private init; } = "";
        public string BundleKey { get; private init; } = "";
        public IReadOnlyList<PackageEntry> BundleEntries { get; private init; } = [];

        /// <summary>What the server calls the offer.</summary>
        internal string Id => PackageId + BundleKey;

        /// <summary>Asked when its turn has come: since it was found, the player may have bought it.</summary>
        internal Predicate<CampOffers> MayOpen { get; }

        /// <summary>Opens it on the counter, and waits until the player has closed that.</summary>
        internal Func<LimitedPackagePopupUI, IEnumerator> Co_Read { get; }

        public static AutoPopupCandidate ForPackage(string packageId) =>
            new(offers => offers.Now.CanOpen(packageId), counter => counter.Co_OpenPackageAndWaitUntilClosed(packageId))
            {
                PackageId = packageId,
            };

        public static AutoPopupCandidate ForBundle(
            string bundleKey,
            AutoPopupPresentation presentation,
            IReadOnlyList<PackageEntry> entries
        ) =>
            new(
                static offers => offers.Steps.FindIntroduction(needsPick: true) is not null,
                counter => counter.Co_OpenStepUpBundleAndWaitUntilClosed(entries, bundleKey)
            )
            {
                Presentation = presentation,
                BundleKey = bundleKey,
                BundleEntries = entries,
            };
    }

    public enum AutoPopupPresentation
    {
        SinglePackage = 0,
        StepUpBundle = 1,
    }
}
