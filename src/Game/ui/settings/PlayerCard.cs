using Engine;
using OutGame.Auth;
using OutGame.Backend;

/// <summary>Shows the player's number and his login. In the camp he can also change his login here.</summary>
public sealed class PlayerCard : Component
{
    /// <summary>The height of the card with buttons, and without.</summary>
    public required float whole,
        lowest;

    public required Text uidText,
        linkedAccountIdText;

    /// <summary>Explain the buttons. During a run, the last one says that they are found in the camp.</summary>
    public required Text linkText,
        signInText,
        awayText;
    public required Button uidCopyButton,
        accountButton,
        existingAccountLoginButton,
        signOutButton,
        factoryResetButton;

    bool _leadsOut;

    static string? Uid => AuthRuntimeContext.Uid is { Length: > 0 } uid ? uid : IdentityService.LiveUid;

    /// <param name="leadsOut">Whether the settings lead out of a run. Then the buttons for logins are hidden.</param>
    public void Show(bool leadsOut)
    {
        _leadsOut = leadsOut;
        if (Uid is { Length: > 0 } uid)
            uidText.Show("settings.id", PlayerId.Short(uid));
        else
            uidText.Show("settings.no_id");
        RefreshAccountButtonsForAuthState();
    }

    public void RefreshAccountButtonsForAuthState()
    {
        ShowLogin();
        bool isInCamp = !_leadsOut && GameManager.Instance.CurrentState == GameManager.GameState.Camp;
        IdentityUser? user = AuthRuntimeContext.Instance.CurrentAuth?.FirebaseUser;
        accountButton.Object.IsOn = isInCamp && user is { IsAnonymous: true };
        // A guest couldn't come back after either of them, since he has no login.
        factoryResetButton.Object.IsOn = signOutButton.Object.IsOn = isInCamp && user is { IsAnonymous: false };
        existingAccountLoginButton.Object.IsOn = isInCamp;
        existingAccountLoginButton
            .Object.NeedInChildren<Text>()
            .Show(user is { IsAnonymous: false } ? "settings.switch_account" : "settings.sign_in");
        linkText.Object.IsOn = signInText.Object.IsOn = accountButton.Object.IsOn;
        awayText.Object.IsOn = _leadsOut && user is not null;
        awayText.Show(user is { IsAnonymous: false } ? "settings.sign_out_in_camp" : "settings.link_in_camp");
        Object.Need<Box>().size.Y = _leadsOut || isInCamp ? whole : lowest;
    }

    protected override void Created()
    {
        uidCopyButton.Clicked += Copy;
        uidCopyButton.Held += () =>
            CheatManager.Instance.OpenCheatHubFromSettings(Object.GetInParents<SettingsPopupUI>());
        accountButton.Clicked += static () => PopupCanvasManager.Instance.OpenAccountPopup();
        existingAccountLoginButton.Clicked += static () => PopupCanvasManager.Instance.OpenRestoreAccountPopup();
        signOutButton.Clicked += static () => PopupCanvasManager.Instance.OpenSignOutPopup();
    }

    protected override void Enabled() => AuthRuntimeContext.Instance.Changed += ShowAgain;

    protected override void Disabled() => AuthRuntimeContext.Instance.Changed -= ShowAgain;

    /// <summary>A new player may get his account while the card is open.</summary>
    void ShowAgain() => Show(_leadsOut);

    void ShowLogin()
    {
        AuthResult? auth = AuthRuntimeContext.Instance.CurrentAuth;
        IdentityUser? user = auth?.FirebaseUser ?? Game.Of<IdentityService>().CurrentUser;
        if (user is null or { IsAnonymous: true })
            linkedAccountIdText.Show("settings.guest");
        else if ((user.Email ?? auth?.Email) is { Length: > 0 } address)
            linkedAccountIdText.Show("settings.account", MaskedName.Of(address));
        else if (user.ProviderData.FirstOrDefault(static login => login.Name.Length > 0) is { } login)
            linkedAccountIdText.Show("settings.account", MaskedName.OfLogin(login.Name));
        // Otherwise only a number is known, which would tell the player nothing.
        else
            linkedAccountIdText.Show("settings.linked");
    }

    void Copy()
    {
        if (Uid is not { Length: > 0 } uid)
            return;
        PlayerId.Copy(Game.Of<Texts>().Format("settings.id", uid));
        DevTopicUnlockController.NotifyUidCopied();
    }
}
