using Engine;
using OutGame.Backend;

namespace OutGame.Auth;

/// <summary>
/// The castle's guest book, opened during a game. Its left page offers the logins, and its right one the way back to
/// the game.
/// </summary>
public abstract class AccountBookPopup : PopupUI
{
    public required Button googleButton,
        appleButton;
    public required Text firstText,
        secondText;

    protected override void Created()
    {
        base.Created();
        googleButton.Clicked += () => Choose(AuthProviderType.Google);
        appleButton.Clicked += () => Choose(AuthProviderType.Apple);
    }

    protected override void OnOpen()
    {
        base.OnOpen();
        ShowOffers(appleButton).Watch("asking how players can sign in");
    }

    /// <summary>
    /// Shows the button if the server takes such logins, as it was last asked, and then as it answers now.
    /// </summary>
    internal static async Task ShowOffers(Button apple)
    {
        var logins = Game.Find<IAccountLogins>();
        apple.Object.IsOn = logins?.IsOffered(AuthProviderType.Apple) == true;
        if (logins is null || Game.Of<IdentityService>().CurrentUser is not { } player)
            return;
        await BackendClient.Ask(logins.RefreshAsync(player));
        if (apple.IsAlive)
            apple.Object.IsOn = logins.IsOffered(AuthProviderType.Apple);
    }

    /// <summary>
    /// Does what the popup offers, with the login that the player has chosen. The popup closes at once.
    /// </summary>
    protected abstract Task Go(AuthProviderType provider);

    void Choose(AuthProviderType provider)
    {
        Close();
        Go(provider).Watch("a way to another account");
    }
}
