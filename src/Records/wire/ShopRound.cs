/// <summary>
/// A week or a month of the shop, after which its packages can be bought again. Both follow Korea's clock, whatever
/// clock days follow.
/// </summary>
/// <param name="Begin">Its first day.</param>
/// <param name="End">The first day of the next one.</param>
public readonly record struct ShopRound(DateOnly Begin, DateOnly End)
{
    /// <summary>From midnight by UTC to the hour at which the shop's day begins.</summary>
    static readonly TimeSpan _shift = TimeSpan.FromMinutes(GameDays.OffsetMinutes - 60 * GameDays.ShopHour);

    public long EndMs => new DateTimeOffset(End, default, TimeSpan.Zero).Subtract(_shift).ToUnixTimeMilliseconds();

    public static ShopRound Week(long utcMs)
    {
        DateOnly today = DayAt(utcMs),
            monday = today.AddDays(-(((int)today.DayOfWeek + 6) % 7));
        return new(monday, monday.AddDays(7));
    }

    public static ShopRound Month(long utcMs)
    {
        DateOnly today = DayAt(utcMs),
            first = today.AddDays(1 - today.Day);
        return new(first, first.AddMonths(1));
    }

    static DateOnly DayAt(long utcMs) =>
        DateOnly.FromDateTime(DateTimeOffset.FromUnixTimeMilliseconds(utcMs).Add(_shift).DateTime);
}
