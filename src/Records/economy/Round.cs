/// <summary>
/// Days on which something is there, over and over. They begin at the server's midnight, and all servers count alike.
/// </summary>
public sealed class Round
{
    /// <summary>The length of the whole round. The next one follows at once.</summary>
    public int days = 14;

    // The days of the round on which the thing is there, counted from 1.
    public int first = 1;
    public int last = 14;

    public bool IsPossible => first >= 1 && last >= first && days >= last;

    /// <summary>When the thing is there, now or next, in milliseconds since 1970.</summary>
    public (long From, long Until) At(long nowMs)
    {
        // Korea's midnight comes before that of UTC, so a day's number follows from its end, not its beginning.
        long dayEnds = GameDays.EndOf(nowMs),
            dayOfRound = dayEnds / GameDays.DayMs % days + 1,
            roundBegan = dayEnds - dayOfRound * GameDays.DayMs;
        long begin = roundBegan + (first - 1) * GameDays.DayMs,
            length = (last - first + 1) * GameDays.DayMs;
        if (begin + length <= nowMs)
            begin += days * GameDays.DayMs;
        return (begin, begin + length);
    }
}
