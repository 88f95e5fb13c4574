/// <summary>Whether play waits for a popup.</summary>
public partial class UIManager
{
    /// <summary>Asks all popups anew whether play must wait.</summary>
    public void RefreshPopupPause()
    {
        if (CheatManager.Instance.PutsOffPause())
            return;
        bool pause = false;
        foreach (PopupUI popup in _stack)
            pause |= popup is { IsAlive: true, Object.IsActive: true, Behavior: PopupBehavior.Modal, PausesTime: true };
        GameManager game = GameManager.Instance;
        game.SetPopupPause(pause);
        // What was pressed before a popup came or went must not happen after it.
        game.ActivePlayer?.thisController.OnGameplayPausedExternally();
    }
}
