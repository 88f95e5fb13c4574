namespace OutGame.Backend;

/// <summary>Which bosses of the campaign were defeated, and how often: that unlocks blessings.</summary>
public interface IStageBossKillBackendClient
{
    Task<StageBossKillResponse> GetCountsAsync(CancellationToken ct);
    Task<StageBossKillResponse> RecordAsync(string runId, CancellationToken ct);
}
