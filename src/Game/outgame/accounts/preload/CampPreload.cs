using Engine;

namespace OutGame.Boot;

/// <summary>Asks the server beside the game for all that the camp will want. Nobody waits for it.</summary>
public static class CampPreload
{
    public static IReadOnlyList<CampPreloadItem> Items =>
        [
            new OpsProfilePreloadItem(),
            new DailyGiftPreloadItem(),
            new MembershipDailyMailPreloadItem(),
            new ClassicCheckpointCompensationPreloadItem(),
            new NormalStageFirstClearCompensationPreloadItem(),
            new EventEntryRefundRecoveryPreloadItem(),
            new InventorySyncPreloadItem(),
            new CharacterAuthoritySyncPreloadItem(),
            new HeroDictionaryStatePreloadItem(),
            new IAPCatalogPreloadItem(),
            new GachaConfigPreloadItem(),
        ];

    public static void Begin()
    {
        PreloadSessionCache.Instance.Clear();
        foreach (CampPreloadItem item in Items)
            _ = Try(item);
    }

    /// <summary>What doesn't come now, its screen asks for when it is opened.</summary>
    public static async Task Try(IPreloadItem item)
    {
        try
        {
            await item.RunAsync();
        }
        catch (Exception problem)
        {
            Log.Warning($"[TitlePreload] {item.GetType().Name}: {problem.GetType().Name}: {problem.Message}");
        }
    }
}
