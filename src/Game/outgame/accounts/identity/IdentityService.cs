using System.Security.Cryptography;
using System.Text;
using Engine;
using OutGame.Backend;

namespace OutGame.Auth;

/// <summary>
/// Knows who plays on this device. A guest needs neither name nor password: a secret in the player's folder is his key, so his
/// account moves with a copy of the folder, and is still his after a year.
/// </summary>
public sealed class IdentityService(IFiles files)
{
    const string Function = "identitySignInGuest";

    /// <summary>A token that ends on its way to the server would cost a second try.</summary>
    static readonly TimeSpan _timeout = TimeSpan.FromSeconds(15), _reserve = TimeSpan.FromMinutes(5);

    readonly SafeFile _file = new(files, "identity.json");
    Keys? _keys;
    IdentityUser? _user;
    string? _server, _token;
    TimeSpan _tokenEnds;

    /// <summary>Null until the server has given him an account. Each server has its own.</summary>
    public IdentityUser? CurrentUser
    {
        get
        {
            string server = BackendEndpoints.FunctionsBaseUrl;
            if (server == _server) return _user;
            (_server, _user, _token) = (server, null, null);
            if (Find(server) is { uid.Length: > 0 } key) _user = new IdentityUser(key.uid, forceRefresh => TokenAsync(key, forceRefresh));
            return _user;
        }
    }

    /// <exception cref="BackendCallException">The server can't be reached.</exception>
    /// <exception cref="BackendApiException">The server refused.</exception>
    public async Task<IdentityUser> SignInAnonymouslyAsync(CancellationToken ct)
    {
        if (CurrentUser is { } known) return known;
        string server = BackendEndpoints.FunctionsBaseUrl;
        Key? key = Find(server);
        if (key is null)
        {
            // On the disk before it is sent: if the answer is lost, asking again must not make a second account.
            _keys!.keys.Add(key = new Key { server = server, secret = Convert.ToHexString(RandomNumberGenerator.GetBytes(32)) }); // Find has read them.
            Save();
        }
        IdentitySignInResponse answer = await Ask(key, ct);
        if (key.uid != answer.uid)
        {
            key.uid = answer.uid;
            Save();
        }
        _server = null;
        IdentityUser user = CurrentUser ?? throw new BackendCallException(Function, 0, "The server was changed meanwhile.");
        Remember(answer);
        return user;
    }

    async Task<string?> TokenAsync(Key key, bool forceRefresh)
    {
        if (!forceRefresh && _token is { } known && _tokenEnds > Game.Current.Clock.SinceStart + _reserve) return known;
        string? server = _server;
        IdentitySignInResponse answer = await Ask(key, CancellationToken.None);
        if (server == _server) Remember(answer);
        return answer.idToken;
    }

    void Remember(IdentitySignInResponse answer) => (_token, _tokenEnds) = (answer.idToken, Game.Current.Clock.SinceStart + TimeSpan.FromSeconds(answer.expiresInSeconds));

    static async Task<IdentitySignInResponse> Ask(Key key, CancellationToken ct)
    {
        string body = Game.Own<WireJson>().Write(new IdentitySignInRequest { secret = key.secret }), url = $"{key.server}/{Function}";
        ServerReply reply = await Game.Of<ServerConnection>().Send(() => new(HttpMethod.Post, url) { Content = new StringContent(body, Encoding.UTF8, "application/json") }, _timeout, ct);
        return FirebaseHttpClient.ParseEnvelope<IdentitySignInResponse>(Function, reply.Status, reply.Text);
    }

    Key? Find(string server)
    {
        _keys ??= _file.Read(Game.Own<WireJson>().Read<Keys>) ?? new Keys();
        return _keys.keys.Find(key => key.server == server);
    }

    /// <summary>Without it the next start begins a new account, so a failure is heard.</summary>
    void Save()
    {
        try { _file.Write(Game.Own<WireJson>().Write(_keys)); }
        catch (Exception problem) when (problem is IOException or UnauthorizedAccessException) { Log.Error($"[auth] {_file.Name} could not be written", problem); }
    }

    sealed class Keys
    {
        public List<Key> keys = [];
    }

    sealed class Key
    {
        public string server = "", secret = "", uid = "";
    }
}
