using System.Globalization;
using Engine;

/// <summary>When a day of the game begins.</summary>
public static partial class DailyResetPolicy
{
    const int LegacyOffsetMinutes = 540;

    /// <summary>"yyyy-MM-dd".</summary>
    public static string DayKey(int legacyResetHour = 0) =>
        CalculateDayKey(Game.Current.Clock.GetUtcNow().ToUnixTimeMilliseconds(), LegacyOffsetMinutes, legacyResetHour, 0);

    /// <summary>From the first UTC reset on days are those of UTC. The last day before it lasts until then, so none is skipped or comes twice.</summary>
    public static string CalculateDayKey(long utcMs, int legacyOffsetMinutes, int legacyResetHour, long firstUtcResetMs)
    {
        const long DayMs = 86_400_000;
        if (firstUtcResetMs < 1 || utcMs < firstUtcResetMs)
        {
            if (firstUtcResetMs >= 1) utcMs = Math.Min(utcMs, firstUtcResetMs - DayMs);
            utcMs += (legacyOffsetMinutes - 60 * legacyResetHour) * 60_000L;
        }
        return DateTimeOffset.FromUnixTimeMilliseconds(utcMs).ToString("yyyy-MM-dd", CultureInfo.InvariantCulture);
    }
}
