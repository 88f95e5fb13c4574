public sealed partial class PopupCanvasManager
{
    /// <summary>
    /// UserProfileCampButtonBinder calls this after it has played the opening sound.
    /// </summary>
    public void OpenUserProfilePopup() => Popups.Open<UserProfilePopupUI>();
}
