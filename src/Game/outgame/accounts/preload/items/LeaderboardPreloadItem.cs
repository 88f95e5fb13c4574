using OutGame.Backend;

namespace OutGame.Boot;

/// <summary>
/// Sends the scores and reads the rankings. A release can leave both to the camp and to the rankings' own page.
/// </summary>
public sealed class LeaderboardPreloadItem : CampPreloadItem
{
    public override string Name => "UI_Loading_LoadData_Info";

    public override async Task RunAsync()
    {
        if (BackendFeatureFlags.UseLeaderboardRefreshOnly)
            return;
        await LeaderboardService.SubmitAllScoresAsync();
        await Task.WhenAll(
            LeaderboardService.AllCategories.Select(static category =>
                LeaderboardService.Instance.GetAsync(
                    category,
                    null,
                    forceRefresh: true,
                    LeaderboardService.DefaultContextRadius,
                    CancellationToken.None
                )
            )
        );
    }
}
