using Audio.SFX;

/// <summary>Opens the choice of cards, and Hazel's shop.</summary>
public sealed partial class PopupCanvasManager
{
    public void ShowKarmaInfoMessage(float displaySeconds) => banners.karmaInfoPopup.Show(displaySeconds);

    /// <summary>Offers the given cards. Each page gets a skip card at its end.</summary>
    /// <param name="onComplete">Called once the popup has closed.</param>
    public void OpenKarmaSelectPopup(
        Action? onComplete,
        IEnumerable<KarmaChoiceUIController.KarmaChoiceData> initialChoices,
        Action<Action<List<KarmaChoiceUIController.KarmaChoiceData>>>? rerollProvider,
        Action<KarmaChoiceUIController.KarmaChoiceData>? onChoiceConfirmed,
        int? level = null
    )
    {
        KarmaSelectUI popup = GetPopup<KarmaSelectUI>();
        popup.Prepare(
            onComplete,
            KarmaManager.BuildKarmaChoicesWithSkip(initialChoices),
            rerollProvider is null
                ? null
                : deliver => rerollProvider(next => deliver(KarmaManager.BuildKarmaChoicesWithSkip(next))),
            onChoiceConfirmed,
            level
        );
        Sfx.PlayUI(SfxId.UI_KarmaLevelUpOpen);
        UIManager.Instance.OpenPopup(popup);
    }

    public void OpenKarmaShop()
    {
        DailyQuestManager.Instance.ReportProgress(DailyQuestType.VisitKarmaShop, 1);
        GetPopup<KarmaShopPopup>().Object.Need<KarmaUIController>().Open();
    }

    /// <summary>Closes the shop and its board, and opens the portal if the player may go on.</summary>
    public void CloseKarmaShop() => KarmaShopExit.Leave();
}
