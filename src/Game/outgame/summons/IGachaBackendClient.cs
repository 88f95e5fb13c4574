namespace OutGame.Backend;

/// <summary>Everything that is drawn by chance.</summary>
public interface IGachaBackendClient
{
    /// <summary>One answer serves for a minute, or until something is drawn.</summary>
    Task<GachaFreeStatusResponse> GetFreeStatusAsync(bool forceRefresh, CancellationToken ct);

    Task<GachaRollResponse> RollAsync(GachaRollRequest request, CancellationToken ct);
    Task<GachaClaimEquipmentPickupEventResponse> ClaimEquipmentPickupEventAsync(
        GachaClaimEquipmentPickupEventRequest request,
        CancellationToken ct
    );
    Task<GachaCharacterRollResponse> RollCharacterAsync(GachaCharacterRollRequest request, CancellationToken ct);
    Task<GachaCharacterRollResponse> GrantHeroPickUpTutorialRewardAsync(
        GachaTutorialCharacterRewardRequest request,
        CancellationToken ct
    );
    Task<GachaOpenUnknownEquipmentResponse> OpenUnknownEquipmentAsync(
        GachaOpenUnknownEquipmentRequest request,
        CancellationToken ct
    );
    Task<GachaOpenEquipmentTicketResponse> OpenEquipmentTicketAsync(
        GachaOpenEquipmentTicketRequest request,
        CancellationToken ct
    );

    /// <summary>Null when the server refuses. One answer serves for five minutes.</summary>
    Task<GachaDimensionSummonConfigResponse?> GetDimensionSummonConfigAsync(bool forceRefresh, CancellationToken ct);

    /// <summary>One answer serves for a minute, or until something is drawn.</summary>
    Task<GachaDimensionSummonProgressResponse> GetDimensionSummonProgressAsync(bool forceRefresh, CancellationToken ct);

    /// <summary>
    /// Null when the server refuses the call as such. For a draw that can't be paid, the answer has the reason.
    /// </summary>
    Task<GachaDimensionSummonDrawResponse?> DrawDimensionSummonAsync(
        GachaDimensionSummonDrawRequest request,
        CancellationToken ct
    );

    /// <summary>
    /// The boards of prizes as they were told last, however long ago. Null when there may be other ones by now, and for
    /// a client that keeps nothing.
    /// </summary>
    GachaDimensionSummonConfigResponse? KnownDimensionConfig
    {
        get => null;
        set { }
    }

    void InvalidateDimensionConfigCache();
    void InvalidateFreeStatusCache();
    void InvalidateDimensionProgressCache();
}
