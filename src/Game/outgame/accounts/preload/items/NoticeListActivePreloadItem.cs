using OutGame.Backend;

namespace OutGame.Boot;

/// <summary>Reads the news. A release can leave that to the board.</summary>
public sealed class NoticeListActivePreloadItem : CampPreloadItem
{
    public override string Name => "UI_Loading_LoadData_Info";

    public override Task RunAsync() =>
        BackendFeatureFlags.UseNoticePreload ? NoticeService.GetActiveAsync(forceRefresh: false) : Task.CompletedTask;
}
