using System.Security.Cryptography;
using System.Text;
using Engine;
using OutGame.Backend;

namespace OutGame.Auth;

/// <summary>
/// Knows who plays on this device. A guest needs neither name nor password: a secret in the player's folder is his key,
/// so his account moves with a copy of the folder, and is still his after a year. Whoever has signed in with a login
/// has such a key too.
/// </summary>
/// <param name="accounts">That of the game before, when this one begins anew.</param>
public sealed class IdentityService(IFiles files, AccountPassage? accounts = null)
{
    public const string FileName = "identity.json";

    const string Function = "identitySignInGuest";

    static readonly TimeSpan _timeout = TimeSpan.FromSeconds(15);

    /// <summary>A token that ends on its way to the server would cost a second try.</summary>
    static readonly TimeSpan _reserve = TimeSpan.FromMinutes(5);

    /// <summary>Between two tries to write what the disk has refused.</summary>
    const float RetrySeconds = 5;

    readonly IdentityKeys _keys = accounts is null ? new(files) : accounts.Keys ??= new(files);
    IdentityUser? _user;
    bool _isTold;
    string? _server,
        _token;
    TimeSpan _tokenEnds;
    double _retriedAt;

    /// <summary>There is a new proof of who plays.</summary>
    public event Action? IdTokenChanged;

    /// <summary>Somebody has signed in or out.</summary>
    public event Action? StateChanged;

    /// <summary>
    /// The account that this device has the key of. While somebody signs in or leaves it is ahead of
    /// <see cref="AuthRuntimeContext.Uid"/>, whose game it is.
    /// </summary>
    public static string? LiveUid => Game.Of<IdentityService>().CurrentUser?.UserId;

    /// <summary>Null until the server has given him an account. Each server has its own.</summary>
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
    /// A guest who began on a full disk would lose his account with the end of the program. As soon as there is room,
    /// his key stands there.
    /// </summary>
    public void KeepKeys()
    {
        if (Game.Current.Clock.RealTime < _retriedAt + RetrySeconds)
            return;
        _retriedAt = Game.Current.Clock.RealTime;
        _keys.Retry();
    }

    /// <inheritdoc cref="KeepKeys"/>
    public Task KeepKeysForGood()
    {
        _keys.Retry();
        return Task.CompletedTask;
    }

    /// <summary>He plays on this device too, but at another server.</summary>
    public bool IsOfOtherServer(string? uid) =>
        uid is not null && _keys.IsOfOther(BackendEndpoints.FunctionsBaseUrl, uid);

    /// <summary>He has played on this device, and doesn't play now.</summary>
    public bool IsAway(string uid) => CurrentUser?.UserId != uid && _keys.Knows(uid);

    /// <exception cref="BackendCallException">The server can't be reached.</exception>
    /// <exception cref="BackendApiException">The server refused.</exception>
    public async Task<IdentityUser> SignInAnonymouslyAsync(CancellationToken ct)
    {
        if (CurrentUser is { } known)
            return known;
        string server = BackendEndpoints.FunctionsBaseUrl;
        EnsureKeysAreRead(Function);
        IdentityKey key = _keys.Current(server) ?? _keys.Add(server, NewSecret());
        IdentitySignInResponse answer = await Ask(key, ct);
        if (_keys.Current(server) != key || BackendEndpoints.FunctionsBaseUrl != server)
            throw new BackendCallException(Function, 0, "Somebody else signed in meanwhile.");
        // Two may have asked at once.
        if (CurrentUser is { } sooner)
            return sooner;
        DateTimeOffset now = Now;
        _keys.Name(key, answer.uid, now);
        _user = MakeUser(key, new(now, now));
        Remember(answer);
        StateChanged?.Invoke();
        return _user;
    }

    /// <summary>Somebody who has played on this device before. Null when it has lost his key.</summary>
    /// <inheritdoc cref="SignInAnonymouslyAsync"/>
    public async Task<IdentityUser?> SignInAgainAsync(string uid, CancellationToken ct)
    {
        string server = BackendEndpoints.FunctionsBaseUrl;
        IdentityKey? key = _keys.Find(server, uid);
        // One whose name was not on the disk yet when the file was damaged.
        if (key is null)
            foreach (IdentityKey unnamed in _keys.Unnamed(server))
            {
                _keys.Name(unnamed, (await Ask(unnamed, ct)).uid, Now);
                if (unnamed.uid == uid)
                    key = unnamed;
            }
        if (key is null || BackendEndpoints.FunctionsBaseUrl != server)
            return null;
        _keys.Choose(key);
        _server = null;
        StateChanged?.Invoke();
        return CurrentUser;
    }

    /// <summary>Chance alone. It is kept once it opens an account.</summary>
    public static string NewSecret() => Convert.ToHexString(RandomNumberGenerator.GetBytes(32));

    /// <summary>With which this device speaks for whoever plays; null for nobody.</summary>
    internal IdentityKey? KeyOf(string uid) => _keys.Find(BackendEndpoints.FunctionsBaseUrl, uid);

    /// <summary>
    /// By a login. From then on the device has a key of its own to that account, and the one of whoever played before
    /// stays.
    /// </summary>
    /// <inheritdoc cref="SignInAnonymouslyAsync"/>
    internal async Task<IdentityUser> SignInAsync(IdentityLoginRequest login)
    {
        EnsureKeysAreRead("identitySignInLogin");
        string server = BackendEndpoints.FunctionsBaseUrl;
        IdentityLoginResponse answer = await Ask<IdentityLoginResponse>(
            server,
            "identitySignInLogin",
            login,
            CancellationToken.None
        );
        if (BackendEndpoints.FunctionsBaseUrl != server)
            throw new BackendCallException("identitySignInLogin", 0, "Another server was chosen meanwhile.");
        DateTimeOffset now = Now;
        _keys.Admit(server, login.newSecret.Length > 0 ? login.newSecret : login.secret, answer, now);
        Forget();
        _server = server;
        IdentityKey key = _keys.Current(server)!; // Just admitted.
        _user = MakeUser(key, answer.isNewUser ? new(now, now) : ReturnTimes(key));
        Remember(
            new()
            {
                uid = answer.uid,
                idToken = answer.idToken,
                expiresInSeconds = answer.expiresInSeconds,
            }
        );
        StateChanged?.Invoke();
        return _user;
    }

    /// <summary>That account has these logins. He stays signed in.</summary>
    internal void Link(string uid, List<IdentityLinkedLogin> logins)
    {
        if (KeyOf(uid) is not { } key)
            return;
        _keys.Link(key, logins);
        if (CurrentUser is { } user && user.UserId == uid)
            _user = MakeUser(key, user.Metadata);
    }

    /// <summary>His key stays, or his account would be lost.</summary>
    public void SignOut()
    {
        if (CurrentUser is null)
            return;
        _keys.Leave(BackendEndpoints.FunctionsBaseUrl);
        Forget();
        StateChanged?.Invoke();
    }

    void EnsureKeysAreRead(string function)
    {
        if (_keys.AreRefused)
            throw new BackendCallException(
                function,
                0,
                $"{FileName} can't be read, and somebody else would take the place of whoever plays here."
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
    /// Each start is a sign-in, and only who was made in this one is new. So the two differ, also for an account that
    /// was made a moment ago.
    /// </summary>
    static SignInTimes ReturnTimes(IdentityKey key) =>
        new(DateTimeOffset.FromUnixTimeMilliseconds(key.createdAt), Now.AddMilliseconds(1));

    async Task<string?> TokenAsync(IdentityKey key, bool forceRefresh)
    {
        if (
            !forceRefresh
            && _user?.UserId == key.uid
            && _token is { } known
            && (_isTold || _tokenEnds > Game.Current.Clock.SinceStart + _reserve)
        )
            return known;
        IdentityUser? asked = _user;
        IdentitySignInResponse answer;
        try
        {
            answer = await Ask(key, CancellationToken.None);
        }
        catch (BackendApiException refusal) when (refusal.IsAuthError)
        {
            // Only a login opens this account again. Whoever plays already isn't interrupted.
            if (_user is { } lost && lost.UserId == key.uid)
                SignOut();
            throw;
        }
        // Whoever plays now must not act in the name of somebody who has played before.
        if (asked == _user && asked?.UserId == key.uid)
            Remember(answer);
        return answer.idToken;
    }

    void Remember(IdentitySignInResponse answer)
    {
        _token = answer.idToken;
        _tokenEnds = Game.Current.Clock.SinceStart + TimeSpan.FromSeconds(answer.expiresInSeconds);
        // Whoever hears of a new proof asks for it. However short it lasts, he gets this one, or there would be no end
        // of asking.
        _isTold = true;
        try
        {
            IdTokenChanged?.Invoke();
        }
        finally
        {
            _isTold = false;
        }
    }

    void Forget() => (_user, _token) = (null, null);

    static Task<IdentitySignInResponse> Ask(IdentityKey key, CancellationToken ct) =>
        Ask<IdentitySignInResponse>(
            key.server,
            Function,
            new IdentitySignInRequest { secret = key.secret, uid = key.uid },
            ct
        );

    /// <summary>What is asked before anybody can prove who he is.</summary>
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
}
