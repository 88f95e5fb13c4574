using static DailyService;

/// <summary>
/// The season as a board shows it: what each day brings, which gifts were taken, and which one is today's. A gift
/// counts as taken from the player's tap on, so the board may be ahead of the server.
/// </summary>
sealed class ShownSeason(DailyGiftPopup board)
{
    readonly DailyGiftSlot[] _slots = [.. board.daySlots];
    DailyGiftStatus _status = new();

    public string Id => _status.seasonId;

    /// <summary>Whether today's gift can still be taken.</summary>
    public bool HasGift => _status.HasGift;

    /// <summary>The lantern of today's gift; null once that was taken.</summary>
    public DailyGiftSlot? Today => HasGift ? _slots.ElementAtOrDefault(_status.currentDay) : null;

    /// <summary>
    /// The index of today's gift, from 0. After that was taken, the next <see cref="Show"/> moves on to tomorrow's.
    /// </summary>
    public int CurrentDay => _status.currentDay;

    /// <summary>Forgets what was shown, and lets the lanterns tell the controller when they are pressed.</summary>
    public void Begin(DailyGiftPopupController controller)
    {
        _status = new();
        for (int i = 0; i < _slots.Length; i++)
            _slots[i].Setup(controller, i);
    }

    /// <param name="isClaiming">Whether today's gift is being claimed right now.</param>
    public void Show(DailyGiftStatus status, bool isClaiming)
    {
        if (status.seasonRewards is { } rewards)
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
            (status.seasonRewards, status.endDate) = (_status.seasonRewards, _status.endDate);
        _status = CountWaitingClaim(status, isClaiming);
        Refresh();
    }

    /// <summary>Counts today's gift as taken. The caller lights its lantern.</summary>
    public void MarkTaken() => _status.canClaimToday = false;

    /// <summary>Shows what became of a claim if the server doesn't tell how the season stands now.</summary>
    /// <param name="isRefused">Whether the gift can still be taken.</param>
    public void ShowOutcome(int day, bool isRefused)
    {
        _status.canClaimToday = isRefused;
        if (!isRefused && !_status.claimedIndices.Contains(day))
        {
            _status.claimedIndices.Add(day);
            _status.currentDay = day + 1;
        }
        Refresh();
    }

    /// <summary>Tells what there is today and tomorrow.</summary>
    /// <param name="today">Null when today's gift was taken.</param>
    /// <param name="next">The index of tomorrow's gift.</param>
    public void Tell(DailyGiftSlot? today, int next) =>
        board.Tell(today, SlotOf(next), number: next, GiftDates.Read(_status.endDate));

    void Refresh()
    {
        foreach (DailyGiftSlot slot in _slots)
            slot.Refresh(_status);
        if (board.IsInMotion)
            return;
        DailyGiftSlot? today = Today;
        foreach (GiftWeek week in board.weeks)
            week.Lay(today);
        Tell(today, today is null ? CurrentDay : CurrentDay + 1);
    }

    /// <summary>The slot of a day. After the last one it is the first; null in a season that is over then.</summary>
    DailyGiftSlot? SlotOf(int day)
    {
        if (day < _status.DayCount && day < _slots.Length)
            return _slots[day];
        return _status.ComesOnce ? null : _slots[0];
    }
}
