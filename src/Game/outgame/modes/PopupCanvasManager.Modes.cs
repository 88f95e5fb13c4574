/// <summary>The special modes.</summary>
public sealed partial class PopupCanvasManager
{
    public required ModeListOpener modes;
    public required EventModeDescriptionPopupUI eventModeDescriptionPopup;

    public void OpenEventModePopup() => modes.Open();

    public void OpenEventModePopupAfterBorderBlockadeRewardClose() => modes.OpenRaid();

    /// <summary>Shows a text over the fight, until this is called with another text or an empty one.</summary>
    public void SetEventModeDescription(string message) => eventModeDescriptionPopup.SetMessage(message);
}
