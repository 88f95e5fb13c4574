using OutGame.Boot;
using static DailyService;

/// <summary>Members that nothing in this game calls. They are there for others who build on it.</summary>
public sealed partial class DailyGiftPopupController
{
    public bool IsWelcomeAttendance => DailyAttendanceSeasonIds.IsDudiWelcome(boundSeasonId);

    /// <summary>Opens the board with Dudi's gifts, if there is something to take.</summary>
    /// <returns>Whether it is open now.</returns>
    public async Task<bool> TryAutoOpenWelcomePopupAsync(bool allowServerFallback)
    {
        DailyGiftStatus? status = PreloadSessionCache.Instance.DailyGiftDudiStatus;
        if (status is null && allowServerFallback)
            status = await GetDailyGiftStatusAsync(DailyAttendanceSeasonIds.DudiWelcome, forceRefresh: true);
        return status is not null && IsAlive && OpenFromPreloadedStatus(status);
    }
}
