/// <summary>
/// The screens on which the player chooses the next run: the gate's own, and the map that takes its place after the
/// tenth stage.
/// </summary>
public sealed partial class PopupCanvasManager
{
    const float HudFadeSeconds = 0.2f;

    CampaignStageSelectionPopupUI? CampaignMap => FindPopup<CampaignStageSelectionPopupUI>();

    public bool IsDungeonEnterPopupOpen { get; private set; }

    /// <param name="onConfirmEnter">Called with the multiplier.</param>
    public bool OpenDungeonEnterPopup(Action<int> onConfirmEnter)
    {
        HideCampHud();
        IsDungeonEnterPopupOpen = true;
        DungeonEnterPopupUI entry = GetPopup<DungeonEnterPopupUI>();
        entry.OpenForDungeonEntry(onConfirmEnter);
        if (entry.IsOpen)
            return true;
        IsDungeonEnterPopupOpen = false;
        ShowCampHud();
        return false;
    }

    public void MarkDungeonEnterPopupClosed() => IsDungeonEnterPopupOpen = false;

    /// <summary>False as long as no chapter is open.</summary>
    /// <param name="onConfirmEnter">
    /// Called with the stage and the multiplier. The map stays until <see cref="CompleteCampaignStageEntryRequest"/>.
    /// </param>
    /// <param name="chapterId">Left out, the map opens where the player was last.</param>
    public bool OpenCampaignStageSelectionPopup(
        Action<CampaignStageRoute, int> onConfirmEnter,
        string? chapterId = null
    )
    {
        HideCampHud();
        CampaignStageSelectionPopupUI map = GetPopup<CampaignStageSelectionPopupUI>();
        map.SetCampaignCatalog(StageManager.Instance.CampaignCatalog);
        if (map.OpenForCampaign(onConfirmEnter, chapterId))
            return true;
        ShowCampHud();
        return false;
    }

    public void BeginCampaignStageEntryRequest() => CampaignMap?.BeginEntryRequest();

    public void CompleteCampaignStageEntryRequest(bool success) => CampaignMap?.CompleteEntryRequest(success);

    /// <summary>Brings back the camp's display when the gate's screens close, unless a run begins.</summary>
    internal static void ShowCampHud()
    {
        if (GameManager.Instance.CurrentState == GameManager.GameState.Camp)
            FixedCanvasManager.InstanceOrNone?.FadeCanvasTo(1, HudFadeSeconds);
    }

    static void HideCampHud()
    {
        FixedCanvasManager.InstanceOrNone?.HideDungeonStagePanelImmediate();
        FixedCanvasManager.InstanceOrNone?.FadeCanvasTo(0, HudFadeSeconds);
    }
}
