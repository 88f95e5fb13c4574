using Engine;

namespace OutGame.Auth;

/// <summary>
/// The castle's guest book, opened during a game. Its left page offers the logins, and its right one the way back to
/// the game.
/// </summary>
public abstract class AccountBookPopup : PopupUI
{
    public required Button googleButton;

    /// <summary>Its <see cref="LoginOffer"/> says when it is seen, and what it does.</summary>
    public required Button appleButton;

    public required Text firstText,
        secondText;

    protected override void Created()
    {
        base.Created();
        googleButton.Clicked += () => Choose(AuthProviderType.Google);
    }

    protected override void OnOpen()
    {
        base.OnOpen();
        LoginOffer.MakeAll(Object, Choose);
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
