/// <summary>Opens the popup in which the player fills up his satiety.</summary>
public sealed partial class PopupCanvasManager
{
    public SatietyChargePopupUI? satietyChargePopup => FindPopup<SatietyChargePopupUI>();

    /// <summary>Opens the popup, but never in the middle of a lesson.</summary>
    /// <param name="onChargeSucceeded">Called once the player has eaten and the popup has closed.</param>
    /// <param name="price">What the run costs that the player wants to begin; null if he just wants to eat.</param>
    public void OpenSatietyChargePopup(Action? onChargeSucceeded = null, int? price = null)
    {
        if (TutorialManager.Instance.IsRunningSequence || TutorialManager.Instance.IsCampWakeUpPendingOrRunning)
            return;
        GetPopup<SatietyChargePopupUI>().Object.Need<SatietyChargePopupController>().Open(onChargeSucceeded, price);
    }
}
