using Engine;

/// <summary>The popup in which the player buys levels for star seeds.</summary>
public sealed class AstraPopupUI : PopupUI
{
    public required AstraPopupController controller;

    public override Button? WayBackForKeys =>
        controller.preview.Object.IsOn ? controller.preview.closeButton : base.WayBackForKeys;

    /// <summary>Closes the list of all gifts first, if it is open.</summary>
    public override void GoBack()
    {
        if (controller.preview.Object.IsOn)
            controller.preview.Close();
        else
            base.GoBack();
    }
}
