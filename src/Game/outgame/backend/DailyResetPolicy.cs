using System.Globalization;
using Engine;
using OutGame.Backend;

/// <summary>When a day of the game begins, and what time it is at the server: a device's own clock can be set.</summary>
public static class DailyResetPolicy
{
    public const long DayMs = 86_400_000;

    const int LegacyOffsetMinutes = 540;

    public static bool HasServerPolicy => ServerDay.Current.Revision > 0;
    public static long NowUtcMs => ServerDay.Current.NowUtcMs;

    /// <summary>"yyyy-MM-dd".</summary>
    /// <param name="legacyResetHour">When the day begins, in Korea.</param>
    public static string DayKey(int legacyResetHour = 0) => DayKeyAt(NowUtcMs, legacyResetHour);

    public static string DayKeyAt(long utcMs, int legacyResetHour) => CalculateDayKey(utcMs, LegacyOffsetMinutes, legacyResetHour, ServerDay.Current.StartMs);

    public static long NextResetAt(long utcMs, int legacyResetHour) => CalculateNextReset(utcMs, LegacyOffsetMinutes, legacyResetHour, ServerDay.Current.StartMs);

    /// <summary>Of a day that begins at the player's own midnight.</summary>
    public static string LocalDayKey()
    {
        long now = NowUtcMs;
        TimeSpan offset = Game.Current.Clock.LocalTimeZone.GetUtcOffset(DateTimeOffset.FromUnixTimeMilliseconds(now));
        return CalculateDayKey(now, (int)offset.TotalMinutes, 0, ServerDay.Current.StartMs);
    }

    /// <summary>Takes what the server says with each answer.</summary>
    public static void ApplyServerHeaders(string? policy, string? serverTime, string? requestUrl) => ServerDay.Current.Hear(policy, serverTime, requestUrl);

    /// <summary>From the first UTC reset on days are those of UTC. The last day before it lasts until then, so none is skipped or comes twice.</summary>
    public static string CalculateDayKey(long utcMs, int legacyOffsetMinutes, int legacyResetHour, long firstUtcResetMs)
    {
        if (firstUtcResetMs < 1 || utcMs < firstUtcResetMs)
        {
            if (firstUtcResetMs >= 1) utcMs = Math.Min(utcMs, firstUtcResetMs - DayMs);
            utcMs += (legacyOffsetMinutes - 60 * legacyResetHour) * 60_000L;
        }
        return DateTimeOffset.FromUnixTimeMilliseconds(utcMs).ToString("yyyy-MM-dd", CultureInfo.InvariantCulture);
    }

    /// <summary>When the day ends that contains this moment.</summary>
    public static long CalculateNextReset(long utcMs, int legacyOffsetMinutes, int legacyResetHour, long firstUtcResetMs)
    {
        if (firstUtcResetMs >= 1 && utcMs >= firstUtcResetMs) return (utcMs / DayMs + 1) * DayMs;
        long shift = (legacyOffsetMinutes - 60 * legacyResetHour) * 60_000L;
        long next = ((long)Math.Floor((utcMs + shift) / (double)DayMs) + 1) * DayMs - shift;
        return firstUtcResetMs >= 1 && next > firstUtcResetMs - DayMs ? firstUtcResetMs : next;
    }
}
