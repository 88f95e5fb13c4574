using Engine;
using static DailyService;

/// <summary>
/// The week of today's gift, over another screen. A tap on it opens the board; without an answer it isn't there.
/// </summary>
public sealed class GiftsAbove : Component
{
    public required GiftWeek week;
    public required Button open;

    protected override void Created() =>
        open.Authored += static () => PopupCanvasManager.Instance.OpenZerizDailyGiftForReview();

    protected override void Enabled()
    {
        Taken += Refresh;
        week.Object.IsOn = false;
        Refresh();
    }

    protected override void Disabled() => Taken -= Refresh;

    void Refresh() => Read().Watch("reading the gifts");

    async Task Read()
    {
        DailyGiftStatus? told = await GetDailyGiftStatusAsync(DailyAttendanceSeasonIds.Normal, forceRefresh: false);
        if (told?.seasonRewards is not { } rewards || !IsActive)
            return;
        DailyGiftStatus status = CountWaitingClaim(told);
        // After today's gift it is still that of its own week.
        int shown = Math.Clamp(status.HasGift ? status.currentDay : status.currentDay - 1, 0, status.DayCount - 1),
            days = week.slots.Length,
            first = shown / days * days;
        for (int i = 0; i < days; i++)
        {
            week.slots[i].Setup(controller: null, first + i);
            if (first + i < rewards.Count)
                week.slots[i].RefreshRewardDisplay(rewards[first + i]);
            week.slots[i].Refresh(status);
        }
        week.Lay(status.HasGift ? week.slots[status.currentDay - first] : null);
        week.Object.IsOn = true;
    }
}
