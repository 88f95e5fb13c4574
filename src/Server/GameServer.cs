using Microsoft.AspNetCore.Builder;
using Microsoft.AspNetCore.Hosting;
using Microsoft.Extensions.DependencyInjection;
using Microsoft.Extensions.Hosting;

namespace Server;

/// <summary>A running server. Several may share one database.</summary>
public sealed class GameServer : IAsyncDisposable
{
    readonly IAccountStore _store;
    readonly Road _road;
    readonly AbandonedGuests _abandoned;
    readonly Chore[] _chores;

    GameServer(WebApplication host, IAccountStore store, Road road, ServerSettings settings)
    {
        Host = host;
        _store = store;
        _road = road;
        _abandoned = new(store, road);
        // Each chore begins some time after the start, when nobody waits for the first answer any more.
        _chores =
        [
            new(
                "abandoned guests could not be forgotten",
                TimeSpan.FromMinutes(10),
                TimeSpan.FromDays(1),
                ForgetAbandonedGuests,
                settings
            ),
            new(
                "accounts could not be deleted",
                TimeSpan.FromSeconds(10),
                TimeSpan.FromHours(1),
                DeleteAccountsDue,
                settings
            ),
            new(
                "old answers could not be forgotten",
                TimeSpan.FromMinutes(15),
                TimeSpan.FromDays(1),
                ForgetOldAnswers,
                settings
            ),
        ];
    }

    public WebApplication Host { get; }

    /// <summary>The address at which this server can be asked.</summary>
    public Uri Address => new(Host.Urls.First());

    /// <param name="line">Left out, it is asked through a port of this machine.</param>
    public static async Task<GameServer> Start(ServerSettings settings, Action<IWebHostBuilder>? line = null)
    {
        IAccountStore store = settings.Database is { } database
            ? new PostgresStore(database, settings.LongestWait)
            : new SqliteStore(settings.File, settings.LongestWait, settings.Warn);
        WebApplication? host = null;
        try
        {
            // This builder reads no settings of the machine: the server may run inside the game.
            WebApplicationBuilder builder = WebApplication.CreateEmptyBuilder(new());
            if (line is null)
                Listen(builder.WebHost, settings.Port);
            else
                line(builder.WebHost);
            builder.Services.AddSingleton<IHostLifetime, GuestLifetime>();
            builder.Services.AddHostFiltering(filter => filter.AllowedHosts = [.. settings.Hosts]);
            host = builder.Build();
            host.UseHostFiltering();
            Uri Address() => settings.Address ?? new(host.Urls.First());
            Content content = settings.Content ?? ServerContent.Read();
            var road = new Road(
                settings,
                store,
                await Proofs.Load(store, settings.Clock),
                new WireJson { LeavesOutAbsent = true },
                content,
                Address
            );
            var door = new LoginDoor(settings, store, content, Address);
            host.Run(context => LoginDoor.Leads(context.Request.Path) ? door.Answer(context) : road.Answer(context));
            await host.StartAsync();
            return new GameServer(host, store, road, settings);
        }
        catch
        {
            if (host is not null)
                await host.DisposeAsync();
            store.Dispose();
            throw;
        }
    }

    /// <summary>Lets that account join the developers' channel.</summary>
    /// <returns>False when nobody has come to it yet. It is marked all the same.</returns>
    public Task<bool> MarkDeveloper(string uid) =>
        Mark(uid, static account => account.Get<AccountProfile>().isDeveloper = true);

    /// <param name="status">One of <see cref="AccountStatusValues"/>.</param>
    /// <param name="until">When it may play again; null for never.</param>
    /// <param name="reason">What its player reads about it.</param>
    /// <returns>False when nobody has come to that account yet. It is marked all the same.</returns>
    public Task<bool> SetStatus(string uid, string status, DateTimeOffset? until = null, string reason = "") =>
        Mark(uid, account => account.Get<AccountProfile>().standing = new()
            {
                status = status,
                since = account.NowMs,
                until = until?.ToUnixTimeMilliseconds() ?? 0,
                reason = reason,
            });

    /// <summary>From now on every game is told this at its start, on all hosts.</summary>
    /// <exception cref="WireJsonException">Games couldn't read it.</exception>
    public Task ReplaceStartupGate(string document) => _road.Gate.Replace(document);

    /// <summary>Guests who never went in are forgotten after a month. It is done once a day by itself.</summary>
    public Task ForgetAbandonedGuests(CancellationToken ct = default) => _abandoned.Forget(ct);

    /// <summary>
    /// Accounts go a month after their owner has asked for it, as soon as <see cref="SettledTime"/> has come so far. It
    /// is looked at each hour by itself.
    /// </summary>
    public Task DeleteAccountsDue(CancellationToken ct = default) => _road.Ends.Sweep(ct);

    /// <summary>
    /// Forgets the answers that nobody will ask for again, and who has guessed at passwords. It is done once a day by
    /// itself.
    /// </summary>
    public async Task ForgetOldAnswers(CancellationToken ct = default)
    {
        const int Together = 2000;
        long settled = await SettledTime.Look(_road);
        for ((string, string)? last = ("", ""); last is { } after; last = await _store.Clean(after, Together, settled))
            ct.ThrowIfCancellationRequested();
    }

    /// <summary>Requests that have come already are still answered.</summary>
    public async ValueTask DisposeAsync()
    {
        // The server may be ended by a game that makes no further steps, so nothing may wait for one.
        foreach (Chore chore in _chores)
            await chore.DisposeAsync().ConfigureAwait(false);
        await Host.StopAsync().ConfigureAwait(false);
        await Host.DisposeAsync().ConfigureAwait(false);
        _store.Dispose();
    }

    Task<bool> Mark(string uid, Action<Account> mark) => _road.Change(uid, account =>
        {
            bool isKnown = account.IsKnown;
            mark(account);
            account.Save();
            return isKnown;
        });

    static void Listen(IWebHostBuilder host, int port) =>
        host.UseKestrelCore()
            .ConfigureKestrel(kestrel =>
            {
                kestrel.AddServerHeader = false;
                // This closes lines that never send a byte, too. Games close theirs sooner, so none is closed under a
                // request.
                kestrel.Limits.KeepAliveTimeout = TimeSpan.FromSeconds(30);
                kestrel.Limits.MaxRequestBodySize = Road.LongestRequest;
                kestrel.Listen(System.Net.IPAddress.Loopback, port);
            });
}
