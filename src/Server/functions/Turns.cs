namespace Server;

/// <summary>
/// Gives each account its share of the server: a few requests at a time, the others stand in a line of its own. While
/// others are here, whoever has kept it busy for long gets one answer after the other, with pauses.
/// </summary>
/// <param name="time">The real time, also where a game's own clock stands still.</param>
sealed class Turns(TimeProvider time)
{
    const int AtOnce = 8,
        LongestLine = 256;

    /// <summary>
    /// An account may keep the server busy for a twentieth of the time that passes, and half a second more.
    /// </summary>
    const int Share = 20;
    static readonly TimeSpan _ahead = TimeSpan.FromSeconds(0.5 * Share),
        _longestPause = TimeSpan.FromSeconds(2),
        _together = TimeSpan.FromSeconds(1);

    /// <summary>A server that has just begun compiles what it is asked for. That is nobody's fault.</summary>
    static readonly TimeSpan _first = TimeSpan.FromSeconds(10);

    readonly Dictionary<string, Line> _lines = [];
    readonly long _began = time.GetTimestamp();
    string _last = "";
    TimeSpan _othersAt = -_together,
        _cleanedAt;

    /// <param name="work">Lets the line count the time that it takes.</param>
    /// <exception cref="LineTooLongException">Nothing was done.</exception>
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

    /// <summary>Waits for a free place, and gives it back.</summary>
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
            if (uid != _last)
            {
                if (_last.Length > 0)
                    _othersAt = now;
                _last = uid;
            }
            // A line that still owes time stays: its player would get new time by leaving for a moment.
            if (now - _cleanedAt > _ahead)
            {
                _cleanedAt = now;
                foreach ((string other, Line known) in _lines)
                    if (known.Length == 0 && known.PaidAt <= now)
                        _lines.Remove(other);
            }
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

    /// <summary>How long a line must pause. A server inside a game has nobody else to look after.</summary>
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

        /// <summary>By this moment the line has a right to all the time that it has had.</summary>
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

/// <summary>Says that an account asks for more than its share.</summary>
sealed class LineTooLongException : Exception;
