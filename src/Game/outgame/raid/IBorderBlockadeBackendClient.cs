namespace OutGame.Backend;

/// <summary>Raids: which there are, and how the player has fared.</summary>
public interface IBorderBlockadeBackendClient
{
    /// <summary>Null when the server has no usable answer. The camp is entered all the same.</summary>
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
