using System.Globalization;

/// <summary>When days of the game begin and end. Game and server both count by it.</summary>
public static class GameDay
{
    public const long Milliseconds = 86_400_000;

    /// <summary>Korea's, in minutes: days began at its midnight before they began at that of UTC.</summary>
    public const int LegacyOffsetMinutes = 540;

    /// <summary>"yyyy-MM-dd". From the first UTC reset on days are those of UTC. The last day before it lasts until then, so none is skipped or comes twice.</summary>
    /// <param name="firstUtcResetMs">0 when days never become those of UTC.</param>
    public static string Key(long utcMs, int legacyOffsetMinutes, int legacyResetHour, long firstUtcResetMs)
    {
        if (firstUtcResetMs < 1 || utcMs < firstUtcResetMs)
        {
            if (firstUtcResetMs >= 1) utcMs = Math.Min(utcMs, firstUtcResetMs - Milliseconds);
            utcMs += (legacyOffsetMinutes - 60 * legacyResetHour) * 60_000L;
        }
        return DateTimeOffset.FromUnixTimeMilliseconds(utcMs).ToString("yyyy-MM-dd", CultureInfo.InvariantCulture);
    }

    /// <summary>When the day ends that contains this moment.</summary>
    /// <inheritdoc cref="Key"/>
    public static long End(long utcMs, int legacyOffsetMinutes, int legacyResetHour, long firstUtcResetMs)
    {
        if (firstUtcResetMs >= 1 && utcMs >= firstUtcResetMs) return (utcMs / Milliseconds + 1) * Milliseconds;
        long shift = (legacyOffsetMinutes - 60 * legacyResetHour) * 60_000L;
        long next = ((long)Math.Floor((utcMs + shift) / (double)Milliseconds) + 1) * Milliseconds - shift;
        return firstUtcResetMs >= 1 && next > firstUtcResetMs - Milliseconds ? firstUtcResetMs : next;
    }
}
