using OutGame.Auth;

namespace OutGame.Backend;

/// <summary>
/// Events that the server defines. What they give is in the inventory before the caller gets the answer. If another
/// account is signed in by then, the call ends as cancelled.
/// </summary>
public interface IGenericEventBackendClient : IForgetsAnswers
{
    /// <summary>
    /// The answer is cached until the day or the account changes, or a new round of an event's mini-game begins.
    /// </summary>
    Task<GenericEventResponse> GetActiveEventsAsync(CancellationToken ct, bool forceRefresh);

    void InvalidateActiveEventsCache();

    void IForgetsAnswers.ForgetAnswers() => InvalidateActiveEventsCache();

    Task<GenericEventResponse> ClaimRewardAsync(GenericEventRequest request, CancellationToken ct);
    Task<GenericEventResponse> BeginRunAsync(GenericEventRequest request, CancellationToken ct);
    Task<GenericEventResponse> SettleRunAsync(GenericEventRequest request, CancellationToken ct);
}
