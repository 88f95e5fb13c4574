using System.Collections;
using Engine;
using OutGame.Auth;

/// <summary>The ways to keep an account and to bring one back.</summary>
public sealed class AccountPopupOpener : Component
{
    /// <summary>Without a session nobody knows whose account it would be.</summary>
    public void OpenLink()
    {
        if (AuthRuntimeContext.Instance.HasSession) LinkAccountPopupController.RequestLink();
    }

    /// <summary>What lies on this device is given up for it, so that is said first.</summary>
    public void OpenRestore() => Popups.Get<RestoreWarningPopup>().Open(() => Run(Co_Restore()), null);

    static IEnumerator Co_Restore()
    {
        // The warning has to be gone.
        yield return Wait.While(static () => UIManager.Instance is { IsTransitioning: true });
        RestoreAccountPopupController.RequestRestore();
    }
}
