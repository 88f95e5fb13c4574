using Engine;
using OutGame.Backend;

namespace OutGame.Auth;

/// <summary>
/// On the button of a login that not every server takes: it is seen only where this one does. The first login needs
/// none, since it is always taken.
/// </summary>
public sealed class LoginOffer : Component
{
    public AuthProviderType provider = AuthProviderType.Apple;

    Action<AuthProviderType>? _choose;

    /// <summary>Offers each login that has such a button in the screen.</summary>
    /// <param name="choose">Gets the one that the player takes. Null when he isn't asked for a login.</param>
    public static void MakeAll(SceneObject screen, Action<AuthProviderType>? choose)
    {
        List<LoginOffer> offers = [];
        screen.GetAllInChildren(offers, alsoInactive: true);
        foreach (LoginOffer offer in offers)
            offer.Make(choose).Watch("asking how players can sign in");
    }

    protected override void Created() => Object.Need<Button>().Clicked += () => _choose?.Invoke(provider);

    /// <summary>Shows the button by the server's last answer first, and then by a new one.</summary>
    async Task Make(Action<AuthProviderType>? choose)
    {
        _choose = choose;
        var logins = Game.Find<IAccountLogins>();
        Object.IsOn = choose is not null && logins?.IsOffered(provider) == true;
        if (choose is null || logins is null)
            return;
        await BackendClient.Ask(logins.RefreshAsync(Game.Of<IdentityService>().CurrentUser));
        // The screen may ask something else by now.
        if (IsAlive && _choose == choose)
            Object.IsOn = logins.IsOffered(provider);
    }
}
