/// <summary>
/// The window of the border, which shows a wall with the chosen heroes on it. It has two pages: on the first the player
/// chooses the difficulty, on the second he sees the heroes and their equipment and begins the fight.
/// </summary>
public sealed class BorderBlockadePopup : PopupUI
{
    public required BorderBlockadePopupController controller;

    /// <summary>Whether the player came from the camp, and not from the list of special modes.</summary>
    public bool IsFromCamp { get; private set; }

    /// <summary>Leads from the second page back to the first, and from there out.</summary>
    public override void GoBack()
    {
        if (!controller.ShowFirstStep())
            base.GoBack();
    }

    /// <summary>The close button is drawn as an arrow back, so it does the same as Escape.</summary>
    protected override void PressClose() => GoBack();

    protected override void OnOpen()
    {
        IsFromCamp = PopupCanvasManager.Instance.FindPopup<EventModePopupUI>() is not { IsOpen: true };
        controller.OpenEnterPopup();
    }
}
