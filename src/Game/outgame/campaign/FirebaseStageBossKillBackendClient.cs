/*
 * Reads the counts of boss kills from the server and records a kill by the id of its run, with
 * both calls giving the same response type.
 */
namespace OutGame.Backend;

/// <inheritdoc/>
public sealed class FirebaseStageBossKillBackendClient(FirebaseHttpClient? http = null)
    : BackendClient(http),
        IStageBossKillBackendClient
{
    public Task<StageBossKillResponse> GetCountsAsync(CancellationToken ct) =>
        Post<StageBossKillResponse>("gameStageBossKillGetCounts", null, ct);

    public Task<StageBossKillResponse> RecordAsync(string runId, CancellationToken ct) =>
        Post<StageBossKillResponse>("gameStageBossKillRecord", new StageBossKillRequest { runId = runId }, ct);
}
