namespace Server;

/// <summary>
/// Shares the server fairly between accounts. Each account has a line of its own, from which a few requests are handled
/// at the same time. It may use a twentieth of the server's time, and half a second in advance. An account that has
/// used more gets only one answer at a time, with pauses in between, as long as other accounts are active.
/// </summary>
/// <param name="time">The real time, even if the game's own clock is stopped.</param>
sealed class Turns(TimeProvider time)
{
    const int AtOnce = 8,
        LongestLine = 256;

    /// <summary>
    /// An account may use a twentieth of the server's time. <see cref="_ahead"/> allows it half a second more at once.
    /// </summary>
    const int Share = 20;
    static readonly TimeSpan _ahead = TimeSpan.FromSeconds(0.5 * Share),
        _longestPause = TimeSpan.FromSeconds(2),
        _together = TimeSpan.FromSeconds(1);

    /// <summary>
    /// Requests right after the start aren't counted: they take long because their code is still being compiled.
    /// </summary>
    static readonly TimeSpan _first = TimeSpan.FromSeconds(10);

    readonly Dictionary<string, Line> _lines = [];
    readonly long _began = time.GetTimestamp();
    string _last = "";
    TimeSpan _othersAt = -_together,
        _cleanedAt;

    /// <param name="work">The work. It reports to the line how much time it takes.</param>
    /// <exception cref="LineTooLongException">
    /// The account has too many requests waiting, and this one was not handled.
    /// </exception>
    public async Task<T> Take<T>(string uid, Func<Line, Task<T>> work)
    {
        Line line = Join(uid);
        try
        {
            return await OneOf(line.Turn, () =>
                PauseOf(line) <= TimeSpan.Zero ? work(line) : OneOf(line.Slow, () => WorkAfterPause(line, work))
            );
        }
        finally
        {
            lock (_lines)
                line.Length--;
        }
    }

    async Task<T> WorkAfterPause<T>(Line line, Func<Line, Task<T>> work)
    {
        TimeSpan pause = PauseOf(line);
        if (pause > TimeSpan.Zero)
            await Task.Delay(pause, time);
        return await work(line);
    }

    /// <summary>Does the work as soon as one of these places is free.</summary>
    static async Task<T> OneOf<T>(SemaphoreSlim places, Func<Task<T>> work)
    {
        await places.WaitAsync();
        try
        {
            return await work();
        }
        finally
        {
            places.Release();
        }
    }

    TimeSpan Now => time.GetElapsedTime(_began);

    Line Join(string uid)
    {
        lock (_lines)
        {
            TimeSpan now = Now;
            NoteOthers(uid, now);
            RemoveUnused(now);
            if (!_lines.TryGetValue(uid, out Line? line))
            {
                line = new(this);
                _lines.Add(uid, line);
            }
            if (line.Length >= LongestLine)
                throw new LineTooLongException();
            line.Length++;
            return line;
        }
    }

    /// <summary>Notes the time if another account has called than the last time.</summary>
    void NoteOthers(string uid, TimeSpan now)
    {
        if (uid == _last)
            return;
        if (_last.Length > 0)
            _othersAt = now;
        _last = uid;
    }

    /// <summary>
    /// Removes unused lines now and then, except those of accounts that still have to wait: otherwise a short break
    /// would cancel what they owe.
    /// </summary>
    void RemoveUnused(TimeSpan now)
    {
        if (now - _cleanedAt <= _ahead)
            return;
        _cleanedAt = now;
        foreach ((string other, Line known) in _lines)
            if (known.Length == 0 && known.PaidAt <= now)
                _lines.Remove(other);
    }

    /// <summary>
    /// How long this account has to wait before its next request. It is zero while nobody else is active, as in a
    /// server inside a game.
    /// </summary>
    TimeSpan PauseOf(Line line)
    {
        TimeSpan now = Now;
        return now - _othersAt < _together ? line.PaidAt - _ahead - now : TimeSpan.Zero;
    }

    public sealed class Line(Turns all)
    {
        public readonly SemaphoreSlim Turn = new(AtOnce),
            Slow = new(1);
        public int Length;

        /// <summary>The moment at which the account has waited long enough for all the time that it has used.</summary>
        public TimeSpan PaidAt { get; private set; }

        public T Count<T>(Func<T> work)
        {
            TimeSpan began = all.Now;
            try
            {
                return work();
            }
            finally
            {
                if (began > _first)
                    Pay(all.Now - began, all.Now);
            }
        }

        void Pay(TimeSpan took, TimeSpan now)
        {
            lock (Turn)
            {
                PaidAt = (PaidAt > now ? PaidAt : now) + took * Share;
                if (PaidAt > now + _ahead + _longestPause)
                    PaidAt = now + _ahead + _longestPause;
            }
        }
    }
}

/// <summary>An account has too many requests waiting.</summary>
sealed class LineTooLongException : Exception;
