/*
 * Reads the exchange shop's configuration through a cache of its own and posts exchanges directly,
 * so only the configuration can be older than the call.
 */
using Engine;
using OutGame.Auth;

namespace OutGame.Backend;

/// <inheritdoc/>
public sealed class FirebaseShopBackendClient(FirebaseHttpClient? http = null) : BackendClient(http), IShopBackendClient
{
    /// <summary>
    /// Kept for 24 hours, but the answer's ok flag is tested, so that a refusal doesn't stand for a
    /// day.
    /// </summary>
    readonly ReadCache<ShopExchangeShopConfigResponse> _exchangeShopConfigCache = new(
        TimeSpan.FromHours(24),
        static answer => answer.ok
    );

    /// <summary>
    /// A new channel or version makes a new key and so a new request, which runs without the
    /// caller's token.
    /// </summary>
    public Task<ShopExchangeShopConfigResponse> GetExchangeShopConfigAsync(bool forceRefresh, CancellationToken ct) =>
        _exchangeShopConfigCache.GetAsync(
            $"{ReleaseChannelContext.Channel}|{Application.Version}",
            () =>
                Post<ShopExchangeShopConfigResponse>(
                    "gameShopGetExchangeShopConfig",
                    new ShopExchangeShopConfigRequest { appVersion = Application.Version },
                    CancellationToken.None
                ),
            forceRefresh,
            ct
        );

    public void InvalidateExchangeShopConfigCache() => _exchangeShopConfigCache.Invalidate();

    public Task<ShopExecuteExchangeResponseFb> ExecuteShopExchangeAsync(
        ShopExecuteExchangeRequestFb request,
        CancellationToken ct
    ) => Post<ShopExecuteExchangeResponseFb>("gameShopExecuteExchange", request, ct);
}
