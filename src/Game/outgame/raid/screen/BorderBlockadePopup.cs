using Engine;

/// <summary>The wall at the border. Its two steps share one stage: first how hard it will be, then what the heroes take along.</summary>
public sealed class BorderBlockadePopup : PopupUI
{
    public required BorderBlockadePopupController controller;

    /// <summary>From the second step back to the first.</summary>
    public override void GoBack()
    {
        if (!controller.ShowFirstStep()) base.GoBack();
    }

    protected override void Created()
    {
        base.Created();
        pausesTime = false;
    }

    protected override void OnOpen()
    {
        base.OnOpen();
        controller.OpenEnterPopup();
    }
}
