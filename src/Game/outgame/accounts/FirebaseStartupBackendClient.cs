namespace OutGame.Backend;

/// <summary>Asks which badges the camp has to show, before the player sees it.</summary>
public sealed class FirebaseStartupBackendClient(FirebaseHttpClient? http = null) : BackendClient(http)
{
    public Task<StartupBadgeSummaryResponse> GetBadgeSummaryAsync(
        StartupBadgeSummaryRequest request,
        CancellationToken ct
    ) => Post<StartupBadgeSummaryResponse>("startupGetBadgeSummary", request, ct);
}
