using System.Net;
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
        // The chores begin late, so that they don't slow down the first requests after a start.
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

    /// <summary>
    /// Null unless the accounts' file was damaged at the start. Then it says whether all accounts are lost, or only
    /// what has changed since the start before.
    /// </summary>
    public bool? AreAccountsLost => (_store as SqliteStore)?.IsLost;

    /// <summary>The address at which this server can be asked.</summary>
    public Uri Address => new(Host.Urls.First());

    /// <param name="line">How the server receives requests. Left out, it listens on a port of this machine.</param>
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

    /// <summary>Allows the account to switch to the developers' release channel.</summary>
    /// <returns>False if nobody has signed in to this account yet. The mark is kept all the same.</returns>
    public Task<bool> MarkDeveloper(string uid) =>
        Mark(uid, static account => account.Get<AccountProfile>().isDeveloper = true);

    /// <param name="status">One of <see cref="AccountStatusValues"/>.</param>
    /// <param name="until">When a suspended player may play again; null for never.</param>
    /// <param name="reason">The reason that is shown to the player.</param>
    /// <returns>False if nobody has signed in to this account yet. The status is kept all the same.</returns>
    public Task<bool> SetStatus(string uid, string status, DateTimeOffset? until = null, string reason = "") =>
        Mark(uid, account =>
        {
            AccountProfile profile = account.Get<AccountProfile>();
            // A request for deletion outlives a suspension. A ban cancels it, or it would disappear together with the
            // account.
            bool keepsRequest =
                status is AccountStatusValues.Suspended or AccountStatusValues.Normal
                && profile.standing.goesAt > account.NowMs;
            profile.standing = new()
            {
                status = status,
                since = account.NowMs,
                until = until?.ToUnixTimeMilliseconds() ?? 0,
                goesAt = keepsRequest ? profile.standing.goesAt : 0,
                reason = reason,
            };
        });

    /// <summary>Replaces the notice that every game reads at its start, on all hosts.</summary>
    /// <exception cref="WireJsonException">The document has a form that games can't read.</exception>
    public Task ReplaceStartupGate(string document) => _road.Gate.Replace(document);

    /// <summary>
    /// Deletes guest accounts that were made a month ago and never played. The server does this by itself once a day.
    /// </summary>
    public Task ForgetAbandonedGuests(CancellationToken ct = default) => _abandoned.Forget(ct);

    /// <summary>
    /// Deletes the accounts whose owners asked for it a month ago, counted by <see cref="SettledTime"/>. The server
    /// does this by itself every hour.
    /// </summary>
    public Task DeleteAccountsDue(CancellationToken ct = default) => _road.Ends.Sweep(ct);

    /// <summary>
    /// Deletes stored answers that no game will ask for again, and old records of wrong passwords. The server does this
    /// by itself once a day.
    /// </summary>
    public async Task ForgetOldAnswers(CancellationToken ct = default)
    {
        const int Together = 2000;
        long settled = await SettledTime.Look(_road);
        for ((string, string)? last = ("", ""); last is { } after; last = await _store.Clean(after, Together, settled))
            ct.ThrowIfCancellationRequested();
    }

    /// <summary>Stops the server. Requests that have already arrived are still answered.</summary>
    public async ValueTask DisposeAsync()
    {
        // The game that stops the server may make no further steps, so nothing here may continue on its thread.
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
                // This also closes connections that never send a byte. Games close idle connections sooner than this,
                // so none is closed while a request is on its way.
                kestrel.Limits.KeepAliveTimeout = TimeSpan.FromSeconds(30);
                kestrel.Limits.MaxRequestBodySize = Road.LongestRequest;
                kestrel.Listen(IPAddress.Loopback, port);
            });
}
