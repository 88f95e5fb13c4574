/// <summary>What fills the purse.</summary>
public sealed partial class PopupCanvasManager
{
    public SatietyChargePopupUI? satietyChargePopup => FindPopup<SatietyChargePopupUI>();

    /// <summary>Not in the middle of a lesson.</summary>
    /// <param name="onChargeSucceeded">Called once, after whoever has eaten is seen to leave.</param>
    /// <param name="price">Of the run that was asked for; null when there is none.</param>
    public void OpenSatietyChargePopup(Action? onChargeSucceeded = null, int? price = null)
    {
        if (TutorialManager.Instance.IsRunningSequence || TutorialManager.Instance.IsCampWakeUpPendingOrRunning)
            return;
        GetPopup<SatietyChargePopupUI>().Object.Get<SatietyChargePopupController>()?.Open(onChargeSucceeded, price);
    }
}
