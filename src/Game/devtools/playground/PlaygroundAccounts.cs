/*
 * Connects account buttons to the popups and to AuthManager, and shows the current login. Co_Look
 * loads the local save, waits for the server session and then fetches the currency, while Update
 * keeps the buttons and the text in step with the login state. Status messages from AuthManager
 * appear as system messages while the component is enabled.
 */
using System.Collections;
using Engine;
using OutGame.Auth;
using OutGame.Backend;

/// <summary>Shows who plays, with buttons for all that can be done with his account.</summary>
public sealed class PlaygroundAccounts : Component
{
    public required Text who;
    public required Button link,
        restore,
        manage,
        unlink,
        leave,
        delete;

    static AuthManager Auth => AuthManager.Instance;

    protected override void Created()
    {
        link.Clicked += static () => PopupCanvasManager.Instance.OpenAccountPopup();
        restore.Clicked += static () => PopupCanvasManager.Instance.OpenRestoreAccountPopup();
        manage.Clicked += AccountManagePopupController.RequestOpen;
        unlink.Clicked += static () => Auth.UnlinkAsync(AuthProviderType.Google).Watch("taking a login away");
        leave.Clicked += static () => Auth.SignOutAndReload();
        delete.Clicked += static () => Auth.RequestDeletionAsync().Watch("asking for an end");
    }

    /// <summary>
    /// Paired with Disabled, so that Auth holds no handler of a component that is switched off and
    /// a second enabling doesn't show each message twice.
    /// </summary>
    protected override void Enabled() => Auth.OnStatusChanged += Tell;

    protected override void Disabled() => Auth.OnStatusChanged -= Tell;

    protected override void Started() => Run(Co_Look());

    /// <summary>
    /// Read anew in each update, since linking and unlinking finish some time after the click. A
    /// guest can only link; the other three need a login.
    /// </summary>
    protected override void Update()
    {
        bool isGuest = AuthRuntimeContext.Instance.IsGuest;
        link.isPressable = isGuest;
        unlink.isPressable = !isGuest;
        leave.isPressable = !isGuest;
        delete.isPressable = !isGuest;
        who.Show(
            isGuest ? "playground.account_guest" : "playground.account_login",
            DurableOutboundQueue.UidSuffix(AuthRuntimeContext.Uid),
            SaveLoadDataManager.Instance.Server.starGem
        );
    }

    static void Tell(string status) => PopupCanvasManager.Instance.ShowSystemMessage(status);

    static IEnumerator Co_Look()
    {
        SaveLoadDataManager.Instance.InitializeFromLocal();
        // The currency is asked from the server, so it has to wait for the session.
        yield return Wait.Until(static () => Auth.IsServerSessionReady);
        yield return UserCurrencyManager.Instance.InitializeCurrency();
    }
}
