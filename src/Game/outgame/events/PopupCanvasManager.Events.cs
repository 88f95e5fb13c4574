/// <summary>The special modes.</summary>
public sealed partial class PopupCanvasManager
{
    public required ModeListOpener modes;
    public required EventModeDescriptionPopupUI eventModeDescriptionPopup;

    public void OpenEventModePopup() => modes.Open();

    public void OpenEventModePopupAfterBorderBlockadeRewardClose() => modes.OpenRaid();

    /// <summary>Seen over the fight until it is called again with another text, or with none.</summary>
    public void SetEventModeDescription(string message) => eventModeDescriptionPopup.SetMessage(message);

    public void OpenShellCollectEventPopup() => Popups.Open<ShellCollectEventPopupUI>();
}
