namespace OutGame.Backend;

/// <summary>Tells the server of the permanent upgrades that a player buys, and reads them.</summary>
public sealed class FirebaseAstraBackendClient(FirebaseHttpClient? http = null) : BackendClient(http)
{
    public static FirebaseAstraBackendClient Instance => BackendClients.Astra;

    public static void SetInstanceForTests(FirebaseAstraBackendClient? client) => BackendClients.Set(client);

    public Task<AstraUpgradeStatResponse> UpgradeStatAsync(AstraUpgradeStatRequest request, CancellationToken ct) =>
        Post<AstraUpgradeStatResponse>("gameAstraUpgradeStat", request, ct);

    public Task<AstraGetStateResponse> GetStateAsync(CancellationToken ct) =>
        Post<AstraGetStateResponse>("gameAstraGetState", null, ct);
}
