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
    readonly TaskCompletionSource<bool?> _loss = new(TaskCreationOptions.RunContinuationsAsynchronously);
    Task<GameServer>? _own;

    /// <param name="folder">
    /// Where the game's own server keeps its accounts: beside the save, so that they move with it.
    /// </param>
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
                // Requests prove who the player is, so they must not be passed on to another address.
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

    /// <summary>
    /// What <see cref="GameServer.AreAccountsLost"/> says. Ends when the game's own server has started.
    /// </summary>
    public Task<bool?> Loss => _loss.Task;

    /// <summary>Where other programs, such as a browser, find a page of the game's own server.</summary>
    public Uri RealAddress(Uri page) =>
        page.Host == _ownHost && _own is { IsCompletedSuccessfully: true, Result: var own }
            ? new(own.Address, page.PathAndQuery)
            : page;

    /// <summary>Desktop systems don't say whether their network is a mobile one.</summary>
    public static NetworkReach Reach() =>
        NetworkInterface.GetIsNetworkAvailable() ? NetworkReach.LocalNetwork : NetworkReach.None;

    /// <summary>Ends the game's own server, once it has answered what it was asked.</summary>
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
    /// Starts the game's own server with the first request to it, since the player may use another server. If it
    /// couldn't start, the next request tries again: the disk may have room by then.
    /// </summary>
    Task<GameServer> Own()
    {
        lock (_starting)
        {
            if (_own is null or { IsFaulted: true })
                _own = Task.Run(StartOwn);
            return _own;
        }
    }

    async Task<GameServer> StartOwn()
    {
        GameServer own = await GameServer.Start(_settings);
        _loss.TrySetResult(own.AreAccountsLost);
        return own;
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
