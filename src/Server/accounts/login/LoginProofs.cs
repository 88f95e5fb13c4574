using System.Globalization;
using System.Security.Cryptography;
using System.Text;
using System.Text.Json;
using Microsoft.IdentityModel.JsonWebTokens;
using Microsoft.IdentityModel.Tokens;

namespace Server;

/// <summary>Checks the proofs that login providers give to players, our own provider or others.</summary>
/// <param name="address">The address at which browsers reach this server.</param>
sealed class LoginProofs(ServerSettings settings, IAccountStore store, Proofs proofs, Func<Uri> address)
{
    /// <summary>The longest time that a player may take on the login page.</summary>
    public static readonly TimeSpan LongestWay = TimeSpan.FromMinutes(5);

    /// <summary>By the names that games have for them, whoever stands behind them.</summary>
    readonly Dictionary<string, LoginSettings> _offered = settings.SecondLogin.Issuer is null
        ? new() { ["google"] = settings.Login }
        : new() { ["google"] = settings.Login, ["apple"] = settings.SecondLogin };

    public IEnumerable<string> Offered => _offered.Keys;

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

    /// <summary>Checks a proof, and tells which login it is for.</summary>
    /// <exception cref="RefusedException">The proof is invalid, or was made for another device.</exception>
    /// <exception cref="ProviderUnavailableException">
    /// The provider can't be reached, so the proof can't be checked now.
    /// </exception>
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
        // Our own provider has no issuer here, so that its logins stay the same when the server moves to another
        // address.
        string place = Convert.ToHexStringLower(
            SHA256.HashData(Encoding.UTF8.GetBytes($"{login.Issuer?.TrimEnd('/')}\n{user}"))
        );
        return new(provider, user, $"owner:{place}", NameIn(claims));
    }

    /// <summary>A name by which players recognise their login; empty if the provider doesn't tell one.</summary>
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
        _offered.GetValueOrDefault(provider)
        ?? throw new RefusedException("NOT_FOUND", "Nobody here checks such logins.");

    string IssuerOf(LoginSettings login) => login.Issuer ?? address().AbsoluteUri;

    /// <summary>
    /// The claims in the proof; null if it isn't valid. This method isn't async, because its state would then hold
    /// types of the library, which would be loaded at each start when the server searches its classes for functions.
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
    /// Fetches another provider's keys. That is done each time, since they may change and logins are rare.
    /// </summary>
    static async Task<string> KeysOf(string issuer)
    {
        // Both requests share this time limit, since games give up a login after 13 s.
        using var late = new CancellationTokenSource(TimeSpan.FromSeconds(10));
        using var http = new HttpClient();
        try
        {
            using JsonDocument known = JsonDocument.Parse(
                await http.GetStringAsync($"{issuer.TrimEnd('/')}/.well-known/openid-configuration", late.Token)
            );
            string keys = await http.GetStringAsync(known.RootElement.GetProperty("jwks_uri").GetString(), late.Token);
            // Checks that these really are keys. Otherwise a web page sent in their place would look like an error of
            // this server.
            _ = JsonWebKeySet.Create(keys);
            return keys;
        }
        // Some networks answer every request with a page of their own.
        catch (Exception problem)
        {
            throw new ProviderUnavailableException(issuer, problem);
        }
    }
}

/// <param name="UserId">The provider's id for the player.</param>
/// <param name="Owner">
/// The name under which the store keeps the login, with the id of the account that it opens.
/// </param>
/// <param name="Name">A name by which players recognise the login; empty if there is none.</param>
readonly record struct ProvedLogin(string Provider, string UserId, string Owner, string Name);
