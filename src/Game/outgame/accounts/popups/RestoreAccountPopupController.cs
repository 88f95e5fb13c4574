using Engine;
using OutGame.Backend;

namespace OutGame.Auth;

/// <summary>
/// Changes to an account that exists already. The page tells the player beforehand what he leaves behind.
/// </summary>
public sealed class RestoreAccountPopupController : AccountBookPopup
{
    public required Text secondTitle;

    public static void RequestRestore()
    {
        if (BackendFeatureFlags.UseAccountLinking && BackendFeatureFlags.UseAccountRestoreLogin)
            Popups.Open<RestoreAccountPopupController>();
    }

    protected override void OnOpen()
    {
        base.OnOpen();
        bool isGuest = AuthRuntimeContext.Instance.IsGuest;
        secondTitle.Show(isGuest ? "account.manage" : "settings.switch_account");
        secondText.Show(isGuest ? "account.restore.guest_left" : "account.restore.login_left");
    }

    protected override Task Go(AuthProviderType provider) => AccountFlows.Short.Restore(provider);
}
