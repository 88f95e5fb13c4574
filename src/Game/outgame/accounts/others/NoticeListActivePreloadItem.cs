using OutGame.Backend;

namespace OutGame.Boot;

/// <summary>
/// For others who build on the game: reads the news. This release leaves that to the board, so
/// <see cref="CampPreload"/> doesn't begin it.
/// </summary>
public sealed class NoticeListActivePreloadItem : IPreloadItem
{
    public string Name => "UI_Loading_LoadData_Info";
    public bool IsRequired => false;

    public Task RunAsync() =>
        BackendFeatureFlags.UseNoticePreload ? NoticeService.GetActiveAsync(forceRefresh: false) : Task.CompletedTask;
}
