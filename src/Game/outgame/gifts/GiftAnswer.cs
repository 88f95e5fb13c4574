using Engine;

/// <summary>
/// Remembers the server's last answer to one question for a minute. Callers that ask while the server is already being
/// asked share the same request. If <see cref="Forget"/> is called meanwhile, its answer still reaches them, but it
/// isn't remembered.
/// </summary>
/// <param name="forgetsOnFailure">
/// Whether a failed request counts as "nothing is known" for a minute. Otherwise the last answer stays.
/// </param>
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

    /// <param name="ask">Gives null when there is no answer.</param>
    public Task<T?> Get(Func<Task<T?>> ask, bool forceRefresh)
    {
        // With a new day there is a new gift.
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
        // Read before asking: if midnight comes before the answer, it still tells of the old day.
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
