/// <summary>
/// The wall at the border. Its two steps share one stage: first how hard it will be, then what the heroes take along.
/// </summary>
public sealed class BorderBlockadePopup : PopupUI
{
    public required BorderBlockadePopupController controller;

    /// <summary>Whether the player came from the camp, and not from the list of special modes.</summary>
    public bool IsFromCamp { get; private set; }

    /// <summary>From the second step back to the first.</summary>
    public override void GoBack()
    {
        if (!controller.ShowFirstStep())
            base.GoBack();
    }

    /// <summary>The button is drawn as an arrow, and means what Escape does.</summary>
    protected override void PressClose() => GoBack();

    protected override void OnOpen()
    {
        base.OnOpen();
        IsFromCamp = PopupCanvasManager.Instance.FindPopup<EventModePopupUI>() is not { IsOpen: true };
        controller.OpenEnterPopup();
    }
}
