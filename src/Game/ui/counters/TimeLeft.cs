using Engine;

/// <summary>
/// How long something still lasts, as all screens write it: in its two largest units, "5 d 7 h", and to the second only
/// in the last hour. It is rounded up. Passed to a text as an argument, it is written in the player's language.
/// </summary>
public readonly record struct TimeLeft
{
    const long Minute = 60,
        Hour = 60 * Minute,
        Day = 24 * Hour;

    static readonly IReadOnlyList<(long Seconds, string Key)> _units =
    [
        (Day, "time.days"),
        (Hour, "time.hours"),
        (Minute, "time.minutes"),
        (1, "time.seconds"),
    ];

    readonly long _seconds;

    /// <summary>Rounds to what is written, so that two values that read alike are equal.</summary>
    public TimeLeft(long milliseconds)
    {
        long seconds = Begun(Math.Max(0, milliseconds), 1000);
        if (seconds > Hour)
            seconds = Begun(seconds, Minute) * Minute;
        _seconds = seconds > Day ? Begun(seconds, Hour) * Hour : seconds;

        static long Begun(long value, long unit) => value / unit + (value % unit > 0 ? 1 : 0);
    }

    public bool IsOver => _seconds == 0;

    /// <summary>By the server's clock.</summary>
    public static TimeLeft Until(long utcMs) => new(utcMs - DailyResetPolicy.NowUtcMs);

    /// <summary>"5 d 7 h left", or that it has ended.</summary>
    public void Tell(Text text)
    {
        if (IsOver)
            text.Show("UI_Ended_Name");
        else
            text.Show("time.left", this);
    }

    public override string ToString()
    {
        Texts texts = Game.Of<Texts>();
        int first = 0;
        while (first < _units.Count - 1 && _seconds < _units[first].Seconds)
            first++;
        (long unit, string key) = _units[first];
        string written = texts.Format(key, _seconds / unit);
        if (first == _units.Count - 1)
            return written;
        (long smaller, string second) = _units[first + 1];
        return _seconds % unit / smaller is > 0 and var rest
            ? texts.Format("time.both", written, texts.Format(second, rest))
            : written;
    }
}
