/// <summary>Linking and restoring an account.</summary>
public sealed partial class PopupCanvasManager
{
    /// <summary>
    /// Set before any of the three methods below runs, since they only pass the call on to it.
    /// </summary>
    public required AccountPopupOpener accounts;

    public void OpenAccountPopup() => accounts.OpenLink();

    public void OpenRestoreAccountPopup() => accounts.OpenRestore();

    public void OpenSignOutPopup() => accounts.OpenSignOut();
}
