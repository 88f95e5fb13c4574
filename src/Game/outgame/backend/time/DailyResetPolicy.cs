using Engine;
using OutGame.Backend;

/// <summary>
/// When a day of the game begins, and what time it is. Both come from the server, since players can set the clock of
/// their device.
/// </summary>
public static class DailyResetPolicy
{
    public const long DayMs = GameDays.DayMs;

    public static bool HasServerPolicy => ServerDay.Current.Revision > 0;
    public static long NowUtcMs => ServerDay.Current.NowUtcMs;

    /// <summary>The current day of the game, as "yyyy-MM-dd".</summary>
    /// <param name="legacyResetHour">
    /// The hour in Korea at which the day begins. It no longer counts once the server's days begin at midnight UTC.
    /// </param>
    public static string DayKey(int legacyResetHour = 0) => DayKeyAt(NowUtcMs, legacyResetHour);

    public static string DayKeyAt(long utcMs, int legacyResetHour) =>
        CalculateDayKey(utcMs, GameDays.OffsetMinutes, legacyResetHour, ServerDay.Current.StartMs);

    public static long NextResetAt(long utcMs, int legacyResetHour) =>
        CalculateNextReset(utcMs, GameDays.OffsetMinutes, legacyResetHour, ServerDay.Current.StartMs);

    /// <summary>The key of a day that begins at the player's own midnight.</summary>
    public static string LocalDayKey()
    {
        long now = NowUtcMs;
        TimeSpan offset = Game.Current.Clock.LocalTimeZone.GetUtcOffset(DateTimeOffset.FromUnixTimeMilliseconds(now));
        return CalculateDayKey(now, (int)offset.TotalMinutes, legacyResetHour: 0, ServerDay.Current.StartMs);
    }

    /// <summary>
    /// How long something still lasts, as screens say it. An hour that has begun counts whole.
    /// </summary>
    public static (int Days, int Hours) DaysAndHours(TimeSpan left)
    {
        const int HoursOfDay = 24;
        int hours = (int)Math.Ceiling(Math.Max(0, left.TotalHours));
        return (hours / HoursOfDay, hours % HoursOfDay);
    }

    /// <summary>Takes what the server says with each answer.</summary>
    public static void ApplyServerHeaders(string? policy, string? serverTime, string requestUrl) =>
        ServerDay.Current.Hear(policy, serverTime, requestUrl);

    public static string CalculateDayKey(
        long utcMs,
        int legacyOffsetMinutes,
        int legacyResetHour,
        long firstUtcResetMs
    ) => GameDays.KeyAt(utcMs, legacyOffsetMinutes, legacyResetHour, firstUtcResetMs);

    /// <summary>When the day that contains this moment ends.</summary>
    public static long CalculateNextReset(
        long utcMs,
        int legacyOffsetMinutes,
        int legacyResetHour,
        long firstUtcResetMs
    ) => GameDays.EndOf(utcMs, legacyOffsetMinutes, legacyResetHour, firstUtcResetMs);
}
