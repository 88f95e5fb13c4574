using Duende.IdentityModel.Client;
using Duende.IdentityModel.OidcClient;
using Duende.IdentityModel.OidcClient.Browser;
using OutGame.Auth;
using SDL;

/// <summary>Lets the player sign in with whichever provider the server names.</summary>
/// <param name="open">As <see cref="Engine.IDesktop.Open"/>.</param>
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
                // The identity token says all that we need to know.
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
        // Only a provider that can't be reached throws. Everything else comes back as a result.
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
            // An error code of the protocol helps to set the provider up. Whole sentences may name the player, so they
            // must not get into the log.
            var problem => new(
                LoginEnd.Failed,
                problem.All(static letter => letter is '_' or >= 'a' and <= 'z') ? problem : "other"
            ),
        };
}
