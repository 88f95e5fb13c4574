/*
 * Sends each request of the hero codex through the inherited Post under its own endpoint name, and
 * hands on the task, so a failed call shows where that is awaited.
 */
namespace OutGame.Backend;

/// <inheritdoc/>
public sealed class FirebaseHeroDictionaryBackendClient(FirebaseHttpClient? http = null)
    : BackendClient(http),
        IHeroDictionaryBackendClient
{
    public Task<HeroDictionaryStateResponse> GetStateAsync(CancellationToken ct) =>
        Post<HeroDictionaryStateResponse>("heroDictionaryGetState", new HeroDictionaryStateRequest(), ct);

    public Task<HeroDictionaryClaimResponse> ClaimRewardAsync(
        HeroDictionaryClaimRequest request,
        CancellationToken ct
    ) => Post<HeroDictionaryClaimResponse>("heroDictionaryClaimReward", request, ct);
}
