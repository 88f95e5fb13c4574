/*
 * Reads and changes the player's balances, satiety, keys and persistent state by posting to named
 * server functions. The four reads go through Read, each with a cache of its own. Everything that
 * changes something goes through Change, which waits for the answer and then empties all four
 * caches. ChangeSatiety, ChangeKeys and ChangePersistent build on it and put a granted answer into
 * the cache of the same type. A refusal can come back as an ordinary answer whose ok is false, so
 * callers have to look at that before they use the rest.
 */
using OutGame.Auth;
using OutGame.IAP;

namespace OutGame.Backend;

/// <inheritdoc/>
public sealed class FirebaseWalletBackendClient(FirebaseHttpClient? http = null) : BackendClient(http), IWalletBackendClient
{
    /// <summary>Balances are never old: the caches only bring those together who ask at the same time.</summary>
    static readonly TimeSpan ReadCacheTtl = TimeSpan.Zero;

    readonly ReadCache<WalletBalancesResponse> _balancesCache = new(ReadCacheTtl);
    readonly ReadCache<WalletSatietyResponse> _satietyCache = new(ReadCacheTtl);
    readonly ReadCache<WalletKeyResponse> _keysCache = new(ReadCacheTtl);
    readonly ReadCache<WalletPersistentStateResponse> _persistentCache = new(ReadCacheTtl);

    public Task<WalletBalancesResponse> GetBalancesAsync(CancellationToken ct) => Read(_balancesCache, "walletGetBalances", ct);
    public Task<WalletSatietyResponse> GetSatietyAsync(CancellationToken ct) => Read(_satietyCache, "walletGetSatiety", ct);
    public Task<WalletKeyResponse> GetKeysAsync(CancellationToken ct) => Read(_keysCache, "walletGetKeys", ct);
    public Task<WalletPersistentStateResponse> GetPersistentStateAsync(CancellationToken ct) => Read(_persistentCache, "walletGetPersistentState", ct);

    /// <summary>
    /// The answer is of another type than the balances cache holds, so nothing is put back after
    /// the change, and the next GetBalancesAsync has to ask the server.
    /// </summary>
    public Task<WalletMutateCurrencyResponse> MutateCurrencyAsync(WalletMutateCurrencyRequest request, CancellationToken ct) =>
        Change<WalletMutateCurrencyResponse>("gameWalletMutateCurrency", request, ct);

    public Task<WalletSatietyResponse> SpendSatietyAsync(WalletSpendSatietyRequest request, CancellationToken ct) => ChangeSatiety("gameWalletSpendSatiety", request, ct);
    /// <summary>
    /// Sends the very same request as SpendSatietyAsync, so a change to that method holds for both.
    /// </summary>
    public Task<WalletSatietyResponse> SpendSatietyCanonicalAsync(WalletSpendSatietyRequest request, CancellationToken ct) => SpendSatietyAsync(request, ct);
    public Task<WalletSatietyResponse> AddSatietyAsync(WalletAddSatietyRequest request, CancellationToken ct) => ChangeSatiety("gameWalletAddSatiety", request, ct);

    public Task<WalletKeyResponse> SpendKeyAsync(WalletKeyMutationRequest request, CancellationToken ct) => ChangeKeys("walletSpendKey", request, ct);
    public Task<WalletKeyResponse> AddKeyAsync(WalletKeyMutationRequest request, CancellationToken ct) => ChangeKeys("gameWalletAddKey", request, ct);
    public Task<WalletKeyResponse> ConsumeEventModeAdEntryAsync(WalletEventModeAdEntryRequest request, CancellationToken ct) => ChangeKeys("walletConsumeEventModeAdEntry", request, ct);

    /// <summary>
    /// Without an idempotency key the whole request is left out, not only the key: for a key of ""
    /// the body is null, while for "a1" the request goes out as given.
    /// </summary>
    public Task<WalletReviveAdResponse> UseReviveAdAsync(WalletReviveAdRequest? request, CancellationToken ct) =>
        Change<WalletReviveAdResponse>("walletUseReviveAd", string.IsNullOrEmpty(request?.idempotencyKey) ? null : request, ct);

    public Task<WalletPersistentStateResponse> MutatePersistentCurrencyAsync(WalletMutatePersistentCurrencyRequest request, CancellationToken ct) =>
        ChangePersistent("gameWalletMutatePersistentCurrency", request, ct);

    public Task<WalletConvertEquipmentFragmentsResponse> ConvertEquipmentFragmentsAsync(WalletConvertEquipmentFragmentsRequest request, CancellationToken ct) =>
        Change<WalletConvertEquipmentFragmentsResponse>("walletConvertEquipmentFragments", request, ct);

    public Task<WalletPersistentStateResponse> SetPermanentLevelAsync(WalletSetPermanentLevelRequest request, CancellationToken ct) => ChangePersistent("walletSetPermanentLevel", request, ct);
    public Task<WalletPersistentStateResponse> AppendPendingGrantAsync(WalletAppendPendingGrantRequest request, CancellationToken ct) => ChangePersistent("walletAppendPendingGrant", request, ct);
    public Task<WalletPersistentStateResponse> ConsumePendingGrantsAsync(CancellationToken ct) => ChangePersistent("walletConsumePendingGrants", null, ct);

    public async Task<WalletBuyShopItemResponse> BuyShopItemSecureAsync(WalletBuyShopItemRequest request, CancellationToken ct)
    {
        // Must be read before the await, because the account may change while the purchase is
        // under way. If the generation is 3 here and 4 when the answer comes, the notification
        // still carries 3, the account that asked.
        int account = AccountScopedCacheCoordinator.CurrentGeneration;
        WalletBuyShopItemResponse answer = await Change<WalletBuyShopItemResponse>("walletBuyShopItemSecure", request, ct);
        // Whoever can't pay is offered something too.
        if (answer.ok || answer.error == "ERR_INSUFFICIENT_CURRENCY") LimitedPackageCampService.NotifyCommerceStateChanged(account);
        return answer;
    }

    /// <summary>
    /// Also runs after each answered change. A further read cache has to be added here, or a change
    /// would leave its earlier answer standing.
    /// </summary>
    public void InvalidateAllReadCaches()
    {
        _balancesCache.Invalidate();
        _satietyCache.Invalidate();
        _keysCache.Invalidate();
        _persistentCache.Invalidate();
    }

    // Others may wait for the same answer, so it isn't this caller's to cancel.
    Task<T> Read<T>(ReadCache<T> cache, string function, CancellationToken ct) where T : class, new() =>
        cache.GetAsync(() => Post<T>(function, null, CancellationToken.None), forceRefresh: false, ct);

    /// <summary>One change may touch the whole purse, also when it is refused: the server has said that ours is wrong.</summary>
    async Task<T> Change<T>(string function, object? request, CancellationToken ct) where T : class, new()
    {
        // Here the caller's token goes along with the request, unlike in Read, since nobody else
        // shares this answer.
        T answer = await Post<T>(function, request, ct);
        InvalidateAllReadCaches();
        return answer;
    }

    async Task<WalletSatietyResponse> ChangeSatiety(string function, object request, CancellationToken ct)
    {
        WalletSatietyResponse answer = await Change<WalletSatietyResponse>(function, request, ct);
        // Has to follow Change, which has just emptied this cache: the other way round, the new
        // answer would be thrown out again. After a refusal nothing is put in, so the next read
        // asks the server.
        if (answer.ok) _satietyCache.Update(answer);
        return answer;
    }

    async Task<WalletKeyResponse> ChangeKeys(string function, object request, CancellationToken ct)
    {
        WalletKeyResponse answer = await Change<WalletKeyResponse>(function, request, ct);
        if (answer.ok) _keysCache.Update(answer);
        return answer;
    }

    /// <summary>
    /// The request may be null because ConsumePendingGrantsAsync has nothing to send but its
    /// function's name.
    /// </summary>
    async Task<WalletPersistentStateResponse> ChangePersistent(string function, object? request, CancellationToken ct)
    {
        WalletPersistentStateResponse answer = await Change<WalletPersistentStateResponse>(function, request, ct);
        if (answer.ok) _persistentCache.Update(answer);
        return answer;
    }
}
