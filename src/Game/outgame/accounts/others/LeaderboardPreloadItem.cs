using OutGame.Backend;

namespace OutGame.Boot;

/// <summary>
/// For others who build on the game: sends the scores and reads the rankings. This release leaves both to the camp and
/// to the rankings' own page, so <see cref="CampPreload"/> doesn't begin it.
/// </summary>
public sealed class LeaderboardPreloadItem : IPreloadItem
{
    public string Name => "UI_Loading_LoadData_Info";
    public bool IsRequired => false;

    public async Task RunAsync()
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
