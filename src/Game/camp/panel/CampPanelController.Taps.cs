/*
 * Handles taps on the doors by passing them on to the popup canvas or the battle panel, with the
 * opening sound where OpenAloud is used. CampDoor runs such a method before it opens its own
 * popup, and plays the same sound itself if it has one. A door with both would therefore sound
 * twice if its method used OpenAloud.
 */
using Audio.SFX;
using OutGame.IAP;

/// <summary>
/// Methods that a door's line in `camp-panel.xml` can name by `calls`, where the door does more than open a popup.
/// </summary>
public sealed partial class CampPanelController
{
    static PopupCanvasManager Hub => PopupCanvasManager.Instance;

    public void OnClick_OpenSatietyCharge() => OpenAloud(static () => Hub.OpenSatietyChargePopup());

    public void OnClick_OpenShineCrystalCharge() => Hub.OpenShopWithCurrencyTab();

    public void OnClick_OpenShop()
    {
        LimitedPackageCampService.NotifyTicketReplenishmentRequested();
        OpenAloud(Hub.OpenShop);
    }

    public void OnClick_OpenMembership() => Hub.OpenShopWithMembershipTab();

    public void OnClick_OpenEventMode() => OpenAloud(Hub.OpenEventModePopup);

    public void OnClick_OpenDailyAttendance() => Hub.OpenZerizDailyGiftForReview();

    public void OnClick_OpenDiscord() => Battle.OnClick_OpenDiscord();

    public void OnClick_OpenEquipInventory() => OpenAloud(Hub.OpenEquipment);

    public void OnClick_OpenInventory() => OpenAloud(Hub.OpenCollection);

    public void OnClick_OpenStone() => OpenAloud(Hub.OpenStoneUI);

    /// <summary>
    /// Plays the sound first, then opens; methods that call Hub or Battle directly add no sound
    /// here.
    /// </summary>
    static void OpenAloud(Action open)
    {
        Sfx.Play(SfxId.UI_PopupSmallOpen);
        open();
    }
}
