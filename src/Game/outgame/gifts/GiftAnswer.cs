using Engine;

/// <summary>
/// The last answer to one question. It serves for a minute, and whoever asks while the server is being asked waits for
/// the same one. What was asked before a gift was taken serves those who wait for it and isn't kept.
/// </summary>
/// <param name="forgetsOnFailure">After a failure nothing is known for a minute. If not, the last answer stays.</param>
sealed class GiftAnswer<T>(bool forgetsOnFailure)
    where T : class
{
    static readonly TimeSpan _lasting = TimeSpan.FromSeconds(60);

    Task<T?>? _question;
    TimeSpan _end;
    string _day = "";
    int _edition;

    /// <summary>The last answer, however old it is.</summary>
    public T? Last { get; private set; }

    static TimeSpan Now => Game.Current.Clock.SinceStart;

    /// <param name="ask">Gives null when there is no answer, and never fails.</param>
    public Task<T?> Get(Func<Task<T?>> ask, bool forceRefresh)
    {
        // At midnight another gift lies there.
        if (!forceRefresh && Now < _end && _day == DailyResetPolicy.DayKey())
            return Task.FromResult(Last);
        return _question is { IsCompleted: false } ? _question : _question = Ask(ask);
    }

    public void Forget()
    {
        _edition++;
        _question = null;
        Last = null;
        _end = default;
    }

    async Task<T?> Ask(Func<Task<T?>> ask)
    {
        int edition = _edition;
        // Midnight may come before the answer, which then tells of the day before.
        string day = DailyResetPolicy.DayKey();
        T? answer = await ask();
        if (edition != _edition)
            return answer;
        if (answer is not null || forgetsOnFailure)
        {
            Last = answer;
            _end = Now + _lasting;
            _day = day;
        }
        return Last;
    }
}
