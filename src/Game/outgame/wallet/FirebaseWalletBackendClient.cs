/*
 * Carries the purse's calls to named server functions. Reads go through one cache for each kind of
 * answer, and changes go through Change, which posts the request and then empties all four caches.
 * Where a change answers with the same type that a read gives, that answer is put into the
 * matching cache afterwards. Requests are passed on as they come, so callers must set keys and
 * amounts themselves.
 */
namespace OutGame.Backend;

/// <inheritdoc/>
public sealed class FirebaseWalletBackendClient(FirebaseHttpClient? http = null)
    : BackendClient(http),
        IWalletBackendClient
{
    /// <summary>
    /// Balances are always read anew. The caches only let callers share an answer that is on its way.
    /// </summary>
    static readonly TimeSpan ReadCacheTtl = TimeSpan.Zero;

    /// <summary>
    /// Unlike the three caches below, this one is given no test of the answer's ok.
    /// </summary>
    readonly ReadCache<WalletBalancesResponse> _balancesCache = new(ReadCacheTtl);
    readonly ReadCache<WalletSatietyResponse> _satietyCache = new(ReadCacheTtl, static answer => answer.ok);
    readonly ReadCache<WalletKeyResponse> _keysCache = new(ReadCacheTtl, static answer => answer.ok);
    readonly ReadCache<WalletPersistentStateResponse> _persistentCache = new(ReadCacheTtl, static answer => answer.ok);

    public Task<WalletBalancesResponse> GetBalancesAsync(CancellationToken ct) =>
        Read(_balancesCache, "walletGetBalances", forceRefresh: false, ct);

    public Task<WalletSatietyResponse> GetSatietyAsync(CancellationToken ct) =>
        Read(_satietyCache, "walletGetSatiety", forceRefresh: false, ct);

    public Task<WalletKeyResponse> GetKeysAsync(CancellationToken ct) =>
        Read(_keysCache, "walletGetKeys", forceRefresh: false, ct);

    public Task<WalletPersistentStateResponse> GetPersistentStateAsync(CancellationToken ct) =>
        Read(_persistentCache, "walletGetPersistentState", forceRefresh: false, ct);

    /// <summary>
    /// Names no cache, because this answer has another type than the one _balancesCache holds.
    /// CurrencyPurse.TakeChange takes the balances out of it.
    /// </summary>
    public Task<WalletMutateCurrencyResponse> MutateCurrencyAsync(
        WalletMutateCurrencyRequest request,
        CancellationToken ct
    ) => Change<WalletMutateCurrencyResponse>("gameWalletMutateCurrency", request, ct);

    /// <summary>
    /// The answer tells the satiety in the same form as GetSatietyAsync, so it can go into that
    /// cache.
    /// </summary>
    public Task<WalletSatietyResponse> SpendSatietyAsync(WalletSpendSatietyRequest request, CancellationToken ct) =>
        Change("gameWalletSpendSatiety", request, ct, _satietyCache);

    /// <summary>
    /// Calls the same server function as SpendSatietyAsync. Only the content of the request can
    /// make a difference.
    /// </summary>
    public Task<WalletSatietyResponse> SpendSatietyCanonicalAsync(
        WalletSpendSatietyRequest request,
        CancellationToken ct
    ) => SpendSatietyAsync(request, ct);

    public Task<WalletSatietyResponse> AddSatietyAsync(WalletAddSatietyRequest request, CancellationToken ct) =>
        Change("gameWalletAddSatiety", request, ct, _satietyCache);

    /// <summary>
    /// The answer has a type of its own, so _satietyCache is emptied but not filled from it.
    /// </summary>
    public Task<ChocolateUseResponse> UseChocolateAsync(ChocolateUseRequest request, CancellationToken ct) =>
        Change<ChocolateUseResponse>("walletUseChocolate", request, ct);

    public Task<WalletKeyResponse> SpendKeyAsync(WalletKeyMutationRequest request, CancellationToken ct) =>
        Change("walletSpendKey", request, ct, _keysCache);

    public Task<WalletKeyResponse> AddKeyAsync(WalletKeyMutationRequest request, CancellationToken ct) =>
        Change("gameWalletAddKey", request, ct, _keysCache);

    /// <summary>
    /// Answers with the state of the keys, which AdEntries.Use hands on to the purse's keys. It
    /// therefore shares their cache.
    /// </summary>
    public Task<WalletKeyResponse> ConsumeEventModeAdEntryAsync(
        WalletEventModeAdEntryRequest request,
        CancellationToken ct
    ) => Change("walletConsumeEventModeAdEntry", request, ct, _keysCache);

    /// <summary>
    /// A request without a key is sent as null, and whatever else it holds is dropped. For example,
    /// an idempotencyKey of "" gives the same call as no request at all.
    /// </summary>
    public Task<WalletReviveAdResponse> UseReviveAdAsync(WalletReviveAdRequest? request, CancellationToken ct) =>
        Change<WalletReviveAdResponse>(
            "walletUseReviveAd",
            string.IsNullOrEmpty(request?.idempotencyKey) ? null : request,
            ct
        );

    /// <summary>
    /// This and the three other changes that answer with WalletPersistentStateResponse fill
    /// _persistentCache. A new one of that type should pass the cache too.
    /// </summary>
    public Task<WalletPersistentStateResponse> MutatePersistentCurrencyAsync(
        WalletMutatePersistentCurrencyRequest request,
        CancellationToken ct
    ) => Change("gameWalletMutatePersistentCurrency", request, ct, _persistentCache);

    /// <summary>
    /// The answer isn't a whole persistent state, so it can't fill _persistentCache, which is only
    /// emptied.
    /// </summary>
    public Task<WalletConvertEquipmentFragmentsResponse> ConvertEquipmentFragmentsAsync(
        WalletConvertEquipmentFragmentsRequest request,
        CancellationToken ct
    ) => Change<WalletConvertEquipmentFragmentsResponse>("walletConvertEquipmentFragments", request, ct);

    public Task<WalletPersistentStateResponse> SetPermanentLevelAsync(
        WalletSetPermanentLevelRequest request,
        CancellationToken ct
    ) => Change("walletSetPermanentLevel", request, ct, _persistentCache);

    public Task<WalletPersistentStateResponse> AppendPendingGrantAsync(
        WalletAppendPendingGrantRequest request,
        CancellationToken ct
    ) => Change("walletAppendPendingGrant", request, ct, _persistentCache);

    public Task<WalletPersistentStateResponse> ConsumePendingGrantsAsync(
        WalletConsumePendingGrantsRequest request,
        CancellationToken ct
    ) => Change("walletConsumePendingGrants", request, ct, _persistentCache);

    /// <summary>
    /// Sell receives the task of the change together with the error code for too little currency.
    /// The caches have been emptied by the time that task succeeds.
    /// </summary>
    public Task<WalletBuyShopItemResponse> BuyShopItemSecureAsync(
        WalletBuyShopItemRequest request,
        CancellationToken ct
    ) => Sell(Change<WalletBuyShopItemResponse>("walletBuyShopItemSecure", request, ct), "ERR_INSUFFICIENT_CURRENCY");

    /// <summary>
    /// Runs after each answered change. A cache added to this class must be listed here, or it
    /// would outlast changes made to the purse.
    /// </summary>
    public void InvalidateAllReadCaches()
    {
        _balancesCache.Invalidate();
        _satietyCache.Invalidate();
        _keysCache.Invalidate();
        _persistentCache.Invalidate();
    }

    /// <summary>
    /// Sends a change, and drops all cached answers: a change may affect the whole purse, and a refusal means that what
    /// we know is wrong.
    /// </summary>
    /// <param name="told">The cache that the answer itself belongs to.</param>
    async Task<T> Change<T>(string function, object? request, CancellationToken ct, ReadCache<T>? told = null)
        where T : class, new()
    {
        // If the post throws, the lines below don't run: no cache is touched, and the caller gets
        // the exception.
        T answer = await Post<T>(function, request, ct);
        InvalidateAllReadCaches();
        // Must follow the emptying, which would otherwise throw away this answer too. Without a
        // cache in told, nothing is stored.
        told?.Update(answer);
        return answer;
    }
}
