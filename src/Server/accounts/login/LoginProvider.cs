using System.Security.Claims;
using Microsoft.AspNetCore;
using Microsoft.AspNetCore.Authentication;
using Microsoft.AspNetCore.Builder;
using Microsoft.AspNetCore.Http;
using Microsoft.Extensions.DependencyInjection;
using Microsoft.IdentityModel.Tokens;
using OpenIddict.Abstractions;
using OpenIddict.Server.AspNetCore;
using static OpenIddict.Abstractions.OpenIddictConstants;
using static OpenIddict.Server.OpenIddictServerEvents;

namespace Server;

/// <summary>
/// Our own OpenID Connect provider, whose only client is the game. It has its own service container, so that the rest
/// of the server neither waits for the library nor loads it. Logins are kept in the store; the library stores nothing.
/// </summary>
sealed class LoginProvider(Logins logins, ServerSettings settings, Content content, Uri address)
{
    const string Scheme = OpenIddictServerAspNetCoreDefaults.AuthenticationScheme;

    /// <summary>
    /// The name of a claim with a code that can be used once. It has no destination, so it is only in the authorization
    /// code and not in the tokens.
    /// </summary>
    const string Code = "code";

    /// <summary>How long an authorization code is valid. The browser brings it to the game at once.</summary>
    static readonly TimeSpan _codeLasts = TimeSpan.FromMinutes(1);

    /// <summary>How long the tokens are valid that the game gets for the code.</summary>
    static readonly TimeSpan _proofLasts = TimeSpan.FromMinutes(5);

    readonly HashSet<string> _fonts =
    [
        "title.ttf",
        "text.ttf",
        .. content
            .All<GameLanguage>()
            .Where(static language => language.font is not null)
            .Select(static language => language.font + ".ttf"),
    ];

    string Game => settings.Login.ClientId;

    /// <param name="address">
    /// The address at which browsers and games reach this server. It is written into everything that the provider
    /// issues.
    /// </param>
    public static async Task<RequestDelegate> Make(
        ServerSettings settings,
        IAccountStore store,
        Content content,
        Uri address
    )
    {
        LoginKeys keys = await LoginKeys.Load(store);
        var services = new ServiceCollection();
        services.AddLogging();
        var login = new LoginProvider(new(store, settings.Clock), settings, content, address);
        services.AddOpenIddict().AddServer(server => login.SetUp(server, keys));
        ServiceProvider provider = services.BuildServiceProvider();
        var road = new ApplicationBuilder(provider);
        road.UseAuthentication();
        road.Run(login.Answer);
        RequestDelegate answer = road.Build();
        return async context =>
        {
            IServiceProvider outer = context.RequestServices;
            await using AsyncServiceScope scope = provider.CreateAsyncScope();
            context.RequestServices = scope.ServiceProvider;
            // The library derives its addresses from the request, which may name another host if it came through a
            // proxy or from the game itself.
            context.Request.Scheme = address.Scheme;
            context.Request.Host = new(address.Authority);
            try
            {
                await answer(context);
            }
            finally
            {
                context.RequestServices = outer;
            }
        };
    }

    void SetUp(OpenIddictServerBuilder server, LoginKeys keys)
    {
        server
            .EnableDegradedMode()
            .SetIssuer(address)
            .SetAuthorizationEndpointUris("login")
            .SetTokenEndpointUris("login/token");
        server.AllowAuthorizationCodeFlow().RequireProofKeyForCodeExchange();
        server
            .SetAuthorizationCodeLifetime(_codeLasts)
            .SetIdentityTokenLifetime(_proofLasts)
            .SetAccessTokenLifetime(_proofLasts);
        server
            .AddSigningKey(new ECDsaSecurityKey(keys.Signing()))
            .AddEncryptionKey(new SymmetricSecurityKey(keys.Secret("codes")));
        server.Configure(options => options.TimeProvider = settings.Clock);
        server.AddEventHandler<ValidateAuthorizationRequestContext>(handler => handler.UseInlineHandler(CheckGame));
        server.AddEventHandler<ValidateTokenRequestContext>(handler => handler.UseInlineHandler(CheckGame));
        server.AddEventHandler<HandleTokenRequestContext>(handler => handler.UseInlineHandler(TakeCode));
        // The transport isn't checked here: a public server stands behind a proxy that handles https.
        server.UseAspNetCore().EnableAuthorizationEndpointPassthrough().DisableTransportSecurityRequirement();
    }

    async Task Answer(HttpContext context)
    {
        if (Path.GetFileName(context.Request.Path.Value) is { } file && _fonts.Contains(file))
            await SendFont(context.Response, file);
        else if (context.GetOpenIddictServerRequest() is { } asked)
            await AnswerLogin(context, asked);
        else
            context.Response.StatusCode = StatusCodes.Status404NotFound;
    }

    static async Task SendFont(HttpResponse response, string file)
    {
        response.ContentType = "font/ttf";
        response.Headers.CacheControl = "max-age=31536000";
        await response.SendFileAsync(Path.Combine(ContentFolder.Find(), "fonts", file));
    }

    async Task AnswerLogin(HttpContext context, OpenIddictRequest asked)
    {
        var page = new LoginPage(asked, settings.Clock.GetUtcNow(), Words.In(content, (string?)asked["ui_locales"]));
        if (
            !HttpMethods.IsPost(context.Request.Method)
            || !context.Request.Form.TryGetValue("wish", out var wish)
            || !IsOurForm(context.Request)
        )
        {
            await page.Show(context.Response, null, isNew: false);
            return;
        }
        if (wish == LoginPage.Cancel)
        {
            await context.ForbidAsync(Scheme);
            return;
        }
        string name = context.Request.Form["name"].ToString(),
            password = context.Request.Form["password"].ToString(),
            from = From(context);
        bool isNew = wish == LoginPage.Make,
            isEmpty = name.Length == 0 && password.Length == 0;
        // The player has only switched between the two forms, so there is no error to show.
        if (wish == LoginPage.Known || (isNew && isEmpty))
        {
            await page.Show(context.Response, null, isNew);
            return;
        }
        (LoginAnswer answer, string? subject) = await (
            isNew ? logins.Make(name, password, from) : logins.Check(name, password, from)
        );
        if (subject is null)
            await page.Show(context.Response, answer, isNew);
        else
            await SignIn(context, subject, name.Trim());
    }

    async Task SignIn(HttpContext context, string subject, string name)
    {
        var player = new ClaimsPrincipal(new ClaimsIdentity(Scheme, Claims.Name, Claims.Role));
        player
            .SetClaim(Claims.Subject, subject)
            .SetClaim(Code, await logins.GiveCode(subject))
            .SetClaim(Claims.PreferredUsername, name)
            .SetScopes(Scopes.OpenId);
        player.SetDestinations(static claim =>
            claim.Type == Claims.PreferredUsername ? [Destinations.IdentityToken] : []
        );
        await context.SignInAsync(Scheme, player);
    }

    /// <summary>
    /// The network address of the player. Behind a proxy, the proxy appends it to this header; what stands before it
    /// could have been written by anybody.
    /// </summary>
    string From(HttpContext context) =>
        settings.Address is not null && context.Request.Headers["X-Forwarded-For"].ToString() is { Length: > 0 } way
            ? way.Split(',')[^1].Trim()
            : $"{context.Connection.RemoteIpAddress}";

    ValueTask CheckGame(ValidateAuthorizationRequestContext context)
    {
        if (context.ClientId != Game)
            context.Reject(Errors.InvalidClient, "This is not the game.");
        else if (!LoginPage.HasPossibleEnd(context.Request.Nonce))
            context.Reject(Errors.InvalidRequest, "This is no word of the game.");
        // The answer may only go to a game on the player's own machine, on any port.
        else if (
            !Uri.TryCreate(context.RedirectUri, UriKind.Absolute, out Uri? back)
            || back is not { Scheme: "http", Host: "127.0.0.1", PathAndQuery: "/", Fragment: "", UserInfo: "" }
        )
            context.Reject(Errors.InvalidRequest, "This is no way back to the game.");
        return default;
    }

    ValueTask CheckGame(ValidateTokenRequestContext context)
    {
        if (context.ClientId != Game)
            context.Reject(Errors.InvalidClient, "This is not the game.");
        return default;
    }

    /// <summary>
    /// Accepts each code only once. The library doesn't do that itself, since it stores nothing. This is a method
    /// rather than a handler class: the server searches all classes for its functions at each start, and a class of
    /// that kind would load the library.
    /// </summary>
    async ValueTask TakeCode(HandleTokenRequestContext context)
    {
        if (
            context.Principal?.GetClaim(Claims.Subject) is not { } subject
            || context.Principal.GetClaim(Code) is not { } code
            || !await logins.TakeCode(subject, code)
        )
            context.Reject(Errors.InvalidGrant, "This code was used before.");
    }

    /// <summary>
    /// Whether the form was sent by our own page. Other sites can send forms here too, but browsers tell where a form
    /// comes from.
    /// </summary>
    bool IsOurForm(HttpRequest request) =>
        request.Headers["Sec-Fetch-Site"] is [var site]
            ? site == "same-origin"
            : request.Headers.Origin == address.GetLeftPart(UriPartial.Authority);
}
