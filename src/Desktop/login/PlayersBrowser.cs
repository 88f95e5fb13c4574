using System.Net;
using System.Text;
using Duende.IdentityModel.OidcClient.Browser;
using Microsoft.AspNetCore.Builder;
using Microsoft.AspNetCore.Hosting;
using Microsoft.AspNetCore.Http;
using Microsoft.Extensions.DependencyInjection;
using Microsoft.Extensions.Hosting;
using Server;

/// <summary>
/// Opens the player's own browser for signing in, and receives its answer on a local port that is open until then.
/// </summary>
sealed class PlayersBrowser : IBrowser, IAsyncDisposable
{
    /// <summary>The answer, as the query of its address; null when no browser opened.</summary>
    readonly TaskCompletionSource<string?> _back = new(TaskCreationOptions.RunContinuationsAsynchronously);
    readonly WebApplication _door;
    readonly Func<Uri, Action, bool> _open;
    readonly TimeProvider _clock;

    PlayersBrowser(WebApplication door, Func<Uri, Action, bool> open, TimeProvider clock)
    {
        _door = door;
        _open = open;
        _clock = clock;
    }

    public string Address => _door.Urls.First() + "/";

    /// <param name="open">As <see cref="Engine.IDesktop.Open"/>.</param>
    /// <param name="goodbye">
    /// What the browser shows in the end, in two lines. The first one is only for a player who has signed in.
    /// </param>
    public static async Task<PlayersBrowser> Start(
        Func<Uri, Action, bool> open,
        string goodbye,
        TimeProvider clock,
        CancellationToken ct
    )
    {
        WebApplicationBuilder builder = WebApplication.CreateEmptyBuilder(new());
        builder.WebHost.UseKestrelCore().ConfigureKestrel(kestrel => kestrel.Listen(IPAddress.Loopback, 0));
        builder.Services.AddSingleton<IHostLifetime, GuestLifetime>();
        var browser = new PlayersBrowser(builder.Build(), open, clock);
        browser._door.Run(context =>
        {
            // Browsers also ask for an icon, and other pages may send requests too.
            bool isBack = context.Request.Path == "/" && context.Request.Query.ContainsKey("state");
            context.Response.StatusCode = isBack ? StatusCodes.Status200OK : StatusCodes.Status404NotFound;
            context.Response.ContentType = "text/html; charset=utf-8";
            string told = context.Request.QueryString.ToString();
            // The answer is passed on once the browser has its page, since the port closes then.
            if (isBack)
                context.Response.OnCompleted(() => browser.Tell(told));
            return context.Response.WriteAsync(
                isBack ? Write(goodbye, context.Request.Query.ContainsKey("code")) : "",
                Encoding.UTF8
            );
        });
        await browser._door.StartAsync(ct);
        return browser;
    }

    public async Task<BrowserResult> InvokeAsync(BrowserOptions options, CancellationToken cancellationToken = default)
    {
        try
        {
            Task<string?> back = _back.Task.WaitAsync(options.Timeout, _clock, cancellationToken);
            if (!_open(new(options.StartUrl), GiveUp))
                GiveUp();
            return await back is { } answer
                ? new() { Response = answer }
                : new() { ResultType = BrowserResultType.UnknownError, Error = "There is no browser." };
        }
        catch (TimeoutException)
        {
            return new() { ResultType = BrowserResultType.Timeout };
        }
    }

    public async ValueTask DisposeAsync()
    {
        await _door.StopAsync();
        await _door.DisposeAsync();
    }

    /// <param name="isIn">Whether the player has signed in. Otherwise the first line is left out.</param>
    static string Write(string goodbye, bool isIn)
    {
        string[] lines = WebUtility.HtmlEncode(goodbye).Split('\n');
        string title = isIn ? lines[0] : lines[^1],
            welcome = isIn ? $"<h1>{lines[0]}</h1>" : "";
        return $$"""
            <!doctype html><meta charset="utf-8"><meta name="viewport" content="width=device-width">
            <title>{{title}}</title>
            <style>{{LoginStyle.Castle}}h1{font-weight:800}p{margin:auto;text-align:center;{{LoginStyle.Page}}}</style>
            {{welcome}}<p>{{lines[^1]}}</p>
            """;
    }

    void GiveUp() => _back.TrySetResult(null);

    Task Tell(string answer)
    {
        _back.TrySetResult(answer);
        return Task.CompletedTask;
    }
}
