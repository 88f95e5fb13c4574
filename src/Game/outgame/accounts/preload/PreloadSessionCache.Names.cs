namespace OutGame.Boot;

/// <summary>Members that nothing in this game calls. They are there for others who build on it.</summary>
public sealed partial class PreloadSessionCache
{
    /// <summary>The first of the <see cref="DailyGifts"/> that isn't for new players only.</summary>
    public DailyService.DailyGiftStatus? DailyGiftStatus =>
        DailyGifts?.Find(static gift => !DailyAttendanceSeasonIds.IsDudiWelcome(gift.seasonId));

    /// <summary>The one of the <see cref="DailyGifts"/> that is for new players.</summary>
    public DailyService.DailyGiftStatus? DailyGiftDudiStatus =>
        DailyGifts?.Find(static gift => DailyAttendanceSeasonIds.IsDudiWelcome(gift.seasonId));

    /// <summary>Whether there is a <see cref="DailyGiftStatus"/>. Null while it isn't decided.</summary>
    public bool? DailyGiftShouldAutoOpen => DailyGifts is null ? null : DailyGiftStatus is not null;

    public void ConsumeDailyGiftStatus()
    {
        if (DailyGiftStatus is { } gift)
            DailyGifts?.Remove(gift);
    }
}
