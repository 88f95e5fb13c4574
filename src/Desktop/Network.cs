using System.Net;
using System.Net.NetworkInformation;
using System.Net.Sockets;
using Engine;
using OutGame.Backend;
using Server;

/// <summary>The way from this machine to any server, and the server that comes with the game.</summary>
sealed class Network : IDisposable
{
    const long LongestAnswer = 16 << 20;

    static readonly string _ownHost = new Uri(BackendEndpoints.BuiltIn).Host;

    readonly ServerSettings _settings;
    readonly Lock _starting = new();
    Task<GameServer>? _own;

    /// <param name="folder">The accounts of the game's own server lie there, so they move with the save.</param>
    public Network(string folder, bool isForDevelopers, TimeProvider clock)
    {
        _settings = new()
        {
            File = Path.Combine(folder, "accounts.db"),
            IsForDevelopers = isForDevelopers,
            Clock = clock,
            Store = isForDevelopers ? StoreMode.Trial : StoreMode.Closed,
            Warn = Log.Error,
        };
        Http = new HttpClient(
            new SocketsHttpHandler
            {
                // A proof of who plays must go nowhere but where it was sent.
                AllowAutoRedirect = false,
                UseCookies = false,
                UseProxy = false,
                // The server closes idle connections later than this, so none is closed under a request.
                PooledConnectionIdleTimeout = TimeSpan.FromSeconds(20),
                ConnectCallback = Connect,
            }
        )
        {
            // Each request has its own limit, on the game's clock.
            Timeout = Timeout.InfiniteTimeSpan,
            MaxResponseContentBufferSize = LongestAnswer,
        };
    }

    public HttpClient Http { get; }

    /// <summary>Where other programs, such as a browser, find a page of the game's own server.</summary>
    public Uri RealAddress(Uri page) =>
        page.Host == _ownHost && _own is { IsCompletedSuccessfully: true, Result: var own }
            ? new(own.Address, page.PathAndQuery)
            : page;

    /// <summary>No system tells a desktop that its network is a phone's.</summary>
    public static NetworkReach Reach() =>
        NetworkInterface.GetIsNetworkAvailable() ? NetworkReach.LocalNetwork : NetworkReach.None;

    /// <summary>Ends the game's own server, which still answers what it was asked.</summary>
    public void Dispose()
    {
        Http.Dispose();
        if (_own is null)
            return;
        try
        {
            _own.GetAwaiter().GetResult().DisposeAsync().AsTask().GetAwaiter().GetResult();
        }
        catch (Exception problem)
        {
            Log.Error("[server] it did not end well", problem);
        }
    }

    /// <summary>
    /// Made when the game first asks for it: another server may have been chosen. One that couldn't start is tried
    /// again, for its disk may have room by now.
    /// </summary>
    Task<GameServer> Own()
    {
        lock (_starting)
        {
            if (_own is null or { IsFaulted: true })
                _own = Task.Run(() => GameServer.Start(_settings));
            return _own;
        }
    }

    async ValueTask<Stream> Connect(SocketsHttpConnectionContext context, CancellationToken ct)
    {
        EndPoint end = context.DnsEndPoint;
        if (context.DnsEndPoint.Host == _ownHost)
            end = new IPEndPoint(IPAddress.Loopback, (await Own().WaitAsync(ct)).Address.Port);
        var socket = new Socket(SocketType.Stream, ProtocolType.Tcp) { NoDelay = true };
        try
        {
            await socket.ConnectAsync(end, ct);
            return new NetworkStream(socket, ownsSocket: true);
        }
        catch
        {
            socket.Dispose();
            throw;
        }
    }
}
