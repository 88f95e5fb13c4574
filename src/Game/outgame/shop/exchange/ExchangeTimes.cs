using Engine;

namespace OutGame.Backend;

/// <summary>Counts down what is left of a page or of the day. When a page opens or ends, or the day does, the server is asked once.</summary>
sealed class ExchangeTimes(ExchangeCatalogue exchange, Text left)
{
    const long MinuteMs = 60_000, HourMs = 60 * MinuteMs;
    const double AgainSeconds = 15;

    long _askedForMs, _shownMinutes = -1;
    double _nextLook, _askAgainAt;
    bool _hasFailed;

    /// <returns>True when the pages are to be shown anew.</returns>
    public bool Look(Clock clock, ExchangeShopPageData? page)
    {
        if (!clock.IsRealOver(_nextLook) || !exchange.IsFetched) return false;
        _nextLook = clock.RealTime + 1;
        if (page is not null) Write(page);
        long now = DailyResetPolicy.NowUtcMs;
        if (exchange.NextChangeMs is not (> 0 and var change) || now < change) return false;
        bool isNew = change != _askedForMs;
        // Once more only after a failure.
        if (isNew || _hasFailed && clock.IsRealOver(_askAgainAt))
        {
            (_askedForMs, _askAgainAt, _hasFailed) = (change, clock.RealTime + AgainSeconds, false);
            Ask().Watch("reading the exchange");
        }
        return isNew;
    }

    public void Show(ExchangeShopPageData page)
    {
        _shownMinutes = -1;
        Write(page);
    }

    async Task Ask() => _hasFailed = !await exchange.Refresh(force: true);

    /// <summary>An event says when it ends; what is always there, when it is filled up again.</summary>
    void Write(ExchangeShopPageData page)
    {
        long now = DailyResetPolicy.NowUtcMs;
        bool isEnding = page is { IsForEvent: true, EffectiveUntilUtcMs: >= 1 };
        long rest = (isEnding ? page.EffectiveUntilUtcMs : DailyResetPolicy.NextResetAt(now, 0)) - now, minutes = Math.Max(1, rest / MinuteMs);
        if (minutes == _shownMinutes) return;
        _shownMinutes = minutes;
        (long days, long hours) = (rest / DailyResetPolicy.DayMs, rest / HourMs);
        if (!isEnding) left.Show(hours > 0 ? "exchange.renewed_hours" : "exchange.renewed", hours, minutes % 60);
        else if (rest <= 0) left.Show("UI_Ended_Name");
        else if (days > 0) left.Show("UI_TimeLeftDaysHours_Info", days, hours % 24);
        else left.Show(hours > 0 ? "exchange.ends_hours" : "exchange.ends", hours, minutes % 60);
    }
}
