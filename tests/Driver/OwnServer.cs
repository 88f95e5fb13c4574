using Engine;
using Microsoft.AspNetCore.Hosting.Server;
using Microsoft.AspNetCore.TestHost;
using Microsoft.Extensions.DependencyInjection;
using Server;

/// <summary>The real server in memory, made when it is first asked.</summary>
public sealed class OwnServer : HttpMessageHandler
{
    static readonly Lazy<Content> _content = new(ReadForEveryDay);

    readonly Lazy<Task<GameServer>> _server;
    HttpMessageInvoker? _way;

    /// <param name="clock">
    /// Left out, the game's own. On a server that outlives its games time then stands still.
    /// </param>
    /// <param name="content">
    /// Left out, as players have it, but for the letters of the season and what weekends add.
    /// </param>
    /// <param name="file">Without it and a database the accounts are in memory.</param>
    /// <param name="isForDevelopers">Whether every account may do what only developers may.</param>
    public OwnServer(
        TimeProvider? clock = null,
        Content? content = null,
        StoreMode store = StoreMode.Closed,
        string? file = null,
        string? database = null,
        bool isForDevelopers = false
    ) =>
        _server = new(() =>
            GameServer.Start(
                new()
                {
                    File = file,
                    Database = database,
                    Clock = clock ?? (TimeProvider?)Game?.Clock ?? new WallClock(WallClock.SomeDay),
                    Warn = (text, problem) => Game?.LogTarget.Error(text, problem),
                    Content = content ?? _content.Value,
                    Store = store,
                    IsForDevelopers = isForDevelopers,
                    Hosts = ["*"],
                    Address = new("http://game.localhost/"),
                },
                host => host.UseTestServer()
            )
        );

    public Game? Game { get; set; }

    /// <summary>Lets that account do what only developers may.</summary>
    public async Task MarkDeveloper(string uid) => await (await _server.Value).MarkDeveloper(uid);

    /// <param name="status">One of <see cref="AccountStatusValues"/>.</param>
    public async Task SetStatus(string uid, string status) => await (await _server.Value).SetStatus(uid, status);

    /// <summary>What all games are told from now on, before anybody has signed in.</summary>
    public async Task ReplaceStartupGate(string document) => await (await _server.Value).ReplaceStartupGate(document);

    protected override async Task<HttpResponseMessage> SendAsync(HttpRequestMessage request, CancellationToken ct)
    {
        GameServer server = await _server.Value;
        _way ??= new HttpMessageInvoker(
            ((TestServer)server.Host.Services.GetRequiredService<IServer>()).CreateHandler()
        );
        return await _way.SendAsync(request, ct);
    }

    protected override void Dispose(bool disposing)
    {
        // A server that couldn't start has nothing to end.
        if (_server is { IsValueCreated: true, Value.IsFaulted: false })
            _server.Value.GetAwaiter().GetResult().DisposeAsync().AsTask().GetAwaiter().GetResult();
        base.Dispose(disposing);
    }

    /// <summary>At weekends some modes pay more, and tests would fail there.</summary>
    static Content ReadForEveryDay()
    {
        Content content = SteadyContent.Read();
        foreach (ModeBoost boost in content.All<ModeBoost>())
            boost.days.Clear();
        return content;
    }
}
