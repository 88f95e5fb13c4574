using Audio.SFX;
using OutGame.IAP;

/// <summary>What doors open that are more than a popup.</summary>
public sealed partial class CampPanelController
{
    static PopupCanvasManager Hub => PopupCanvasManager.Instance;

    public void OnClick_OpenSatietyCharge() => WithSound().OpenSatietyChargePopup();

    public void OnClick_OpenShineCrystalCharge() => Hub.OpenShopWithCurrencyTab();

    public void OnClick_OpenShop()
    {
        LimitedPackageCampService.NotifyTicketReplenishmentRequested();
        WithSound().OpenShop();
    }

    public void OnClick_OpenQuest() => Hub.OpenQuestPopup();

    public void OnClick_OpenSettings() => Battle?.OnClick_OpenSettings();

    public void OnClick_OpenMembership() => Hub.OpenShopWithMembershipTab();

    public void OnClick_OpenPass() => WithSound().OpenPassEnterPopups();

    public void OnClick_OpenExchange() => WithSound().OpenExchangeShopPopup();

    public void OnClick_OpenEventMode() => WithSound().OpenEventModePopup();

    public void OnClick_OpenDailyAttendance() => Hub.OpenZerizDailyGiftForReview();

    public void OnClick_OpenDiscord() => Battle?.OnClick_OpenDiscord();

    public void OnClick_OpenPost() => Hub.OpenPostPopup();

    public void OnClick_OpenRanking() => WithSound().OpenRankingPopup();

    public void OnClick_OpenDict() => Hub.OpenBlessDictionaryPopup();

    public void OnClick_OpenEquipInventory() => WithSound().OpenEquipment();

    public void OnClick_OpenInventory() => WithSound().OpenCollection();

    public void OnClick_OpenAstra() => Hub.OpenAstraPopup();

    public void OnClick_OpenStone() => WithSound().OpenStoneUI();

    static PopupCanvasManager WithSound()
    {
        Sfx.Play(SfxId.UI_PopupSmallOpen);
        return Hub;
    }
}
