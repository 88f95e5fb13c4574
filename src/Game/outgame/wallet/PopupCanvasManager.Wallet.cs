/// <summary>Opens the popup in which the player fills up his satiety.</summary>
public sealed partial class PopupCanvasManager
{
    public SatietyChargePopupUI? satietyChargePopup => FindPopup<SatietyChargePopupUI>();

    /// <summary>Opens the popup, but never in the middle of a lesson.</summary>
    /// <param name="onChargeSucceeded">Called once, after whoever has eaten is seen to leave.</param>
    /// <param name="price">Of the run that was asked for; null when there is none.</param>
    public void OpenSatietyChargePopup(Action? onChargeSucceeded = null, int? price = null)
    {
        if (TutorialManager.Instance.IsRunningSequence || TutorialManager.Instance.IsCampWakeUpPendingOrRunning)
            return;
        GetPopup<SatietyChargePopupUI>().Object.Need<SatietyChargePopupController>().Open(onChargeSucceeded, price);
    }
}
