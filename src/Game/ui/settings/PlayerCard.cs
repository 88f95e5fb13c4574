using Audio.SFX;
using Engine;
using OutGame.Auth;
using OutGame.Backend;

/// <summary>Who plays: his number, his login, and the ways to another one. Those are only there in the camp.</summary>
public sealed class PlayerCard : Component
{
    const float Lowest = 216, Whole = 356, CopiedSeconds = 1.5f;

    public required Text uidText, linkedAccountIdText;
    public required Button uidCopyButton, accountButton, existingAccountLoginButton, factoryResetButton;

    bool _leadsOut;

    static string? Uid => AuthRuntimeContext.ExistingInstance?.FirebaseUid is { Length: > 0 } uid ? uid : Game.Find<IdentityService>()?.CurrentUser?.UserId;

    /// <param name="leadsOut">Below it lies the way out of a run instead.</param>
    public void Show(bool leadsOut)
    {
        _leadsOut = leadsOut;
        if (Uid is { Length: > 0 } uid) uidText.Show("settings.id", uid);
        else uidText.Show("settings.no_id");
        RefreshAccountButtonsForAuthState();
    }

    public void RefreshAccountButtonsForAuthState()
    {
        ShowLogin();
        bool isInCamp = !_leadsOut && GameManager.InstanceOrNone?.CurrentState == GameManager.GameState.Camp && BackendFeatureFlags.UseAccountLinking;
        IdentityUser? user = AuthRuntimeContext.ExistingInstance?.CurrentAuth?.FirebaseUser;
        accountButton.Object.IsOn = isInCamp && user is { IsAnonymous: true };
        // A guest could never come back to it.
        factoryResetButton.Object.IsOn = isInCamp && user is { IsAnonymous: false } && BackendFeatureFlags.UseAccountDeletionGrace;
        existingAccountLoginButton.Object.IsOn = isInCamp && BackendFeatureFlags.UseAccountRestoreLogin;
        if (Object.Get<Box>() is { } card) card.size.Y = _leadsOut || accountButton.Object.IsOn || existingAccountLoginButton.Object.IsOn ? Whole : Lowest;
    }

    protected override void Created()
    {
        uidCopyButton.Clicked += Copy;
        uidCopyButton.Held += () => CheatManager.InstanceOrNone?.OpenCheatHubFromSettings(Object.GetInParents<SettingsPopupUI>());
        accountButton.Clicked += static () => PopupCanvasManager.InstanceOrNone?.OpenAccountPopup();
        existingAccountLoginButton.Clicked += static () => PopupCanvasManager.InstanceOrNone?.OpenRestoreAccountPopup();
    }

    void ShowLogin()
    {
        AuthResult? auth = AuthRuntimeContext.ExistingInstance?.CurrentAuth;
        IdentityUser? user = auth?.FirebaseUser ?? Game.Find<IdentityService>()?.CurrentUser;
        if (user is null or { IsAnonymous: true }) linkedAccountIdText.Show("settings.guest");
        else if ((user.Email ?? auth?.Email) is { Length: > 0 } address) linkedAccountIdText.Show("settings.account", MaskedName.Of(address));
        // All else that is known of a login is a number, in which nobody would see himself.
        else linkedAccountIdText.Show("settings.linked");
    }

    void Copy()
    {
        if (Uid is not { Length: > 0 }) return;
        Game.Of<IDesktop>().Clipboard = uidText.Value;
        Sfx.Play(SfxId.UI_Click);
        PopupCanvasManager.InstanceOrNone?.ShowSystemMessageType2("profile_uid_copied", CopiedSeconds);
        DevTopicUnlockController.NotifyUidCopied();
    }
}
