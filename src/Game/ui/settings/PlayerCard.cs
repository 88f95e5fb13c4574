using Engine;
using OutGame.Auth;
using OutGame.Backend;

/// <summary>Who plays: his number, his login, and the ways to another one. Those are only there in the camp.</summary>
public sealed class PlayerCard : Component
{
    /// <summary>How high the card is with buttons below, and without.</summary>
    public required float whole,
        lowest;

    public required Text uidText,
        linkedAccountIdText;

    /// <summary>Which game each button is about, and during a run where those buttons are.</summary>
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

    /// <param name="leadsOut">
    /// Whether the way out of a run lies below the card, instead of those to other logins.
    /// </param>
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
        // A guest could never take it back, since he has no login.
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

    /// <summary>The server may give him an account while he looks.</summary>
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
        // All else that is known of a login is a number, in which nobody would see himself.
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
