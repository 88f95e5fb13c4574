/*
 * Sends the summon requests to the server's functions and keeps three kinds of answers for a
 * while: the free box's status, the boards' configuration and the progress on them. Reads go
 * through these caches unless a refresh is forced. Paid rolls, claims and the tutorial's reward go
 * through Draw, which drops the free box's status afterwards, while a draw from a board drops the
 * progress. Purchases also pass through Sell, along with the error that means the player can't
 * pay.
 */
using Engine;
using OutGame.Auth;

namespace OutGame.Backend;

/// <inheritdoc/>
public sealed class FirebaseGachaBackendClient(FirebaseHttpClient? http = null)
    : BackendClient(http),
        IGachaBackendClient
{
    const string NotEnoughGems = "ERR_NOT_ENOUGH_GEM",
        NotEnoughCurrency = "ERR_NOT_ENOUGH_CURRENCY";

    readonly ReadCache<GachaFreeStatusResponse> _freeStatusCache = new(TimeSpan.FromSeconds(60));
    /// <summary>
    /// The check passes only for a configuration whose ok is true, so neither null nor a refusal
    /// counts as a good one.
    /// </summary>
    readonly ReadCache<GachaDimensionSummonConfigResponse?> _dimensionConfigCache = new(
        TimeSpan.FromMinutes(5),
        static config => config?.ok == true
    );
    readonly ReadCache<GachaDimensionSummonProgressResponse> _dimensionProgressCache = new(
        TimeSpan.FromSeconds(60),
        static progress => progress.ok
    );

    /// <summary>
    /// Reads and writes the cache under the current key without asking the server. Setting null
    /// empties the cache.
    /// </summary>
    public GachaDimensionSummonConfigResponse? KnownDimensionConfig
    {
        get => _dimensionConfigCache.Last(ConfigKey);
        set
        {
            if (value is null)
                InvalidateDimensionConfigCache();
            else
                _dimensionConfigCache.Update(value, ConfigKey);
        }
    }

    /// <summary>
    /// Part of every lookup, so a configuration fetched for one release channel or version isn't
    /// taken for another.
    /// </summary>
    static string ConfigKey => $"{ReleaseChannelContext.Channel}|{Application.Version}";

    public Task<GachaFreeStatusResponse> GetFreeStatusAsync(bool forceRefresh, CancellationToken ct) =>
        Read(_freeStatusCache, "gachaGetFreeStatus", forceRefresh, ct);

    /// <summary>
    /// Also carries the free box, which is a roll with isFree set; its status is therefore dropped
    /// after opening, as after a paid roll.
    /// </summary>
    public Task<GachaRollResponse> RollAsync(GachaRollRequest request, CancellationToken ct) =>
        Sell(Draw<GachaRollResponse>("gachaRoll", request, ct), NotEnoughGems);

    public Task<GachaClaimEquipmentPickupEventResponse> ClaimEquipmentPickupEventAsync(
        GachaClaimEquipmentPickupEventRequest request,
        CancellationToken ct
    ) => Draw<GachaClaimEquipmentPickupEventResponse>("gachaClaimEquipmentPickupEvent", request, ct);

    public Task<GachaCharacterRollResponse> RollCharacterAsync(
        GachaCharacterRollRequest request,
        CancellationToken ct
    ) => Sell(Draw<GachaCharacterRollResponse>("gameGachaRollCharacter", request, ct), NotEnoughGems);

    /// <summary>
    /// Costs nothing, so it isn't wrapped in Sell as the paid hero roll is.
    /// </summary>
    public Task<GachaCharacterRollResponse> GrantHeroPickUpTutorialRewardAsync(
        GachaTutorialCharacterRewardRequest request,
        CancellationToken ct
    ) => Draw<GachaCharacterRollResponse>("gachaGrantHeroPickUpTutorialReward", request, ct);

    /// <summary>
    /// Uses Post and not Draw, so the cached status of the free box survives the opening of boxes
    /// and tickets from the bag.
    /// </summary>
    public Task<GachaOpenUnknownEquipmentResponse> OpenUnknownEquipmentAsync(
        GachaOpenUnknownEquipmentRequest request,
        CancellationToken ct
    ) => Post<GachaOpenUnknownEquipmentResponse>("gachaOpenUnknownEquipment", request, ct);

    public Task<GachaOpenEquipmentTicketResponse> OpenEquipmentTicketAsync(
        GachaOpenEquipmentTicketRequest request,
        CancellationToken ct
    ) => Post<GachaOpenEquipmentTicketResponse>("gachaOpenEquipmentTicket", request, ct);

    /// <summary>
    /// The caller's token goes only to the cache. The request itself runs with
    /// CancellationToken.None, so a caller who gives up doesn't cancel it. Null is a possible
    /// result.
    /// </summary>
    public Task<GachaDimensionSummonConfigResponse?> GetDimensionSummonConfigAsync(
        bool forceRefresh,
        CancellationToken ct
    ) =>
        _dimensionConfigCache.GetAsync(
            ConfigKey,
            () =>
                PostOrNothing<GachaDimensionSummonConfigResponse>(
                    "gachaGetDimensionSummonConfig",
                    new GachaDimensionSummonConfigRequest { appVersion = Application.Version },
                    CancellationToken.None
                ),
            forceRefresh,
            ct
        );

    public Task<GachaDimensionSummonProgressResponse> GetDimensionSummonProgressAsync(
        bool forceRefresh,
        CancellationToken ct
    ) => Read(_dimensionProgressCache, "gachaGetDimensionSummonProgress", forceRefresh, ct);

    /// <summary>
    /// Null is a possible result, which callers must handle apart from a refusal.
    /// </summary>
    public async Task<GachaDimensionSummonDrawResponse?> DrawDimensionSummonAsync(
        GachaDimensionSummonDrawRequest request,
        CancellationToken ct
    )
    {
        // Writes into the caller's own request, and only when the version is empty; one that is
        // already set is sent as it is.
        if (request.appVersion.Length == 0)
            request.appVersion = Application.Version;
        try
        {
            return await Sell(
                PostOrNothing<GachaDimensionSummonDrawResponse>("gameGachaDrawDimensionSummon", request, ct),
                NotEnoughCurrency
            );
        }
        finally
        {
            // Even without an answer, something may have been drawn.
            InvalidateDimensionProgressCache();
        }
    }

    public void InvalidateDimensionConfigCache() => _dimensionConfigCache.Invalidate();

    public void InvalidateFreeStatusCache() => _freeStatusCache.Invalidate();

    public void InvalidateDimensionProgressCache() => _dimensionProgressCache.Invalidate();

    /// <summary>Forgets the status of the free box, since each draw moves the counters in it.</summary>
    async Task<T> Draw<T>(string function, object request, CancellationToken ct)
        where T : class, new()
    {
        // The status is dropped after the answer and not before, since one that was cached while
        // the draw was under way could still hold the old counters.
        T answer = await Post<T>(function, request, ct);
        InvalidateFreeStatusCache();
        return answer;
    }
}
