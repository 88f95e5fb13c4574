using System.Globalization;

/// <summary>
/// Counts days, so that game and server mean the same one. Days begin at a given hour of a given time zone. From the
/// first reset by UTC on, if there is ever one, they begin at midnight UTC.
/// </summary>
public static class GameDays
{
    public const long DayMs = 86_400_000;

    /// <summary>How far Korea's time is ahead of UTC.</summary>
    public const int OffsetMinutes = 540;

    /// <summary>
    /// The hour in Korea at which the shop's day begins: its gifts, its packages, and what it sells only a few of.
    /// </summary>
    public const int ShopHour = 5;

    /// <summary>
    /// "yyyy-MM-dd". The last day before the first UTC reset lasts until then, so none is skipped or comes twice.
    /// </summary>
    /// <param name="firstUtcResetMs">0 when there is none.</param>
    public static string KeyAt(long utcMs, int offsetMinutes, int resetHour, long firstUtcResetMs)
    {
        bool willReset = firstUtcResetMs >= 1;
        if (willReset && utcMs >= firstUtcResetMs)
            return Key(utcMs);
        long counted = willReset ? Math.Min(utcMs, firstUtcResetMs - DayMs) : utcMs;
        return Key(counted + Shift(offsetMinutes, resetHour));

        static string Key(long ms) =>
            DateTimeOffset.FromUnixTimeMilliseconds(ms).ToString("yyyy-MM-dd", CultureInfo.InvariantCulture);
    }

    /// <summary>By Korea's midnight, as the server counts days.</summary>
    public static string KeyAt(long utcMs) => KeyAt(utcMs, OffsetMinutes, 0, 0);

    /// <summary>When the day ends that contains this moment.</summary>
    /// <param name="firstUtcResetMs">0 when there is none.</param>
    public static long EndOf(long utcMs, int offsetMinutes, int resetHour, long firstUtcResetMs)
    {
        if (firstUtcResetMs >= 1 && utcMs >= firstUtcResetMs)
            return (utcMs / DayMs + 1) * DayMs;
        long shift = Shift(offsetMinutes, resetHour);
        long next = ((long)Math.Floor((utcMs + shift) / (double)DayMs) + 1) * DayMs - shift;
        return firstUtcResetMs >= 1 && next > firstUtcResetMs - DayMs ? firstUtcResetMs : next;
    }

    /// <inheritdoc cref="KeyAt(long)"/>
    public static long EndOf(long utcMs) => EndOf(utcMs, OffsetMinutes, 0, 0);

    /// <summary>When the day with this key begins in Korea, in milliseconds since 1970.</summary>
    public static long StartOf(string day) =>
        DateTimeOffset.Parse(day, CultureInfo.InvariantCulture, DateTimeStyles.AssumeUniversal).ToUnixTimeMilliseconds()
        - Shift(OffsetMinutes, 0);

    static long Shift(int offsetMinutes, int resetHour) => (offsetMinutes - 60 * resetHour) * 60_000L;
}
