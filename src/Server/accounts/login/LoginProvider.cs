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
/// Our own server as an OpenID Connect provider, for one client: the game. It has services of its own, so that the rest
/// of the server neither waits for them nor carries them. Logins lie in the store; the library keeps nothing.
/// </summary>
sealed class LoginProvider(Logins logins, ServerSettings settings, Content content, Uri address)
{
    const string Scheme = OpenIddictServerAspNetCoreDefaults.AuthenticationScheme;

    /// <summary>A claim that stays in the code, since it has no destination.</summary>
    const string Code = "code";

    /// <summary>The browser takes the code to the game at once.</summary>
    static readonly TimeSpan _codeLasts = TimeSpan.FromMinutes(1),
        _proofLasts = TimeSpan.FromMinutes(5);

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
    /// The address at which browsers and games reach this server. All that is given out names it.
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
            // A proxy or the game's own connection may call it otherwise, and the library tells its addresses by what
            // it is called.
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
        // A server that is offered to the world stands behind a proxy that speaks https.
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
        // Nothing is wrong yet: the player only turns the page.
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
    /// The address from which somebody asks. Behind a proxy all would come from one, so it adds theirs at the end, and
    /// anybody could have written the rest.
    /// </summary>
    string From(HttpContext context) =>
        settings.Address is not null && context.Request.Headers["X-Forwarded-For"].ToString() is { Length: > 0 } way
            ? way.Split(',')[^1].Trim()
            : $"{context.Connection.RemoteIpAddress}";

    ValueTask CheckGame(ValidateAuthorizationRequestContext context)
    {
        if (context.ClientId != Game)
            context.Reject(Errors.InvalidClient, "This is not the game.");
        else if (!LoginPage.Holds(context.Request.Nonce))
            context.Reject(Errors.InvalidRequest, "This is no word of the game.");
        // The answer goes only to the game on the player's own machine, whatever port it has found free.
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
    /// The library remembers nothing in this mode, so by itself it would take a code again and again. This is a method
    /// and no class of the library's kind: whoever looks for the server's functions loads all classes, and with them
    /// what they derive from.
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

    /// <summary>Whether a form is our own. Another site may send one here, but the browser says whose it is.</summary>
    bool IsOurForm(HttpRequest request) =>
        request.Headers["Sec-Fetch-Site"] is [var site]
            ? site == "same-origin"
            : request.Headers.Origin == address.GetLeftPart(UriPartial.Authority);
}
