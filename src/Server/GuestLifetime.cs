using Microsoft.Extensions.Hosting;

namespace Server;

/// <summary>
/// Keeps the web host from handling Ctrl+C and other signals itself. The server may run inside a game, which could then
/// no longer be ended by them.
/// </summary>
public sealed class GuestLifetime : IHostLifetime
{
    public Task WaitForStartAsync(CancellationToken ct) => Task.CompletedTask;

    public Task StopAsync(CancellationToken ct) => Task.CompletedTask;
}
