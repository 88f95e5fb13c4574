using Microsoft.Extensions.Hosting;

namespace Server;

/// <summary>
/// A web host takes Ctrl+C and the system's wish to end for itself. Then nobody could end the game that this one lives
/// in.
/// </summary>
public sealed class GuestLifetime : IHostLifetime
{
    public Task WaitForStartAsync(CancellationToken ct) => Task.CompletedTask;

    public Task StopAsync(CancellationToken ct) => Task.CompletedTask;
}
