/*
 * Sends the calls of the event shells through the inherited Post, each under its own function name
 * and with the type its answer is read as. The app's version goes into each request here, so
 * callers needn't fill it in.
 */
using Engine;

namespace OutGame.Backend;

/// <inheritdoc/>
public sealed class FirebaseEventShellBackendClient(FirebaseHttpClient? http = null)
    : BackendClient(http),
        IEventShellBackendClient
{
    public Task<EventShellStatusResponse> GetStatusAsync(CancellationToken ct) =>
        Post<EventShellStatusResponse>(
            "eventShellGetStatus",
            new EventShellStatusRequest { appVersion = Application.Version },
            ct
        );

    public Task<EventShellClaimDailyBonusResponse> ClaimDailyBonusAsync(
        EventShellClaimDailyBonusRequest request,
        CancellationToken ct
    )
    {
        // Replaces whatever version the caller had put there.
        request.appVersion = Application.Version;
        return Post<EventShellClaimDailyBonusResponse>("eventShellClaimDailyBonus", request, ct);
    }

    public Task<EventShellGrantMonsterDropResponse> GrantMonsterDropAsync(
        EventShellGrantMonsterDropRequest request,
        CancellationToken ct
    )
    {
        // Has to come before Post, which takes the request as it stands.
        request.appVersion = Application.Version;
        return Post<EventShellGrantMonsterDropResponse>("eventShellGrantMonsterDrop", request, ct);
    }
}
