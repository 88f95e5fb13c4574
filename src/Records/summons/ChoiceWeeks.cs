/// <summary>The pieces among which a player may choose. They change each week, over and over.</summary>
public sealed class ChoiceWeeks
{
    const long WeekMs = 7 * GameDays.DayMs;

    /// <summary>When the first set began; it is a moment of UTC.</summary>
    public DateTimeOffset since;

    /// <summary>Numbers of pieces.</summary>
    public List<List<int>> sets = [];

    public List<int> At(long nowMs)
    {
        long week = WeekOf(nowMs) % sets.Count;
        return sets[(int)(week < 0 ? week + sets.Count : week)];
    }

    /// <summary>When the set of that moment ends, in milliseconds since 1970.</summary>
    public long EndOf(long nowMs) => since.ToUnixTimeMilliseconds() + (WeekOf(nowMs) + 1) * WeekMs;

    long WeekOf(long nowMs) => (long)Math.Floor((nowMs - since.ToUnixTimeMilliseconds()) / (double)WeekMs);
}
