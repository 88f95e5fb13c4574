/// <summary>Whether play waits for a popup.</summary>
public partial class UIManager
{
    /// <summary>Asks all popups anew whether play must wait.</summary>
    public void RefreshPopupPause()
    {
        bool pause = false;
        foreach (PopupUI popup in _stack) pause |= popup is { IsAlive: true, Object.IsActive: true, Behavior: PopupBehavior.Modal, PausesTime: true };
        GameManager.Instance?.SetPopupPause(pause);
    }
}
