using Microsoft.AspNetCore.Http;

namespace Server;

/// <summary>Leads browsers to the login. All that stands behind it is made when the first one comes.</summary>
sealed class LoginDoor(ServerSettings settings, IAccountStore store, Content content, Func<Uri> address)
{
    readonly Lock _making = new();
    Task<RequestDelegate>? _provider;

    public static bool Leads(PathString path) =>
        path.StartsWithSegments("/login") || path.StartsWithSegments("/.well-known");

    public async Task Answer(HttpContext context)
    {
        try
        {
            await (await MakeProvider())(context);
        }
        // Nothing is logged: no browser sends such a form, and whoever does would fill the log too.
        catch (Exception problem) when (problem is BadHttpRequestException or InvalidDataException)
        {
            if (!context.Response.HasStarted)
                context.Response.StatusCode = (problem as BadHttpRequestException)?.StatusCode
                    ?? StatusCodes.Status400BadRequest;
        }
        catch (StoreUnavailableException problem)
        {
            settings.Warn($"[server] {context.Request.Path} has to wait", problem);
            if (!context.Response.HasStarted)
                context.Response.StatusCode = StatusCodes.Status503ServiceUnavailable;
        }
        catch (Exception problem) when (!context.RequestAborted.IsCancellationRequested)
        {
            settings.Warn($"[server] {context.Request.Path} failed", problem);
            if (!context.Response.HasStarted)
                context.Response.StatusCode = StatusCodes.Status500InternalServerError;
        }
    }

    /// <summary>
    /// The provider is made for the first browser. When the store has refused it then, the next one gets another try.
    /// </summary>
    Task<RequestDelegate> MakeProvider()
    {
        lock (_making)
            return _provider is null or { IsFaulted: true }
                ? _provider = LoginProvider.Make(settings, store, content, address())
                : _provider;
    }
}
