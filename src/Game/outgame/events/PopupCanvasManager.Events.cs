/// <summary>The special modes.</summary>
public sealed partial class PopupCanvasManager
{
    public required ModeListOpener modes;

    public void OpenEventModePopup() => modes.Open();
    public void RequestRestoreEventModePopupAfterChildClose() => modes.Restore();
    public void OpenEventModePopupAfterBorderBlockadeRewardClose() => modes.OpenRaid();
}
