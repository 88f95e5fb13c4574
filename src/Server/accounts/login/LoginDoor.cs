using Microsoft.AspNetCore.Http;

namespace Server;

/// <summary>Leads browsers to the login. All that stands behind it is made when the first one comes.</summary>
sealed class LoginDoor(ServerSettings settings, IAccountStore store, Content content, Func<Uri> address)
{
    readonly Lazy<Task<RequestDelegate>> _provider = new(() => LoginProvider.Make(settings, store, content, address()));

    public static bool Leads(PathString path) =>
        path.StartsWithSegments("/login") || path.StartsWithSegments("/.well-known");

    public async Task Answer(HttpContext context)
    {
        try
        {
            await (await _provider.Value)(context);
        }
        // No browser sends such a form, and whoever does would fill the log too.
        catch (Exception problem) when (problem is BadHttpRequestException or InvalidDataException)
        {
            if (!context.Response.HasStarted)
                context.Response.StatusCode = (problem as BadHttpRequestException)?.StatusCode
                    ?? StatusCodes.Status400BadRequest;
        }
        catch (Exception problem) when (!context.RequestAborted.IsCancellationRequested)
        {
            settings.Warn($"[server] {context.Request.Path} failed", problem);
            if (!context.Response.HasStarted)
                context.Response.StatusCode = StatusCodes.Status500InternalServerError;
        }
    }
}
