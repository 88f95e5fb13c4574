using Engine;

namespace OutGame.Backend;

/// <summary>
/// Shows how long a page or the day still lasts. When a page opens or ends, or a new day begins, the server is asked
/// for the new pages.
/// </summary>
sealed class ExchangeTimes(ExchangeCatalogue exchange, Text left)
{
    const double AgainSeconds = 15;

    /// <summary>The change after which the server was asked last.</summary>
    long _askedForMs;
    TimeLeft? _shown;
    double _nextLook,
        _askAgainAt;
    bool _hasFailed;

    /// <returns>True when the pages are to be shown anew.</returns>
    public bool Look(Clock clock, ExchangeShopPageData? page)
    {
        if (!clock.IsRealOver(_nextLook) || !exchange.IsFetched)
            return false;
        _nextLook = clock.RealTime + 1;
        if (page is not null)
            Write(page);
        long change = exchange.NextChangeMs;
        if (DailyResetPolicy.NowUtcMs < change)
            return false;
        bool isNew = change != _askedForMs,
            isRetry = _hasFailed && clock.IsRealOver(_askAgainAt);
        if (isNew || isRetry)
        {
            _askedForMs = change;
            _askAgainAt = clock.RealTime + AgainSeconds;
            _hasFailed = false;
            Ask().Watch("reading the exchange");
        }
        return isNew;
    }

    public void Show(ExchangeShopPageData page)
    {
        _shown = null;
        Write(page);
    }

    async Task Ask() => _hasFailed = !await exchange.Refresh(force: true);

    /// <summary>Writes when an event's page ends. Any other page says when its offers are filled up again.</summary>
    void Write(ExchangeShopPageData page)
    {
        bool isEnding = page is { IsForEvent: true, EffectiveUntilUtcMs: >= 1 };
        var rest = TimeLeft.Until(
            isEnding ? page.EffectiveUntilUtcMs : DailyResetPolicy.NextResetAt(DailyResetPolicy.NowUtcMs, 0)
        );
        if (rest == _shown)
            return;
        _shown = rest;
        if (isEnding)
            rest.Tell(left);
        else
            left.Show("exchange.renewed", rest);
    }
}
