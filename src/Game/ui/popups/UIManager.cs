/// <summary>
/// The stack of popups: only the top one takes taps, and play waits while one of them pauses it. So far only the calls are
/// there.
/// </summary>
public partial class UIManager : Singleton<UIManager>
{
    /// <summary>Called when the last popup is gone.</summary>
    public Action? OnLastPopupClosed;

    public PopupUI? CurrentOpenPopup => null;
    public bool IsTransitioning => false;

    public void OpenPopup(PopupUI? popup) { }

    /// <summary>Without telling the popup's OnClose; <see cref="PopupUI.Close"/> does that.</summary>
    public void CloseCurrentPopup() { }
    public void CloseSpecificPopup(PopupUI? popup) { }
    public void CloseAllPopups() { }
    public void ForceCloseAll() { }

    /// <summary>Asks all popups anew whether play must wait.</summary>
    public void RefreshPopupPause() { }
}
