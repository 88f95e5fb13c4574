using Engine;

/// <summary>
/// Members that only code outside of this game uses. The panel itself goes through all doors, whatever their names are.
/// </summary>
public sealed partial class CampPanelController
{
    public required FixedCanvasButtonBehaviour satietyChargeBtn,
        shineCrystalChargeBtn,
        settingsBtn;
    public required FixedCanvasButtonBehaviour membershipBtn,
        exchangeBtn,
        passBtn,
        dailyAttendanceBtn,
        shopBtn,
        questBtn,
        eventModeBtn;

    /// <summary>For a layout in which the border has a door of its own.</summary>
    public FixedCanvasButtonBehaviour? borderBlockadeBtn;
    public required FixedCanvasButtonBehaviour postBtn,
        inventoryBtn,
        dictBtn,
        rankingBtn,
        discordBtn;

    public void OnClick_OpenQuest() => Hub.OpenQuestPopup();

    public void OnClick_OpenSettings() => Battle.OnClick_OpenSettings();

    public void OnClick_OpenPass() => OpenAloud(Hub.OpenPassEnterPopups);

    public void OnClick_OpenExchange() => OpenAloud(Hub.OpenExchangeShopPopup);

    public void OnClick_OpenPost() => Hub.OpenPostPopup();

    public void OnClick_OpenRanking() => OpenAloud(Hub.OpenRankingPopup);

    public void OnClick_OpenDict() => Hub.OpenBlessDictionaryPopup();

    public void OnClick_OpenAstra() => Hub.OpenAstraPopup();
}
