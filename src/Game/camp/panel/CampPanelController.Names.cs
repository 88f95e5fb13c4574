/// <summary>The names that nobody here calls, and others may.</summary>
public sealed partial class CampPanelController
{
    public void OnClick_OpenQuest() => Hub.OpenQuestPopup();

    public void OnClick_OpenSettings() => Battle?.OnClick_OpenSettings();

    public void OnClick_OpenPass() => OpenAloud(Hub.OpenPassEnterPopups);

    public void OnClick_OpenExchange() => OpenAloud(Hub.OpenExchangeShopPopup);

    public void OnClick_OpenPost() => Hub.OpenPostPopup();

    public void OnClick_OpenRanking() => OpenAloud(Hub.OpenRankingPopup);

    public void OnClick_OpenDict() => Hub.OpenBlessDictionaryPopup();

    public void OnClick_OpenAstra() => Hub.OpenAstraPopup();
}
