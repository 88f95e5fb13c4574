namespace OutGame.Backend;

/// <summary>Purchases for money. The server asks the store whether one was paid, and gives what was bought.</summary>
public interface IIapBackendClient
{
    Task<IapVerifyPurchaseResponse> VerifyPurchaseAsync(IapVerifyPurchaseRequest request, CancellationToken ct);
    Task<IapRestoreEntitlementsResponse> RestoreEntitlementsAsync(
        IapRestoreEntitlementsRequest? request,
        CancellationToken ct
    );

    /// <summary>One answer serves for the rest of the day.</summary>
    Task<IapPackageCatalogResponse> GetPackageCatalogAsync(
        IapPackageCatalogRequest? request,
        bool forceRefresh,
        CancellationToken ct
    );

    Task<IapLimitedOfferSyncResponse> SyncLimitedPackageOffersAsync(
        IapLimitedOfferSyncRequest? request,
        CancellationToken ct
    );
    Task<IapLimitedOfferActivateResponse> ActivateLimitedPackageOfferAsync(
        IapLimitedOfferActivateRequest? request,
        CancellationToken ct
    );
    Task<IapLimitedOfferEventResponse> RecordLimitedPackageOfferEventAsync(
        IapLimitedOfferEventRequest? request,
        CancellationToken ct
    );
    Task<IapPackagePurchaseAvailabilityResponse> GetPackagePurchaseAvailabilityAsync(
        IapPackagePurchaseAvailabilityRequest? request,
        CancellationToken ct
    );

    /// <summary>Must be called before buying a package that is sold in certain weeks only.</summary>
    Task<PreparePickupPackagePurchaseResponse> PreparePickupPackagePurchaseAsync(
        PreparePickupPackagePurchaseRequest request,
        CancellationToken ct
    );

    Task<IapPreflightResponse> PreflightAsync(CancellationToken ct);

    /// <summary>Prepares an account for tests of the shop. Only developers may call it.</summary>
    Task<DevPrepareCommerceQaResponse> PrepareCommerceQaAsync(
        DevPrepareCommerceQaRequest request,
        CancellationToken ct
    );
    Task<IapShineCrystalTierFirstPurchaseStateResponse> GetShineCrystalTierFirstPurchaseStateAsync(
        CancellationToken ct
    );
    void InvalidatePackageCatalogCache();
}
