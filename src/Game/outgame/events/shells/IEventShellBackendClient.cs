/*
 * Carries the event's server calls for ShellCollectEventService, which maps the answers to its
 * status; the claim and the drop also send an idempotency key.
 */
namespace OutGame.Backend;

/// <summary>The shell event, whose coins foes drop.</summary>
public interface IEventShellBackendClient
{
    Task<EventShellStatusResponse> GetStatusAsync(CancellationToken ct);
    Task<EventShellClaimDailyBonusResponse> ClaimDailyBonusAsync(
        EventShellClaimDailyBonusRequest request,
        CancellationToken ct
    );
    Task<EventShellGrantMonsterDropResponse> GrantMonsterDropAsync(
        EventShellGrantMonsterDropRequest request,
        CancellationToken ct
    );
}
