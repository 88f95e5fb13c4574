/*
 * Fills the shared cache with the seasons whose gift can be taken now. An empty overview is asked
 * for again by force, and then the normal season's status stands in for it.
 */
namespace OutGame.Boot;

/// <summary>Finds out which daily gifts the camp opens by itself.</summary>
public sealed class DailyGiftPreloadItem : CampPreloadItem
{
    public override async Task RunAsync()
    {
        PreloadSessionCache loaded = PreloadSessionCache.Instance;
        // Stays null if a read below throws, whereas an empty list says that no gift is waiting.
        loaded.DailyGifts = null;
        List<DailyService.DailyGiftOverviewEntry> seasons = await DailyService.GetDailyGiftOverviewAsync(
            forceRefresh: false
        );
        if (seasons.Count == 0)
            seasons = await DailyService.GetDailyGiftOverviewAsync(forceRefresh: true);
        List<DailyService.DailyGiftStatus> gifts = [.. seasons];
        if (gifts.Count == 0)
            gifts.Add(
                await DailyService.GetDailyGiftStatusAsync(DailyAttendanceSeasonIds.Normal, forceRefresh: false)
                    ?? throw new InvalidOperationException("The gifts of the day could not be read.")
            );
        loaded.DailyGifts = gifts.FindAll(static gift => gift.HasGift);
    }
}
