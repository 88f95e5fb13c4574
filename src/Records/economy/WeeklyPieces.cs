/// <summary>Whoever has drawn often enough chooses one of these pieces. Another set is there each week, and after the last one the first again.</summary>
public sealed class WeeklyPieces
{
    const long WeekSeconds = 7 * GameDays.DayMs / 1000;

    /// <summary>When the first week of the first set began, in seconds since 1970.</summary>
    public long firstWeek;
    public List<WeeklySet> sets = [];

    public IReadOnlyList<int> At(long nowMs)
    {
        int set = (int)(Week(nowMs) % sets.Count);
        return sets[set < 0 ? set + sets.Count : set].pieces;
    }

    /// <summary>In milliseconds since 1970.</summary>
    public long EndOf(long nowMs) => (firstWeek + (Week(nowMs) + 1) * WeekSeconds) * 1000;

    /// <summary>Below 0 before the first one.</summary>
    long Week(long nowMs) => (long)Math.Floor((nowMs / 1000.0 - firstWeek) / WeekSeconds);
}

public sealed class WeeklySet
{
    /// <summary>By their numbers.</summary>
    public List<int> pieces = [];
}
