using Engine;
using static DailyService;

/// <summary>
/// Shows the lanterns of the present week on another screen. A tap opens the board. Nothing is seen until the server
/// has answered.
/// </summary>
public sealed class GiftsAbove : Component
{
    public required GiftWeek week;
    public required Button open;

    /// <summary>The day whose gift is shown.</summary>
    string _day = "";

    static TakenGifts Taken => Game.Own<TakenGifts>();

    protected override void Created() =>
        open.Authored += static () => PopupCanvasManager.Instance.OpenZerizDailyGiftForReview();

    protected override void Enabled()
    {
        Taken.Changed += Refresh;
        week.Object.IsOn = false;
        Refresh();
    }

    protected override void Disabled() => Taken.Changed -= Refresh;

    protected override void Update()
    {
        if (_day != EventToday.Key)
            Refresh();
    }

    void Refresh()
    {
        _day = EventToday.Key;
        Read().Watch("reading the gifts");
    }

    async Task Read()
    {
        DailyGiftStatus? told = await GetDailyGiftStatusAsync(DailyAttendanceSeasonIds.Normal, forceRefresh: false);
        if (told?.seasonRewards is not { } rewards || !IsActive)
            return;
        DailyGiftStatus status = Taken.AddTo(told);
        // Once today's gift is taken, the next one may belong to next week, which isn't shown yet.
        int shown = Math.Clamp(status.HasGift ? status.currentDay : status.currentDay - 1, 0, status.DayCount - 1),
            days = week.slots.Length,
            first = shown / days * days;
        week.Hang(rewards, first);
        for (int i = 0; i < days; i++)
        {
            week.slots[i].Setup(controller: null, first + i);
            week.slots[i].Refresh(status);
        }
        week.Lay(status.HasGift ? week.slots[status.currentDay - first] : null);
    }
}
