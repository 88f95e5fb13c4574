namespace OutGame.Backend;

/// <summary>
/// Passes that grow with play. Some answers are handed over as raw text, which <see cref="PassAnswers"/> reads.
/// </summary>
public sealed class FirebasePassBackendClient(FirebaseHttpClient? http = null) : BackendClient(http)
{
    const string ClaimAll = "gamePassClaimAll";

    public static FirebasePassBackendClient Instance => BackendClients.Pass;

    public static void SetInstanceForTests(FirebasePassBackendClient? client) => BackendClients.Set(client);

    public Task<string> GetListRawAsync(PassListRequest request, CancellationToken ct) =>
        Http.PostRawAsync("gamePassGetList", request, ct);

    public Task<string> GetDetailRawAsync(PassDetailRequest request, CancellationToken ct) =>
        Http.PostRawAsync("gamePassGetDetail", request, ct);

    public Task<PassClaimResponse> ClaimRewardAsync(PassClaimRequest request, CancellationToken ct) =>
        Post<PassClaimResponse>("gamePassClaimReward", request, ct);

    public Task<PassClaimAllResponse> ClaimAllAsync(PassClaimAllRequest request, CancellationToken ct) =>
        Post<PassClaimAllResponse>(ClaimAll, request, ct);

    public Task<string> ClaimAllRawAsync(PassClaimAllRequest request, CancellationToken ct) =>
        Http.PostRawAsync(ClaimAll, request, ct);

    public Task<PassAddExpResponse> AddExpAsync(PassAddExpRequest request, CancellationToken ct) =>
        Post<PassAddExpResponse>("passAddExp", request, ct);
}
