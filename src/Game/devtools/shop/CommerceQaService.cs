using OutGame.Auth;
using OutGame.Backend;

namespace OutGame.IAP;

/// <summary>
/// For testers: opens limited offers and passes as players see them. The server can first bring the account to the
/// point where they are offered.
/// </summary>
public static class CommerceQaService
{
    /// <summary>Only accounts of this channel may do so.</summary>
    public const string Channel = "dev";

    const string PickupId = "package_pickup_catalyst",
        StepUpId = "step_up_06",
        FirstPass = "astra_pass_1",
        SecondPass = "astra_pass_2";

    /// <summary>All limited offers and passes.</summary>
    public static IReadOnlyList<string> ProductIds { get; } =
    [
        "limited_package_startadventure",
        "limited_package_heroselect",
        "limited_package_startshinecrystal",
        "limited_package_epicequip",
        "limited_package_refill_shine",
        "limited_package_refill_catalyst",
        "limited_package_refill_pickup",
        "limited_package_refill_equipment_ticket",
        FirstPass,
        SecondPass,
        PickupId,
        StepUpId,
    ];

    public static bool IsPass(string id) => id is FirstPass or SecondPass;

    /// <summary>False for offers that follow from boards of prizes and from what was bought.</summary>
    public static bool CanPrepare(string id) => ProductIds.Contains(id) && id is not (PickupId or StepUpId);

    /// <summary>Whether the account that has asked still plays.</summary>
    public static bool IsContextCurrent(string? uid, int generation) =>
        ReleaseChannelGate.AllowChannel(Channel)
        && !string.IsNullOrEmpty(uid)
        && uid == AuthRuntimeContext.Uid
        && generation == AccountScopedCacheCoordinator.CurrentGeneration;

    /// <summary>The text that says what is prepared.</summary>
    public static string GetHelp(string id) =>
        id switch
        {
            PickupId => "cheat.qa.help.pickup",
            StepUpId => "cheat.qa.help.steps",
            _ when IsPass(id) => "cheat.qa.help.pass",
            _ => "cheat.qa.help.offer",
        };

    public static Task<DevPrepareCommerceQaResponse> PrepareAsync(string id) =>
        CanPrepare(id)
            ? BackendClients.Iap.PrepareCommerceQaAsync(
                new() { productId = id, requestId = Guid.NewGuid().ToString() },
                CancellationToken.None
            )
            : throw new InvalidOperationException($"{id} can't be prepared.");

    /// <summary>All that the camp knows of products, offers and passes is read anew.</summary>
    /// <returns>The text of what went wrong; null when all is there.</returns>
    public static async Task<string?> RefreshAsync(string uid, int generation)
    {
        if (!IsContextCurrent(uid, generation))
            return null;
        BackendClients.Iap.InvalidatePackageCatalogCache();
        if (!await IAPManager.Instance.ReloadPackageCatalogAsync(forceRefresh: true))
            return "cheat.qa.no_catalog";
        if (!await ShopManager.Instance.Packages.Read(isForced: true))
            return "cheat.qa.no_limits";
        await LimitedPackageCampService.Offers.RefreshOfferStateForCurrentCampAsync();
        PassService.InvalidateCachesForAstraProgress();
        if (await PassService.GetBattlePassListAsync(forceRefresh: true) is null)
            return "cheat.qa.no_passes";
        OfferDoors.Refresh();
        return null;
    }

    /// <summary>The text of what is in the way; null when it can be opened.</summary>
    public static string? GetOpenBlockReason(string id)
    {
        if (!ReleaseChannelGate.AllowChannel(Channel))
            return "cheat.qa.only_dev";
        if (GameManager.Instance.CurrentState != GameManager.GameState.Camp)
            return "cheat.qa.only_camp";
        if (UIManager.Instance.IsTransitioning || UIManager.Instance.CurrentOpenPopup is not null)
            return "cheat.qa.other_popup";
        return IsOffered(id) ? null : GetMissingText(id);
    }

    /// <summary>Call it only after <see cref="GetOpenBlockReason"/> has found nothing in the way.</summary>
    public static void Open(string id)
    {
        PopupCanvasManager hub = PopupCanvasManager.Instance;
        if (IsPass(id))
            hub.OpenPassUIBattlePass(id, openPurchaseConfirmBattlePass: false);
        else if (id == StepUpId)
            hub.OpenStepUpPackage();
        else if (id == PickupId)
            hub.GetLimitedPackagePopup().OpenPickupPackage(id, null);
        else
            hub.OpenLimitedPackage(id);
    }

    static bool IsOffered(string id) =>
        id switch
        {
            FirstPass or SecondPass => PassService.TryGetCachedBattlePassList(
                out List<PassService.BattlePassListEntry>? passes
            ) && passes.Exists(pass => pass.passId == id),
            PickupId => PickupPackagePolicy.TryGetAvailable(id, null, out _, out _, out _),
            StepUpId => LimitedPackageCampService.IsStepUpBundleAvailableOnCamp(),
            _ => LimitedPackageCampService.IsAvailableOnCamp(id),
        };

    static string GetMissingText(string id) =>
        id switch
        {
            FirstPass => "cheat.qa.no_pass",
            SecondPass => "cheat.qa.no_second_pass",
            PickupId => "cheat.qa.no_pickup",
            StepUpId => "cheat.qa.no_step",
            _ => "cheat.qa.no_offer",
        };
}
