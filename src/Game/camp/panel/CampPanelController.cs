using Engine;
using OutGame.IAP;

/// <summary>
/// The doors around the fire. A door that its layout lacks is skipped, so each comes with its screen as one line of
/// `camp-panel.xml`; who sees it says <see cref="CampUnlocks"/>, and when it wears a dot <see cref="CampPinCoordinator"/>.
/// </summary>
public sealed partial class CampPanelController : Component
{
    public FixedCanvasButtonBehaviour? satietyChargeBtn, shineCrystalChargeBtn, settingsBtn;
    public FixedCanvasButtonBehaviour? membershipBtn, exchangeBtn, passBtn, dailyAttendanceBtn, shopBtn, questBtn, eventModeBtn;
    public FixedCanvasButtonBehaviour? borderBlockadeBtn;
    public FixedCanvasButtonBehaviour? postBtn, inventoryBtn, dictBtn, rankingBtn, discordBtn;
    public FixedCanvasButtonBehaviour? equipInventoryBtn, stoneBtn, astraBtn;

    public Box? shineCrystalGroup;

    /// <summary>Around equipment, stones and Astra.</summary>
    public Box? underButtonsBox;
    public CampDrawer? drawer;
    public CampGuests? guests;

    CampPinCoordinator? _pinCoordinator;
    bool _isKnown;

    public void RequestAllPinRefresh() => _pinCoordinator?.RequestRefreshAll();
    public void RequestPinRefresh(CampPinTarget target) => _pinCoordinator?.RequestRefresh(target);
    public void SetPinVisible(CampPinTarget target, bool visible) => GetButtonBehaviour(target)?.SetPinVisible(visible);
    public void RequestPostRedDotRefresh() => RequestPinRefresh(CampPinTarget.Post);
    public void SetPostRedDotVisible(bool visible) => SetPinVisible(CampPinTarget.Post, visible);

    /// <summary>Something was learnt or cleared.</summary>
    public void RefreshCampPanelVisibility()
    {
        Show(shopBtn, CampUnlocks.ShouldShowWakeUpElements());
        Show(questBtn, CampUnlocks.ShouldShowWakeUpElements());
        if (shineCrystalGroup is not null) shineCrystalGroup.Object.IsOn = CampUnlocks.ShouldShowLateCampElements();
        Show(shineCrystalChargeBtn, IAPManager.SellsStarGems);
        Show(membershipBtn, CampUnlocks.ShouldShowStage3ContentUnlockElement());
        Show(passBtn, CampUnlocks.ShouldShowStage3ContentUnlockElement());
        Show(exchangeBtn, CampUnlocks.ShouldShowLateCampElements());
        Show(eventModeBtn, CampUnlocks.ShouldShowStage3ContentUnlockElement());
        Show(postBtn, CampUnlocks.ShouldShowEssentials());
        Show(rankingBtn, CampUnlocks.ShouldShowStage3ContentUnlockElement());
        Show(dictBtn, CampUnlocks.ShouldShowEssentials());
        Show(astraBtn, CampUnlocks.ShouldShowAstraCampButton());
        Show(inventoryBtn, CampUnlocks.ShouldShowEssentials());
        Show(equipInventoryBtn, CampUnlocks.ShouldShowWakeUpElements());
        Show(stoneBtn, CampUnlocks.ShouldShowStoneCampButton());
        Show(dailyAttendanceBtn, CampUnlocks.ShouldShowDailyAttendanceButton());
        Show(discordBtn, Battle is { CommunityPage: not null });
        if (underButtonsBox is not null) underButtonsBox.Object.IsOn = IsShown(astraBtn) || IsShown(equipInventoryBtn) || IsShown(stoneBtn);
        _isKnown = true;
        CampReports.Tell(IsShown(astraBtn), IsShown(equipInventoryBtn), IsShown(stoneBtn));
        drawer?.Refresh();
        guests?.Refresh();
    }

    static BattlePanelController? Battle => FixedCanvasManager.InstanceOrNone?.panels.battlePanelRoot;

    protected override void Created()
    {
        _pinCoordinator = new(this);
        BindTaps();
    }

    protected override void Enabled()
    {
        IAPManager.OnStoreProductsFetched += RefreshCampPanelVisibility;
        RefreshCampPanelVisibility();
        _pinCoordinator?.RequestRefreshAll();
    }

    protected override void Disabled()
    {
        IAPManager.OnStoreProductsFetched -= RefreshCampPanelVisibility;
        _pinCoordinator?.Unbind();
    }

    void Show(FixedCanvasButtonBehaviour? button, bool isShown)
    {
        if (button is not { IsAlive: true } || button.Object.IsOn == isShown) return;
        button.Object.IsOn = isShown;
        // The first time, it only becomes known what was there.
        if (isShown && _isKnown && button.IsActive) button.Object.Get<NewDoor>()?.Show();
    }

    static bool IsShown(FixedCanvasButtonBehaviour? button) => button is { IsAlive: true, Object.IsOn: true };

    FixedCanvasButtonBehaviour? GetButtonBehaviour(CampPinTarget target) => target switch
    {
        CampPinTarget.Shop => shopBtn,
        CampPinTarget.Membership => membershipBtn,
        CampPinTarget.EventMode => eventModeBtn,
        CampPinTarget.Pass => passBtn,
        CampPinTarget.Quest => questBtn,
        CampPinTarget.Post => postBtn,
        CampPinTarget.Dictionary => dictBtn,
        CampPinTarget.EquipmentInventory => equipInventoryBtn,
        CampPinTarget.StoneInventory => stoneBtn,
        CampPinTarget.CollectionInventory => inventoryBtn,
        CampPinTarget.Astra => astraBtn,
        CampPinTarget.BorderBlockade => borderBlockadeBtn,
        _ => null,
    };
}
