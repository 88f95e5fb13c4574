namespace OutGame.Boot;

/// <summary>Finds out which daily gifts the camp opens by itself.</summary>
public sealed class DailyGiftPreloadItem : CampPreloadItem
{
    public override async Task RunAsync()
    {
        PreloadSessionCache loaded = PreloadSessionCache.Instance;
        loaded.DailyGifts = null;
        List<DailyService.DailyGiftOverviewEntry> seasons = await DailyService.GetDailyGiftOverviewAsync(
            forceRefresh: false
        );
        if (seasons.Count == 0)
            seasons = await DailyService.GetDailyGiftOverviewAsync(forceRefresh: true);
        List<DailyService.DailyGiftStatus> gifts = [];
        // The overview would do, but whoever opens or takes a gift asks for its season, and finds the answer there.
        foreach (DailyService.DailyGiftOverviewEntry season in seasons.Where(static season => season.HasGift))
            gifts.Add(await Ask(season.seasonId) ?? season);
        if (seasons.Count == 0)
            gifts.Add(
                await Ask(DailyAttendanceSeasonIds.Normal)
                    ?? throw new InvalidOperationException("The gifts of the day could not be read.")
            );
        loaded.DailyGifts = gifts.FindAll(static gift => gift.HasGift);
    }

    static Task<DailyService.DailyGiftStatus?> Ask(string season) =>
        DailyService.GetDailyGiftStatusAsync(season, forceRefresh: false);
}
