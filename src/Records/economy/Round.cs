/// <summary>
/// Days on which something is there, over and over. They begin at the server's midnight, and all servers count alike.
/// </summary>
public sealed class Round
{
    /// <summary>After so many days it begins anew.</summary>
    public int days = 14;

    // Of these, counted from 1.
    public int first = 1;
    public int last = 14;

    public bool IsPossible => first >= 1 && last >= first && days >= last;

    /// <summary>The days that are now or come next; in milliseconds since 1970.</summary>
    public (long From, long Until) At(long nowMs)
    {
        long tomorrow = GameDays.EndOf(nowMs),
            today = tomorrow / GameDays.DayMs % days + 1,
            roundBegan = tomorrow - today * GameDays.DayMs;
        long begin = roundBegan + (first - 1) * GameDays.DayMs,
            length = (last - first + 1) * GameDays.DayMs;
        if (begin + length <= nowMs)
            begin += days * GameDays.DayMs;
        return (begin, begin + length);
    }
}
