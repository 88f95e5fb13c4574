namespace OutGame.Backend;

/// <summary>Asks the server for the seasons of the raid, and reports the player's fights.</summary>
public interface IBorderBlockadeBackendClient
{
    /// <summary>Null when the server gives no usable answer, which must not keep the player out of the camp.</summary>
    Task<BorderBlockadeGetActiveEventsResponse?> GetActiveEventsAsync(
        BorderBlockadeGetActiveEventsRequest? request,
        CancellationToken ct
    );

    Task<BorderBlockadeClaimDailyBonusResponse> ClaimDailyBonusAsync(
        BorderBlockadeClaimDailyBonusRequest request,
        CancellationToken ct
    );
    Task<BorderBlockadeClaimParticipationBonusResponse> ClaimParticipationBonusAsync(
        BorderBlockadeClaimParticipationBonusRequest request,
        CancellationToken ct
    );
    Task<BorderBlockadeBeginRunResponse> BeginRunAsync(BorderBlockadeBeginRunRequest request, CancellationToken ct);
    Task<BorderBlockadeSubmitRunResponse> SubmitRunAsync(BorderBlockadeSubmitRunRequest request, CancellationToken ct);
}
