namespace OutGame.Backend;

/// <summary>
/// Events that only the server knows. What they give is in the inventory before the caller gets the answer. An answer
/// for an account that no longer plays ends as cancelled.
/// </summary>
public interface IGenericEventBackendClient
{
    /// <summary>One answer serves until the day, the account or an event's games begin anew.</summary>
    Task<GenericEventResponse> GetActiveEventsAsync(CancellationToken ct, bool forceRefresh);

    void InvalidateActiveEventsCache();

    Task<GenericEventResponse> ClaimRewardAsync(GenericEventRequest request, CancellationToken ct);
    Task<GenericEventResponse> BeginRunAsync(GenericEventRequest request, CancellationToken ct);
    Task<GenericEventResponse> SettleRunAsync(GenericEventRequest request, CancellationToken ct);
}
