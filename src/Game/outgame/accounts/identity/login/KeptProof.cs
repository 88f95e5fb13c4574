using Engine;
using OutGame.Backend;

namespace OutGame.Auth;

/// <summary>
/// Keeps the proof of a login that could not be linked, since it opens another account. If the player goes to that
/// account at once, he needn't sign in a second time. The proof serves once, and only for that: at any other sign-in he
/// may mean another login.
/// </summary>
sealed class KeptProof
{
    /// <summary>How long a proof is kept. The server would take it a little longer.</summary>
    static readonly TimeSpan _lasts = TimeSpan.FromMinutes(2);

    IdentityLoginRequest? _login;
    string _server = "",
        _uid = "";
    TimeSpan _ends;

    /// <summary>True while the player changes to the account of that login. Only then does the proof serve.</summary>
    public bool IsMeant { get; set; }

    /// <param name="uid">The account that played when the login was proved.</param>
    public void Keep(IdentityLoginRequest login, string server, string uid)
    {
        _login = login;
        _server = server;
        _uid = uid;
        _ends = Game.Current.Clock.SinceStart + _lasts;
    }

    /// <summary>Null when the player has to sign in on the page.</summary>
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
        // The proof was made with the secret of the current account. An old copy of that secret must not open this
        // account, too.
        login?.newSecret = IdentityService.NewSecret();
        return login;
    }
}
