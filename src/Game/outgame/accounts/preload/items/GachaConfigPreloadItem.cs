using OutGame.Auth;
using OutGame.Backend;

namespace OutGame.Boot;

/// <summary>The boards of prizes in the shop.</summary>
public sealed class GachaConfigPreloadItem : IPreloadItem
{
    public string Name => "UI_Loading_LoadData_Info";
    public bool IsRequired => false;

    public async Task RunAsync()
    {
        int account = AccountScopedCacheCoordinator.CurrentGeneration;
        GachaDimensionSummonConfigResponse? told = await BackendClients.Gacha.GetDimensionSummonConfigAsync(forceRefresh: false, CancellationToken.None);
        if (told is { banners.Count: > 0 } && account == AccountScopedCacheCoordinator.CurrentGeneration) PreloadSessionCache.Instance.GachaDimensionConfig = told;
    }
}
