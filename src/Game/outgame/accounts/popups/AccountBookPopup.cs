using Engine;
using OutGame.Backend;

namespace OutGame.Auth;

/// <summary>
/// The castle's guest book, opened in the middle of a game: a login lies on its left page, and the way back on the
/// right one.
/// </summary>
public abstract class AccountBookPopup : PopupUI
{
    public required Button googleButton,
        appleButton;
    public required Text firstText,
        secondText;

    protected static bool IsGuest =>
        AuthRuntimeContext.Instance.CurrentAuth?.FirebaseUser is null or { IsAnonymous: true };

    protected override void Created()
    {
        base.Created();
        googleButton.Clicked += () => Choose(AuthProviderType.Google);
        appleButton.Clicked += () => Choose(AuthProviderType.Apple);
    }

    protected override void OnOpen()
    {
        base.OnOpen();
        ShowOffers();
        AskOffers().Watch("asking how players can sign in");
    }

    /// <summary>What was begun goes on when the page is closed.</summary>
    protected abstract Task Go(AuthProviderType provider);

    void Choose(AuthProviderType provider)
    {
        Close();
        Go(provider).Watch("a way to another account");
    }

    async Task AskOffers()
    {
        if (Game.Find<IAccountLogins>() is not { } logins || Game.Of<IdentityService>().CurrentUser is not { } player)
            return;
        if ((await BackendClient.Ask(logins.RefreshAsync(player))).Granted is not null && IsAlive)
            ShowOffers();
    }

    void ShowOffers() =>
        appleButton.Object.IsOn = Game.Find<IAccountLogins>()?.IsOffered(AuthProviderType.Apple) == true;
}
