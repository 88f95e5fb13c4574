namespace OutGame.Boot;

/// <summary>Finds out whether the camp opens the gifts of the day by itself.</summary>
public sealed class DailyGiftPreloadItem : IPreloadItem
{
    public string Name => "UI_Loading_PrepareMailbox_Info";
    public bool IsRequired => false;

    public async Task RunAsync()
    {
        PreloadSessionCache loaded = PreloadSessionCache.Instance;
        loaded.ConsumeDailyGiftStatus();
        loaded.DailyGiftDudiStatus = null;
        List<DailyService.DailyGiftOverviewEntry> seasons = await DailyService.GetDailyGiftOverviewAsync(
            forceRefresh: false
        );
        if (seasons.Count == 0)
            seasons = await DailyService.GetDailyGiftOverviewAsync(forceRefresh: true);
        if (seasons.Count == 0)
        {
            DailyService.DailyGiftStatus usual = await Ask(DailyAttendanceSeasonIds.Normal)
                ?? throw new InvalidOperationException("The gifts of the day could not be read.");
            Decide(usual, usual.HasGift && !DailyAttendanceSeasonIds.IsDudiWelcome(usual.seasonId));
            return;
        }
        DailyService.DailyGiftStatus? first = null;
        foreach (DailyService.DailyGiftOverviewEntry season in seasons.Where(static season => season.HasGift))
            if (DailyAttendanceSeasonIds.IsDudiWelcome(season.seasonId))
                loaded.DailyGiftDudiStatus = await Ask(season.seasonId);
            else if (first is null)
            {
                first = await Ask(season.seasonId)
                    ?? throw new InvalidOperationException($"The gifts of {season.seasonId} could not be read.");
                Decide(first, opens: true);
            }
        if (first is null)
            Decide(null, opens: false);

        void Decide(DailyService.DailyGiftStatus? status, bool opens)
        {
            loaded.DailyGiftStatus = opens ? status : null;
            loaded.DailyGiftShouldAutoOpen = opens;
        }
    }

    static Task<DailyService.DailyGiftStatus?> Ask(string season) =>
        DailyService.GetDailyGiftStatusAsync(season, forceRefresh: false);
}
