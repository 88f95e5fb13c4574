using Engine;
using OutGame.Backend;

namespace OutGame.Auth;

/// <summary>
/// Links the account or changes to another one: the player first chooses which, and then a login. He is told how that
/// has ended. After a success, the game begins anew once he has closed the message.
/// </summary>
/// <remarks>
/// For others who build on the game. Its own players have <see cref="LinkAccountPopupController"/> and
/// <see cref="RestoreAccountPopupController"/>, so this one opens only from the playground.
/// </remarks>
public sealed class AccountManagePopupController : PopupUI
{
    public required Box mainView,
        providerView;
    public required Text guidanceText,
        restoreModeLabel,
        providerHeaderText;
    public required Button linkModeButton,
        restoreModeButton,
        appleButton,
        googleButton,
        providerBackButton;

    Mode _mode;

    public enum Mode
    {
        None = 0,
        Link = 1,
        Restore = 2,
    }

    static bool IsGuest => AuthRuntimeContext.Instance.IsGuest;
    static string RestoreName => IsGuest ? "account.manage.restore" : "account.manage.switch";

    public static void RequestOpen()
    {
        if (BackendFeatureFlags.UseAccountLinking)
            Popups.Open<AccountManagePopupController>();
    }

    protected override void Created()
    {
        base.Created();
        linkModeButton.Clicked += () => Choose(Mode.Link, "account.manage.link");
        restoreModeButton.Clicked += () => Choose(Mode.Restore, RestoreName);
        providerBackButton.Clicked += () => Show(isFirst: true);
        googleButton.Clicked += () => Go(AuthProviderType.Google);
    }

    protected override void OnOpen()
    {
        base.OnOpen();
        Show(isFirst: true);
        guidanceText.Show(IsGuest ? "account.manage.guest" : "account.manage.login");
        restoreModeLabel.Show(RestoreName);
        linkModeButton.Object.IsOn = IsGuest;
        LoginOffer.MakeAll(Object, Go);
    }

    void Choose(Mode mode, string header)
    {
        _mode = mode;
        providerHeaderText.Show(header);
        Show(isFirst: false);
    }

    void Show(bool isFirst)
    {
        mainView.Object.IsOn = isFirst;
        providerView.Object.IsOn = !isFirst;
    }

    void Go(AuthProviderType provider)
    {
        Close();
        var flows = new AccountFlows(static message => AccountResultPopup.Tell(message, null), AccountResultPopup.Tell);
        if (_mode == Mode.Link)
            flows.Link(provider).Watch("linking a login");
        else
            Ask(IsGuest ? "account.restore.guest_left" : "account.restore.login_left", () =>
                flows.Restore(provider).Watch("going over to another account")
            );
    }

    static void Ask(string key, Action onConfirm)
    {
        AccountResultPopup popup = Popups.Get<AccountResultPopup>();
        popup.cancelButton.Object.IsOn = true;
        popup.SetConfirmButtonLabel("", "signin.account");
        popup.SetDescription("", key);
        popup.Open(onConfirm, null);
    }
}
