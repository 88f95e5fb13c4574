using Duende.IdentityModel.Client;
using Duende.IdentityModel.OidcClient;
using Duende.IdentityModel.OidcClient.Browser;
using OutGame.Auth;
using SDL;

/// <summary>Lets somebody sign in where the server says, whoever that is.</summary>
/// <param name="open">As <see cref="IDesktop.Open"/>.</param>
sealed class ProviderLogin(HttpClient http, TimeProvider clock, Func<Uri, Action, bool> open) : ILoginPage
{
    public async Task<LoginOutcome> Prove(
        IdentityBeginLoginResponse where,
        string language,
        string goodbye,
        CancellationToken ct
    )
    {
        await using PlayersBrowser browser = await PlayersBrowser.Start(open, goodbye, clock, ct);
        var client = new OidcClient(
            new()
            {
                Authority = where.issuer,
                ClientId = where.clientId,
                Scope = "openid",
                RedirectUri = browser.Address,
                Browser = browser,
                // The proof says all that we need to know.
                LoadProfile = false,
                HttpClientFactory = _ => http,
            }
        );
        LoginResult result;
        try
        {
            result = await client.LoginAsync(
                new()
                {
                    BrowserTimeout = (int)GoogleCredentialManagerSignIn.Longest.TotalSeconds,
                    FrontChannelExtraParameters = new Parameters
                    {
                        { "nonce", where.nonce },
                        { "ui_locales", language },
                    },
                },
                ct
            );
        }
        // All else comes back as a result, only a provider that can't be reached doesn't.
        catch (InvalidOperationException)
        {
            return new(LoginEnd.Failed, "unreachable");
        }
        return EndOf(result);
    }

    static LoginOutcome EndOf(LoginResult result) =>
        result.Error switch
        {
            null => new(LoginEnd.Proved, result.IdentityToken),
            "access_denied" => new(LoginEnd.Cancelled, ""),
            nameof(BrowserResultType.Timeout) => new(LoginEnd.TookTooLong, ""),
            // A word of the protocol helps whoever sets the provider up. Its sentences may name the player, and this
            // gets into the log.
            var problem => new(
                LoginEnd.Failed,
                problem.All(static letter => letter is '_' or >= 'a' and <= 'z') ? problem : "other"
            ),
        };
}
