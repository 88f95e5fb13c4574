using Engine;
using static DailyService;

/// <summary>
/// The season as a board shows it: what each day brings, which gifts were taken, and which one is today's. What counts
/// as taken, the <see cref="TakenGifts"/> know.
/// </summary>
sealed class ShownSeason(DailyGiftPopup board)
{
    readonly DailyGiftSlot[] _slots = [.. board.daySlots];
    DailyGiftStatus _told = new(),
        _shown = new();

    public string Id => _told.seasonId;

    /// <summary>Whether today's gift can still be taken.</summary>
    public bool HasGift => _shown.HasGift;

    /// <summary>The lantern of today's gift; null once that was taken.</summary>
    public DailyGiftSlot? Today => HasGift ? _slots.ElementAtOrDefault(CurrentDay) : null;

    /// <summary>The index of today's gift, from 0. Once that was taken, the one of tomorrow's.</summary>
    public int CurrentDay => _shown.currentDay;

    /// <summary>Forgets what was shown, and lets the lanterns tell the controller when they are pressed.</summary>
    public void Begin(DailyGiftPopupController controller)
    {
        _told = new();
        for (int i = 0; i < _slots.Length; i++)
            _slots[i].Setup(controller, i);
    }

    /// <param name="told">What the server says.</param>
    public void Show(DailyGiftStatus told)
    {
        if (told.seasonRewards is { } rewards)
        {
            int first = 0;
            foreach (GiftWeek week in board.weeks)
            {
                week.Hang(rewards, first);
                first += week.slots.Length;
            }
        }
        else
            // The answer to a claim may come without both. They are still the same.
            (told.seasonRewards, told.endDate) = (_told.seasonRewards, _told.endDate);
        _told = told;
        Refresh();
    }

    /// <summary>To be called when today's gift counts as taken, or no longer does.</summary>
    public void Refresh()
    {
        _shown = Game.Own<TakenGifts>().AddTo(_told);
        foreach (DailyGiftSlot slot in _slots)
            slot.Refresh(_shown);
        DailyGiftSlot? today = Today;
        // The others would move while a lantern is being lit.
        if (!board.IsInMotion)
            foreach (GiftWeek week in board.weeks)
                week.Lay(today);
        int next = today is null ? CurrentDay : CurrentDay + 1;
        board.Tell(today, SlotOf(next), number: next, GiftDates.Read(_told.endDate));
    }

    /// <summary>The slot of a day. After the last one it is the first; null in a season that is over then.</summary>
    DailyGiftSlot? SlotOf(int day)
    {
        if (day < _told.DayCount && day < _slots.Length)
            return _slots[day];
        return _told.ComesOnce ? null : _slots[0];
    }
}
