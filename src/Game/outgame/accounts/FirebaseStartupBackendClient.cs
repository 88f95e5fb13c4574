namespace OutGame.Backend;

/// <summary>Asks for what the camp must know before it is seen.</summary>
public sealed class FirebaseStartupBackendClient(FirebaseHttpClient? http = null) : BackendClient(http)
{
    public Task<StartupBadgeSummaryResponse> GetBadgeSummaryAsync(
        StartupBadgeSummaryRequest request,
        CancellationToken ct
    ) => Post<StartupBadgeSummaryResponse>("startupGetBadgeSummary", request, ct);
}
