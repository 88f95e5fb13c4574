using Engine;
using OutGame.Backend;

namespace OutGame.Auth;

/// <summary>
/// Of a login that could not be linked, since it opens another account. Whoever goes there at once needn't sign in a
/// second time. It serves once, and only if he says so: at any other sign-in he may mean another login.
/// </summary>
sealed class KeptProof
{
    /// <summary>Well before the server takes it no more.</summary>
    static readonly TimeSpan _lasts = TimeSpan.FromMinutes(2);

    IdentityLoginRequest? _login;
    string _server = "",
        _uid = "";
    TimeSpan _ends;

    /// <summary>The next one who signs in means this login.</summary>
    public bool IsMeant { get; set; }

    /// <param name="uid">Who played when it was proved.</param>
    public void Keep(IdentityLoginRequest login, string server, string uid)
    {
        _login = login;
        _server = server;
        _uid = uid;
        _ends = Game.Current.Clock.SinceStart + _lasts;
        IsMeant = false;
    }

    /// <summary>Null when he has to be asked.</summary>
    public IdentityLoginRequest? Take(string provider, string? uid)
    {
        IdentityLoginRequest? login =
            IsMeant
            && _login?.provider == provider
            && _uid == uid
            && _server == BackendEndpoints.FunctionsBaseUrl
            && Game.Current.Clock.SinceStart < _ends
                ? _login
                : null;
        _login = null;
        IsMeant = false;
        // It was proved with the key of whoever plays. An old copy of that one must not open this account, too.
        login?.newSecret = IdentityService.NewSecret();
        return login;
    }
}
