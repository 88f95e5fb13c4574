using Audio.SFX;
using OutGame.IAP;

/// <summary>What each door opens.</summary>
public sealed partial class CampPanelController
{
    static PopupCanvasManager? Hub => PopupCanvasManager.Instance;

    public void OnClick_OpenSatietyCharge() => WithSound()?.OpenSatietyChargePopup();
    public void OnClick_OpenShineCrystalCharge() => Hub?.OpenShopWithCurrencyTab();
    public void OnClick_OpenShop()
    {
        LimitedPackageCampService.NotifyTicketReplenishmentRequested();
        WithSound()?.OpenShop();
    }

    public void OnClick_OpenQuest() => Hub?.OpenQuestPopup();

    public void OnClick_OpenSettings()
    {
        Sfx.Play(SfxId.UI_PopupSmallOpen);
        Popups.Open<SettingsPopupUI>();
    }

    public void OnClick_OpenMembership() => Hub?.OpenShopWithMembershipTab();
    public void OnClick_OpenPass() => WithSound()?.OpenPassEnterPopups();
    public void OnClick_OpenExchange() => WithSound()?.OpenExchangeShopPopup();
    public void OnClick_OpenEventMode() => WithSound()?.OpenEventModePopup();
    public void OnClick_OpenDailyAttendance() => Hub?.OpenZerizDailyGiftForReview();
    public void OnClick_OpenDiscord() => Battle?.OnClick_OpenDiscord();
    public void OnClick_OpenPost() => Hub?.OpenPostPopup();
    public void OnClick_OpenRanking() => WithSound()?.OpenRankingPopup();
    public void OnClick_OpenDict() => Hub?.OpenBlessDictionaryPopup();
    public void OnClick_OpenEquipInventory() => WithSound()?.OpenEquipment();
    public void OnClick_OpenInventory() => WithSound()?.OpenCollection();

    // These ask again: a tap may come in the very moment in which the rule changes.

    public void OnClick_OpenAstra()
    {
        if (CampUnlocks.ShouldShowAstraCampButton()) Hub?.OpenAstraPopup();
    }

    public void OnClick_OpenStone()
    {
        if (CampUnlocks.ShouldShowStoneCampButton()) WithSound()?.OpenStoneUI();
    }

    static PopupCanvasManager? WithSound()
    {
        Sfx.Play(SfxId.UI_PopupSmallOpen);
        return Hub;
    }

    static void Bind(FixedCanvasButtonBehaviour? door, Action open)
    {
        if (door is not { IsAlive: true, Button: { } button }) return;
        button.ClearClicked();
        button.Clicked += open;
    }

    void BindTaps()
    {
        Bind(satietyChargeBtn, OnClick_OpenSatietyCharge);
        Bind(shineCrystalChargeBtn, OnClick_OpenShineCrystalCharge);
        Bind(shopBtn, OnClick_OpenShop);
        Bind(questBtn, OnClick_OpenQuest);
        Bind(settingsBtn, OnClick_OpenSettings);
        Bind(membershipBtn, OnClick_OpenMembership);
        Bind(passBtn, OnClick_OpenPass);
        Bind(exchangeBtn, OnClick_OpenExchange);
        Bind(eventModeBtn, OnClick_OpenEventMode);
        Bind(dailyAttendanceBtn, OnClick_OpenDailyAttendance);
        Bind(discordBtn, OnClick_OpenDiscord);
        Bind(postBtn, OnClick_OpenPost);
        Bind(rankingBtn, OnClick_OpenRanking);
        Bind(dictBtn, OnClick_OpenDict);
        Bind(astraBtn, OnClick_OpenAstra);
        Bind(equipInventoryBtn, OnClick_OpenEquipInventory);
        Bind(stoneBtn, OnClick_OpenStone);
        Bind(inventoryBtn, OnClick_OpenInventory);
    }
}
