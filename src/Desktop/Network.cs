using System.Net.NetworkInformation;
using OutGame.Backend;

/// <summary>The way from this machine to any server.</summary>
sealed class Network : IDisposable
{
    const long LongestAnswer = 16 << 20;

    public HttpClient Http { get; } = new(new SocketsHttpHandler
    {
        // A proof of who plays must go nowhere but where it was sent.
        AllowAutoRedirect = false,
        UseCookies = false,
        PooledConnectionLifetime = TimeSpan.FromMinutes(5),
    })
    {
        // Each request has its own limit, on the game's clock.
        Timeout = Timeout.InfiniteTimeSpan,
        MaxResponseContentBufferSize = LongestAnswer,
    };

    /// <summary>No system tells a desktop that its network is a phone's.</summary>
    public static NetworkReach Reach() => NetworkInterface.GetIsNetworkAvailable() ? NetworkReach.LocalNetwork : NetworkReach.None;

    public void Dispose() => Http.Dispose();
}
