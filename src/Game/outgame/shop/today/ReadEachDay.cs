using Engine;
using OutGame.Auth;

namespace OutGame.Backend;

/// <summary>
/// Keeps something that changes each day up to date: asks the server when a new day has begun, and again after a pause
/// if there was no answer.
/// </summary>
/// <param name="firstHour">The hour in Korea at which its day begins.</param>
/// <param name="ask">Asks the server. Null when there was no answer.</param>
/// <param name="take">Gets each answer that is still true.</param>
sealed class ReadEachDay<T>(int firstHour, Func<Task<T?>> ask, Action<T> take)
    where T : class
{
    static readonly IReadOnlyList<float> _pausesSeconds = [5, 15, 60];

    /// <summary>Keeps nothing for later, but asks again when something changes while an answer is on its way.</summary>
    readonly ReadCache<T?> _answers = new(TimeSpan.Zero);
    Task? _reading;
    int _failures;
    long _dayEndsMs;
    double _nextLook;

    public Task Read() => _reading is { IsCompleted: false } ? _reading : _reading = ReadNow();

    /// <summary>Reads how things stand after all that has happened until now.</summary>
    public Task ReadAnew()
    {
        Expire();
        return Read();
    }

    /// <summary>Something has changed, so an answer that is on its way doesn't count: it is asked again.</summary>
    public void Expire() => _answers.Expire();

    /// <summary>Asks anew with the next look, since what is known belongs to another account.</summary>
    public void Forget()
    {
        Expire();
        _dayEndsMs = 0;
        _failures = 0;
        _nextLook = 0;
    }

    /// <summary>Called in each step. Nothing is asked before the first <see cref="Read"/>.</summary>
    public void Look(Clock clock)
    {
        if (!clock.IsRealOver(_nextLook))
            return;
        _nextLook = clock.RealTime + 1;
        if (
            DailyResetPolicy.NowUtcMs >= _dayEndsMs
            && _reading is { IsCompleted: true }
            && AuthRuntimeContext.Uid.Length > 0
        )
            Read().Watch("asking what is open today");
    }

    async Task ReadNow()
    {
        bool isRead = false;
        double asked = Game.Current.Clock.RealTime;
        try
        {
            isRead = await TryTake();
        }
        finally
        {
            _failures = isRead ? 0 : _failures + 1;
            // Counted only now, since the answer has set the clock to the server's time. But it may tell of the day on
            // which it was asked for. Without an answer the day counts as over, so that the server is asked again.
            long sinceMs = (long)((Game.Current.Clock.RealTime - asked) * 1000);
            _dayEndsMs = isRead ? DailyResetPolicy.NextResetAt(DailyResetPolicy.NowUtcMs - sinceMs, firstHour) : 0;
            if (!isRead)
                _nextLook = Game.Current.Clock.RealTime + _pausesSeconds[Math.Min(_failures, _pausesSeconds.Count) - 1];
        }
    }

    /// <returns>False when there was no answer.</returns>
    async Task<bool> TryTake()
    {
        if (await _answers.GetAsync(ask, forceRefresh: false, CancellationToken.None) is not { } told)
            return false;
        take(told);
        return true;
    }
}
