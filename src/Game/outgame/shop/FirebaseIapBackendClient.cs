/*
 * Sends the game's purchase calls to the server, each as one Post to a named endpoint with the
 * typed answer handed back. Only the package catalog goes through a cache that belongs to this
 * client; the other calls ask the server each time. Calls whose request may be null send a default
 * one instead, and the two that take no request post null.
 */
namespace OutGame.Backend;

/// <inheritdoc/>
public sealed class FirebaseIapBackendClient(FirebaseHttpClient? http = null) : BackendClient(http), IIapBackendClient
{
    /// <summary>
    /// The flag is read once, when the client is built: with it on, the catalog is kept for 24
    /// hours, otherwise for 5 minutes. Turning it later doesn't change a client that already
    /// exists.
    /// </summary>
    readonly ReadCache<IapPackageCatalogResponse> _packageCatalogCache = new(
        BackendFeatureFlags.UseCatalogCacheFcmInvalidation ? TimeSpan.FromHours(24) : TimeSpan.FromMinutes(5)
    );

    public Task<IapVerifyPurchaseResponse> VerifyPurchaseAsync(
        IapVerifyPurchaseRequest request,
        CancellationToken ct
    ) => Post<IapVerifyPurchaseResponse>("gameIapVerifyPurchase", request, ct);

    public Task<IapRestoreEntitlementsResponse> RestoreEntitlementsAsync(
        IapRestoreEntitlementsRequest? request,
        CancellationToken ct
    ) => Post<IapRestoreEntitlementsResponse>("iapRestoreEntitlements", request ?? new(), ct);

    public Task<IapPackageCatalogResponse> GetPackageCatalogAsync(
        IapPackageCatalogRequest? request,
        bool forceRefresh,
        CancellationToken ct
    )
    {
        // This must come before the key is built, since the key reads the request's fields. A null
        // request therefore shares its key with a default one.
        request ??= new();
        // Channel, version and platform alone tell catalogs apart, so a new request field that
        // changes the answer must join the key. The caller's token goes to the cache and not to
        // the Post, so a caller who gives up doesn't cancel the request itself.
        return _packageCatalogCache.GetAsync(
            $"{request.releaseChannel}|{request.appVersion}|{request.platform}",
            () => Post<IapPackageCatalogResponse>("gameIapGetPackageCatalog", request, CancellationToken.None),
            forceRefresh,
            ct
        );
    }

    public Task<IapLimitedOfferSyncResponse> SyncLimitedPackageOffersAsync(
        IapLimitedOfferSyncRequest? request,
        CancellationToken ct
    ) => Post<IapLimitedOfferSyncResponse>("iapSyncLimitedPackageOffers", request ?? new(), ct);

    public Task<IapLimitedOfferActivateResponse> ActivateLimitedPackageOfferAsync(
        IapLimitedOfferActivateRequest? request,
        CancellationToken ct
    ) => Post<IapLimitedOfferActivateResponse>("iapActivateLimitedPackageOffer", request ?? new(), ct);

    public Task<IapLimitedOfferEventResponse> RecordLimitedPackageOfferEventAsync(
        IapLimitedOfferEventRequest? request,
        CancellationToken ct
    ) => Post<IapLimitedOfferEventResponse>("iapRecordLimitedPackageOfferEvent", request ?? new(), ct);

    public Task<IapPackagePurchaseAvailabilityResponse> GetPackagePurchaseAvailabilityAsync(
        IapPackagePurchaseAvailabilityRequest? request,
        CancellationToken ct
    ) => Post<IapPackagePurchaseAvailabilityResponse>("gameIapGetPackagePurchaseAvailability", request ?? new(), ct);

    public Task<PreparePickupPackagePurchaseResponse> PreparePickupPackagePurchaseAsync(
        PreparePickupPackagePurchaseRequest request,
        CancellationToken ct
    ) => Post<PreparePickupPackagePurchaseResponse>("iapPreparePickupPackagePurchase", request, ct);

    public Task<IapPreflightResponse> PreflightAsync(CancellationToken ct) =>
        Post<IapPreflightResponse>("iapPreflight", null, ct);

    public Task<IapShineCrystalTierFirstPurchaseStateResponse> GetShineCrystalTierFirstPurchaseStateAsync(
        CancellationToken ct
    ) => Post<IapShineCrystalTierFirstPurchaseStateResponse>("iapGetShineCrystalTierFirstPurchaseState", null, ct);

    public Task<DevPrepareCommerceQaResponse> PrepareCommerceQaAsync(
        DevPrepareCommerceQaRequest request,
        CancellationToken ct
    ) => Post<DevPrepareCommerceQaResponse>("devPrepareCommerceQa", request, ct);

    /// <summary>
    /// The key names no account, so a change of account doesn't alter it.
    /// </summary>
    public void InvalidatePackageCatalogCache() => _packageCatalogCache.Invalidate();
}
