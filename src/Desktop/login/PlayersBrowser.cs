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
/// The browser that the player trusts, and the way back from it: a port of this machine that is open for one answer.
/// </summary>
sealed class PlayersBrowser : IBrowser, IAsyncDisposable
{
    readonly TaskCompletionSource<string> _back = new(TaskCreationOptions.RunContinuationsAsynchronously);
    readonly WebApplication _door;
    readonly Func<string, bool> _open;
    readonly TimeProvider _clock;

    PlayersBrowser(WebApplication door, Func<string, bool> open, TimeProvider clock)
    {
        _door = door;
        _open = open;
        _clock = clock;
    }

    public string Address => _door.Urls.First() + "/";

    /// <param name="open">Shows an address in the browser; false where there is none.</param>
    /// <param name="goodbye">What stands in the browser when all is done.</param>
    public static async Task<PlayersBrowser> Start(
        Func<string, bool> open,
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
            // Browsers also ask for an icon, and other pages may knock.
            bool isBack = context.Request.Path == "/" && context.Request.Query.ContainsKey("state");
            context.Response.StatusCode = isBack ? StatusCodes.Status200OK : StatusCodes.Status404NotFound;
            context.Response.ContentType = "text/html; charset=utf-8";
            string told = context.Request.QueryString.Value ?? "";
            // Only when the page is there: then the door closes.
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
            Task<string> back = _back.Task.WaitAsync(options.Timeout, _clock, cancellationToken);
            if (_open(options.StartUrl))
                return new() { Response = await back };
            _back.TrySetResult("");
            return new() { ResultType = BrowserResultType.UnknownError, Error = "There is no browser." };
        }
        catch (TimeoutException)
        {
            return new() { ResultType = BrowserResultType.Timeout };
        }
    }

    /// <param name="isIn">Otherwise the first line would promise too much.</param>
    static string Write(string goodbye, bool isIn)
    {
        string[] lines = WebUtility.HtmlEncode(goodbye).Split('\n');
        return $$"""
            <!doctype html><meta charset="utf-8"><meta name="viewport" content="width=device-width"><title>{{lines[
                isIn ? 0 : ^1
            ]}}</title>
            <style>{{LoginStyle.Castle}}h1{font-weight:800}p{margin:auto;text-align:center;{{LoginStyle.Page}}}</style>
            {{(isIn ? $"<h1>{lines[0]}</h1>" : "")}}<p>{{lines[^1]}}</p>
            """;
    }

    Task Tell(string answer)
    {
        _back.TrySetResult(answer);
        return Task.CompletedTask;
    }

    public async ValueTask DisposeAsync()
    {
        await _door.StopAsync();
        await _door.DisposeAsync();
    }
}
