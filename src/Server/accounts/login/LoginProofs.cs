using System.Globalization;
using System.Security.Cryptography;
using System.Text;
using System.Text.Json;
using Microsoft.IdentityModel.JsonWebTokens;
using Microsoft.IdentityModel.Tokens;

namespace Server;

/// <summary>Believes what a provider says of a player, ours or any other, once it is proved.</summary>
/// <param name="address">Where browsers find this server.</param>
sealed class LoginProofs(ServerSettings settings, IAccountStore store, Proofs proofs, Func<Uri> address)
{
    public const string First = "google",
        Second = "apple";

    /// <summary>Nobody may take longer than this on the page.</summary>
    public static readonly TimeSpan LongestWay = TimeSpan.FromMinutes(5);

    public IEnumerable<string> Offered => settings.SecondLogin.Issuer is null ? [First] : [First, Second];

    public IdentityBeginLoginResponse Begin(string provider, string device)
    {
        LoginSettings login = Find(provider);
        return new()
        {
            issuer = IssuerOf(login),
            clientId = login.ClientId,
            nonce = proofs.Word(device, settings.Clock.GetUtcNow() + LongestWay),
        };
    }

    /// <summary>Whose login it is.</summary>
    /// <exception cref="RefusedException">It is no proof, or another device has asked for it.</exception>
    /// <exception cref="ProviderUnavailableException">Nobody can say just now whether it is one.</exception>
    public async Task<ProvedLogin> Check(string provider, string idToken, string device)
    {
        LoginSettings login = Find(provider);
        IDictionary<string, object>? claims = login.Issuer is { } other
            ? await Read(idToken, login, JsonWebKeySet.Create(await KeysOf(other)).GetSigningKeys())
            : await Read(idToken, login, [new ECDsaSecurityKey((await LoginKeys.Load(store)).Signing())]);
        if (
            claims is null
            || !claims.TryGetValue("nonce", out object? word)
            || !proofs.IsWord($"{word}", device)
            || !claims.TryGetValue("sub", out object? subject)
        )
            throw new RefusedException("PERMISSION_DENIED", "This login isn't proved.");
        string user = string.Create(CultureInfo.InvariantCulture, $"{subject}");
        // Our own page is the same one wherever it is found by now.
        string place = Convert.ToHexStringLower(
            SHA256.HashData(Encoding.UTF8.GetBytes($"{login.Issuer?.TrimEnd('/')}\n{user}"))
        );
        return new(provider, user, $"owner:{place}", NameIn(claims));
    }

    /// <summary>The name by which the player knows his login again; empty when the provider doesn't tell.</summary>
    static string NameIn(IDictionary<string, object> claims)
    {
        const int Longest = 100;
        string name = new[] { "email", "preferred_username", "name" }
            .Select(claim => claims.TryGetValue(claim, out object? told) ? told as string : null)
            .FirstOrDefault(static told => !string.IsNullOrWhiteSpace(told))
            ?? "";
        return name.Length > Longest ? "" : name;
    }

    LoginSettings Find(string provider) =>
        provider switch
        {
            First => settings.Login,
            Second when settings.SecondLogin.Issuer is not null => settings.SecondLogin,
            _ => throw new RefusedException("NOT_FOUND", "Nobody here checks such logins."),
        };

    string IssuerOf(LoginSettings login) => login.Issuer ?? address().AbsoluteUri;

    /// <summary>
    /// What the provider says; null when it is no proof. Nothing of the library is awaited: that would load it at each
    /// start, with the search for the server's functions.
    /// </summary>
    Task<IDictionary<string, object>?> Read(string idToken, LoginSettings login, IEnumerable<SecurityKey> keys)
    {
        string issuer = IssuerOf(login);
        return new JsonWebTokenHandler()
            .ValidateTokenAsync(
                idToken,
                new TokenValidationParameters
                {
                    ValidIssuers = [issuer, issuer.TrimEnd('/')],
                    ValidAudience = login.ClientId,
                    ValidAlgorithms = ["ES256", "ES384", "RS256", "PS256"],
                    IssuerSigningKeys = keys,
                    LifetimeValidator = (from, end, _, _) =>
                        end > settings.Clock.GetUtcNow().UtcDateTime
                        && !(from > settings.Clock.GetUtcNow().UtcDateTime + LongestWay),
                }
            )
            .ContinueWith(static seen => seen.Result.IsValid ? seen.Result.Claims : null, TaskScheduler.Default);
    }

    /// <summary>
    /// The keys of other providers are asked for each time, as they may change, and few players sign in.
    /// </summary>
    static async Task<string> KeysOf(string issuer)
    {
        // Both questions share this time, since games give up after 13 s.
        using var late = new CancellationTokenSource(TimeSpan.FromSeconds(10));
        using var http = new HttpClient();
        try
        {
            using JsonDocument known = JsonDocument.Parse(
                await http.GetStringAsync($"{issuer.TrimEnd('/')}/.well-known/openid-configuration", late.Token)
            );
            string keys = await http.GetStringAsync(known.RootElement.GetProperty("jwks_uri").GetString(), late.Token);
            // Whoever uses them would take a page for a mistake of this server.
            _ = JsonWebKeySet.Create(keys);
            return keys;
        }
        // A network may show a page of its own in place of whatever is asked.
        catch (Exception problem)
        {
            throw new ProviderUnavailableException(issuer, problem);
        }
    }
}

/// <param name="UserId">What the provider calls the player.</param>
/// <param name="Owner">The name under which the store knows whose account the login opens.</param>
/// <param name="Name">The name by which the player knows the login; empty where nobody tells.</param>
readonly record struct ProvedLogin(string Provider, string UserId, string Owner, string Name);
