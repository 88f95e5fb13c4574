using System.Security.Cryptography;
using System.Text;
using Engine;
using OutGame.Backend;

namespace OutGame.Auth;

/// <summary>
/// Knows who plays on this device. A guest needs neither name nor password: a secret in the player's folder is his key,
/// so his account moves with a copy of the folder, and is still his after a year. An account with a login has such a
/// key, too.
/// </summary>
/// <param name="accounts">Comes from the last game when this one begins anew.</param>
public sealed class IdentityService(IFiles files, AccountPassage accounts)
{
    public const string FileName = "identity.json";

    const string GuestFunction = "identitySignInGuest",
        LoginFunction = "identitySignInLogin";

    static readonly TimeSpan _timeout = TimeSpan.FromSeconds(15);

    /// <summary>A token that ends on its way to the server would cost a second try, so it is renewed earlier.</summary>
    static readonly TimeSpan _reserve = TimeSpan.FromMinutes(5);

    /// <summary>The time between two tries to write keys that the disk has refused.</summary>
    const float RetrySeconds = 5;

    readonly IdentityKeys _keys = accounts.Keys ??= new(files);

    /// <summary>The server whose account <see cref="_user"/> is. Null when that has to be looked up again.</summary>
    string? _server;
    IdentityUser? _user;
    Token? _token;

    /// <summary>True while listeners are told of a new token.</summary>
    bool _isTellingToken;

    /// <summary>When the keys were last written again, in real time.</summary>
    double _retriedAt;

    /// <summary>Raised when there is a new token.</summary>
    public event Action? IdTokenChanged;

    /// <summary>Raised when an account has signed in or out.</summary>
    public event Action? StateChanged;

    /// <summary>
    /// The account that is signed in at the identity service. During a change it is ahead of
    /// <see cref="AuthRuntimeContext.Uid"/>, the account whose game this is.
    /// </summary>
    public static string? LiveUid => Game.Of<IdentityService>().CurrentUser?.UserId;

    /// <summary>Null until the server has made an account. Each server has accounts of its own.</summary>
    public IdentityUser? CurrentUser
    {
        get
        {
            string server = BackendEndpoints.FunctionsBaseUrl;
            if (server != _server)
            {
                Forget();
                _server = server;
                if (_keys.Current(server) is { uid.Length: > 0 } key)
                    _user = MakeUser(key, ReturnTimes(key));
            }
            return _user;
        }
    }

    static DateTimeOffset Now => Game.Current.Clock.GetUtcNow();

    /// <summary>
    /// Writes keys that the disk has refused. A guest who began on a full disk would lose his account with the end of
    /// the program, so this is tried until there is room.
    /// </summary>
    public void KeepKeys()
    {
        if (Game.Current.Clock.RealTime < _retriedAt + RetrySeconds)
            return;
        _retriedAt = Game.Current.Clock.RealTime;
        _keys.Retry();
    }

    /// <summary>The last try, when the game closes.</summary>
    public Task KeepKeysForGood()
    {
        _keys.Retry();
        return Task.CompletedTask;
    }

    /// <summary>True for an account that is played on this device, but at another server.</summary>
    public bool IsOfOtherServer(string? uid) =>
        uid is not null && _keys.IsOfOther(BackendEndpoints.FunctionsBaseUrl, uid);

    /// <summary>True for an account that has played on this device, and doesn't play now.</summary>
    public bool IsAway(string uid) => CurrentUser?.UserId != uid && _keys.Knows(uid);

    /// <exception cref="BackendCallException">The server can't be reached.</exception>
    /// <exception cref="BackendApiException">The server refused.</exception>
    public async Task<IdentityUser> SignInAnonymouslyAsync(CancellationToken ct)
    {
        if (CurrentUser is { } known)
            return known;
        string server = BackendEndpoints.FunctionsBaseUrl;
        EnsureKeysAreRead(GuestFunction);
        IdentityKey key = _keys.Current(server) ?? _keys.Add(server, NewSecret());
        IdentitySignInResponse answer = await Ask(key, ct);
        if (_keys.Current(server) != key || BackendEndpoints.FunctionsBaseUrl != server)
            throw new BackendCallException(GuestFunction, 0, "Somebody else signed in meanwhile.");
        // Another call may have signed in meanwhile.
        if (CurrentUser is { } sooner)
            return sooner;
        DateTimeOffset now = Now;
        _keys.Name(key, answer.uid, now);
        _user = MakeUser(key, new(now, now));
        Remember(answer);
        StateChanged.Tell("auth");
        return _user;
    }

    /// <summary>Signs in an account that has played on this device before. Null when its key is lost.</summary>
    /// <inheritdoc cref="SignInAnonymouslyAsync"/>
    public async Task<IdentityUser?> SignInAgainAsync(string uid, CancellationToken ct)
    {
        string server = BackendEndpoints.FunctionsBaseUrl;
        IdentityKey? key = _keys.Find(server, uid);
        // The key may be there without the account's id. The server tells which account each such key opens.
        if (key is null)
            foreach (IdentityKey unnamed in _keys.Unnamed(server))
            {
                IdentitySignInResponse answer = await Ask(unnamed, ct);
                _keys.Name(unnamed, answer.uid, Now);
                if (unnamed.uid == uid)
                    key = unnamed;
            }
        if (key is null || BackendEndpoints.FunctionsBaseUrl != server)
            return null;
        _keys.Choose(key);
        _server = null;
        StateChanged.Tell("auth");
        return CurrentUser;
    }

    /// <summary>Makes a random secret. It becomes a key once it opens an account.</summary>
    public static string NewSecret() => Convert.ToHexString(RandomNumberGenerator.GetBytes(32));

    /// <summary>The key by which this device opens the account; null when it has none.</summary>
    internal IdentityKey? KeyOf(string uid) => _keys.Find(BackendEndpoints.FunctionsBaseUrl, uid);

    /// <summary>
    /// Signs in with a login. From then on the device has a key of its own to that account, and keeps the key of the
    /// last one.
    /// </summary>
    /// <inheritdoc cref="SignInAnonymouslyAsync"/>
    internal async Task<IdentityUser> SignInAsync(IdentityLoginRequest login)
    {
        EnsureKeysAreRead(LoginFunction);
        string server = BackendEndpoints.FunctionsBaseUrl;
        IdentityLoginResponse answer = await Ask<IdentityLoginResponse>(
            server,
            LoginFunction,
            login,
            CancellationToken.None
        );
        if (BackendEndpoints.FunctionsBaseUrl != server)
            throw new BackendCallException(LoginFunction, 0, "Another server was chosen meanwhile.");
        DateTimeOffset now = Now;
        string secret = login.newSecret.Length > 0 ? login.newSecret : login.secret;
        IdentityKey key = _keys.Admit(server, secret, answer);
        Forget();
        _server = server;
        _user = MakeUser(key, answer.isNewUser ? new(now, now) : ReturnTimes(key));
        Remember(
            new()
            {
                uid = answer.uid,
                idToken = answer.idToken,
                expiresInSeconds = answer.expiresInSeconds,
            }
        );
        StateChanged.Tell("auth");
        return _user;
    }

    /// <summary>Notes the logins of an account, which stays signed in.</summary>
    internal void Link(string uid, List<IdentityLinkedLogin> logins)
    {
        if (KeyOf(uid) is not { } key)
            return;
        _keys.Link(key, logins);
        if (CurrentUser is { } user && user.UserId == uid)
            _user = MakeUser(key, user.Metadata);
    }

    /// <summary>The key stays on the disk, or the account would be lost.</summary>
    public void SignOut()
    {
        if (CurrentUser is null)
            return;
        _keys.Leave(BackendEndpoints.FunctionsBaseUrl);
        Forget();
        StateChanged.Tell("auth");
    }

    void EnsureKeysAreRead(string function)
    {
        if (_keys.AreRefused)
            throw new BackendCallException(
                function,
                0,
                $"{FileName} can't be read, and a new account would take the place of the one that plays here."
            );
    }

    IdentityUser MakeUser(IdentityKey key, SignInTimes? times) =>
        new(key.uid, forceRefresh => TokenAsync(key, forceRefresh))
        {
            Metadata = times,
            IsAnonymous = key.logins.Count == 0,
            ProviderData =
            [
                .. key.logins.Select(static login => new LinkedLogin(login.provider, login.userId, login.name)),
            ],
        };

    /// <summary>
    /// Each start is a sign-in, and equal times mean a new account. So these two differ, also for an account that was
    /// made a moment ago.
    /// </summary>
    static SignInTimes ReturnTimes(IdentityKey key) =>
        new(DateTimeOffset.FromUnixTimeMilliseconds(key.createdAt), Now.AddMilliseconds(1));

    async Task<string?> TokenAsync(IdentityKey key, bool forceRefresh)
    {
        if (
            !forceRefresh
            && _user?.UserId == key.uid
            && _token is { } known
            && (_isTellingToken || known.Ends > Game.Current.Clock.SinceStart + _reserve)
        )
            return known.Text;
        IdentityUser? asked = _user;
        IdentitySignInResponse answer;
        try
        {
            answer = await Ask(key, CancellationToken.None);
        }
        catch (BackendApiException refusal) when (refusal.IsAuthError)
        {
            // Only a login opens this account again. A game that is under way isn't interrupted.
            if (_user?.UserId == key.uid)
                SignOut();
            throw;
        }
        // Another account may play by now, and must not act in the name of this one.
        if (asked == _user && asked?.UserId == key.uid)
            Remember(answer);
        return answer.idToken;
    }

    void Remember(IdentitySignInResponse answer)
    {
        _token = new(answer.idToken, Game.Current.Clock.SinceStart + TimeSpan.FromSeconds(answer.expiresInSeconds));
        // Listeners ask for the new token at once. They get this one even if it soon ends. Otherwise each question
        // would bring a new token, and each new token the next question.
        _isTellingToken = true;
        try
        {
            IdTokenChanged.Tell("auth");
        }
        finally
        {
            _isTellingToken = false;
        }
    }

    void Forget() => (_user, _token) = (null, null);

    static Task<IdentitySignInResponse> Ask(IdentityKey key, CancellationToken ct) =>
        Ask<IdentitySignInResponse>(
            key.server,
            GuestFunction,
            new IdentitySignInRequest { secret = key.secret, uid = key.uid },
            ct
        );

    /// <summary>Asks the server without a token, which nobody has before the sign-in.</summary>
    internal static async Task<T> Ask<T>(string server, string function, object asked, CancellationToken ct)
        where T : class, new()
    {
        string body = Game.Own<WireJson>().Write(asked),
            url = $"{server}/{function}";
        ServerReply reply = await Game.Of<ServerConnection>()
            .Send(
                () =>
                    new(HttpMethod.Post, url) { Content = new StringContent(body, Encoding.UTF8, "application/json") },
                _timeout,
                ct
            );
        return FirebaseHttpClient.ParseEnvelope<T>(function, reply.Status, reply.Text);
    }

    readonly record struct Token(string Text, TimeSpan Ends);
}
