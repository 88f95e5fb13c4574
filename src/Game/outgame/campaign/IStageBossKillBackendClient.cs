namespace OutGame.Backend;

/// <summary>How often each boss of the campaign was defeated, which unlocks blessings.</summary>
public interface IStageBossKillBackendClient
{
    Task<StageBossKillResponse> GetCountsAsync(CancellationToken ct);
    Task<StageBossKillResponse> RecordAsync(string runId, CancellationToken ct);
}
