using OutGame.Backend;

namespace OutGame.Boot;

/// <summary>The news. They are read at the board.</summary>
public sealed class NoticeListActivePreloadItem : IPreloadItem
{
    public string Name => "UI_Loading_LoadData_Info";
    public bool IsRequired => false;

    public Task RunAsync() =>
        BackendFeatureFlags.UseNoticePreload ? NoticeService.GetActiveAsync(forceRefresh: false) : Task.CompletedTask;
}
