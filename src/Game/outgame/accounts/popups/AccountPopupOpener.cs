using Engine;
using OutGame.Auth;

/// <summary>Opens the popups to link an account, to restore one, and to sign out.</summary>
public sealed class AccountPopupOpener : Component
{
    /// <summary>Does nothing without a session, since there is no account to link.</summary>
    public void OpenLink()
    {
        if (AuthRuntimeContext.Instance.HasSession)
            LinkAccountPopupController.RequestLink();
    }

    public void OpenRestore() => RestoreAccountPopupController.RequestRestore();

    /// <summary>The settings offer this only to accounts with a login, since a guest could not come back.</summary>
    public void OpenSignOut()
    {
        AccountDeletionConfirmPopup question = Popups.Get<AccountDeletionConfirmPopup>();
        question.SetConfirmButtonLabel("", "settings.sign_out");
        question.Open(
            "",
            "settings.sign_out",
            "",
            "account.restore.login_left",
            static () => AccountFlows.Short.SignOut().Watch("signing out"),
            null
        );
    }
}
