using Microsoft.AspNetCore.Http;

namespace Server;

/// <summary>
/// Hands the requests of browsers to the login page. The login provider is only created when the first request comes,
/// since it takes time to load.
/// </summary>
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
        // This isn't logged: browsers don't send such forms, and anybody else could fill the log with them.
        catch (Exception problem) when (problem is BadHttpRequestException or InvalidDataException)
        {
            context.Response.StatusCode = (problem as BadHttpRequestException)?.StatusCode
                ?? StatusCodes.Status400BadRequest;
        }
        catch (StoreUnavailableException problem)
        {
            settings.Warn($"[server] {context.Request.Path} has to wait", problem);
            context.Response.StatusCode = StatusCodes.Status503ServiceUnavailable;
        }
        catch (Exception problem) when (!context.RequestAborted.IsCancellationRequested)
        {
            settings.Warn($"[server] {context.Request.Path} failed", problem);
            // Part of a font may have been sent already.
            if (!context.Response.HasStarted)
                context.Response.StatusCode = StatusCodes.Status500InternalServerError;
        }
    }

    /// <summary>
    /// Creates the login provider at the first request. If the store couldn't be reached then, the next request tries
    /// again.
    /// </summary>
    Task<RequestDelegate> MakeProvider()
    {
        lock (_making)
            return _provider is null or { IsFaulted: true }
                ? _provider = LoginProvider.Make(settings, store, content, address())
                : _provider;
    }
}
