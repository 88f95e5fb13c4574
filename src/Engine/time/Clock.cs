namespace Engine;

/// <summary>
/// All time of a game. Game time stands still while anybody pauses it and slows down when asked; real time moves with
/// each step; the wall clock also counts a machine's sleep.
/// </summary>
public sealed class Clock(TimeProvider? wallClock = null) : TimeProvider
{
    public const int StepsPerSecond = 120;
    public const float StepSeconds = 1f / StepsPerSecond;

    /// <summary>
    /// Times that are closer together than this count as the same moment: half a minute in single precision is off by
    /// that much.
    /// </summary>
    internal const double Same = 1e-5;

    /// <summary>Times that are added up step by step may be less than they should be by that much.</summary>
    public const float Slack = 0.0001f;

    readonly DateTimeOffset _started = wallClock?.GetUtcNow() ?? new DateTimeOffset(2026, 1, 1, 0, 0, 0, TimeSpan.Zero);
    readonly Dictionary<object, float> _factors = new(ReferenceEqualityComparer.Instance);
    readonly List<Alarm> _alarms = [],
        _due = [];

    // The latest time that was told, and how far the machine's clock was set back since the start.
    TimeSpan _latest,
        _setBack;

    // The step in which the scale last changed, and the game time then.
    long _anchorStep;
    double _anchorTime;

    /// <summary>The number of the newest step.</summary>
    public long Step { get; private set; }

    /// <summary>Seconds of play since the game began.</summary>
    public double Time => _anchorTime + (Step - _anchorStep) * (double)Scale / StepsPerSecond;

    public double RealTime => Step / (double)StepsPerSecond;

    /// <summary>Game seconds that this step lasts.</summary>
    public float Delta => StepSeconds * Scale;

    public float Scale { get; private set; } = 1;

    public long PicturesShown { get; internal set; }

    /// <summary>True time since the game began, also over a hitch or a machine's sleep. It never runs back.</summary>
    public TimeSpan SinceStart
    {
        get
        {
            lock (_alarms)
            {
                TimeSpan now = GetUtcNow() - _started + _setBack;
                // Somebody has set the machine's clock back, and no wait may last longer for it.
                if (now < _latest)
                    (_setBack, now) = (_setBack + _latest - now, _latest);
                return _latest = now;
            }
        }
    }

    public override DateTimeOffset GetUtcNow() => wallClock?.GetUtcNow() ?? _started.AddSeconds(RealTime);

    public override long TimestampFrequency => TimeSpan.TicksPerSecond;

    public override long GetTimestamp() => SinceStart.Ticks;

    public override TimeZoneInfo LocalTimeZone => wallClock?.LocalTimeZone ?? TimeZoneInfo.Utc;

    /// <summary>
    /// Slows game time in the name of an owner. The factors of several owners are multiplied; a second call by the same
    /// one replaces its factor.
    /// </summary>
    public void Slow(object owner, float factor)
    {
        if (!(factor >= 0))
            throw new ArgumentOutOfRangeException(nameof(factor), factor, "A time factor is 0 or more.");
        _factors[owner] = factor;
        Rescale();
    }

    public void Pause(object owner) => Slow(owner, 0);

    /// <summary>Gives back what the owner asked for.</summary>
    public void Release(object owner)
    {
        if (_factors.Remove(owner))
            Rescale();
    }

    public bool IsOver(double end) => Time >= end - Same;

    public bool IsRealOver(double end) => RealTime >= end - Same;

    public override ITimer CreateTimer(TimerCallback callback, object? state, TimeSpan dueTime, TimeSpan period)
    {
        var alarm = new Alarm(this, callback, state);
        alarm.Change(dueTime, period);
        lock (_alarms)
            _alarms.Add(alarm);
        return alarm;
    }

    internal void Advance() => Step++;

    internal void FireTimers()
    {
        lock (_alarms)
            if (_alarms.Count == 0)
                return;
        TimeSpan now = SinceStart;
        _due.Clear();
        lock (_alarms)
            foreach (Alarm alarm in _alarms)
                if (alarm.Due <= now)
                    _due.Add(alarm);
        _due.Sort(static (a, b) => a.Due.CompareTo(b.Due));
        foreach (Alarm alarm in _due)
            try
            {
                alarm.Ring(now);
            }
            catch (Exception problem)
            {
                Log.Error("[clock] a timer failed", problem);
            }
    }

    void Rescale()
    {
        float scale = 1;
        foreach (float factor in _factors.Values)
            scale *= factor;
        if (scale == Scale)
            return;
        (_anchorTime, _anchorStep) = (Time, Step);
        Scale = scale;
    }

    sealed class Alarm(Clock clock, TimerCallback callback, object? state) : ITimer
    {
        TimeSpan _period;

        public TimeSpan Due { get; private set; } = TimeSpan.MaxValue;

        public bool Change(TimeSpan dueTime, TimeSpan period)
        {
            Due = dueTime == Timeout.InfiniteTimeSpan ? TimeSpan.MaxValue : clock.SinceStart + dueTime;
            _period = period;
            return true;
        }

        public void Ring(TimeSpan now)
        {
            Due = _period > TimeSpan.Zero ? Due + _period : TimeSpan.MaxValue;
            // After a night's sleep it rings once, and not for each time that it missed.
            if (Due <= now)
                Due = now + _period;
            callback(state);
        }

        public void Dispose()
        {
            lock (clock._alarms)
                clock._alarms.Remove(this);
        }

        public ValueTask DisposeAsync()
        {
            Dispose();
            return ValueTask.CompletedTask;
        }
    }
}
