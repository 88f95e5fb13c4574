using System.Globalization;
using Engine;

/// <summary>
/// Which day it is for the daily quests, and when it ends. The server's day counts. The device's own day is only used
/// until the server has answered.
/// </summary>
public static class DailyQuestClientTime
{
    const double MillisecondsInSecond = 1000;

    public static bool IsClockSynced => Known is not null;
    public static int QuestUtcOffsetMinutes => Known?.OffsetMinutes ?? GetUtcOffsetMinutes();

    static Clock Clock => Game.Current.Clock;
    static Heard? Known => Game.Find<Heard>();
    static DateTimeOffset ServerNow =>
        DateTimeOffset
            .FromUnixTimeMilliseconds((long)GetEstimatedServerUtcNowMs())
            .ToOffset(TimeSpan.FromMinutes(QuestUtcOffsetMinutes));

    /// <param name="serverUtcNowMs">
    /// Changes nothing: the game's clock already takes the server's time from each answer.
    /// </param>
    public static void SyncServerClock(long serverUtcNowMs, int questUtcOffsetMinutes) =>
        Game.Current.Add(new Heard(questUtcOffsetMinutes));

    /// <summary>The server's time; 0 before its first answer.</summary>
    public static double GetEstimatedServerUtcNowMs() => IsClockSynced ? DailyResetPolicy.NowUtcMs : 0;

    /// <summary>The day as "yyyy-MM-dd", however the device writes dates.</summary>
    public static string GetAuthoritativeLocalDateString() =>
        DailyResetPolicy.HasServerPolicy ? DailyResetPolicy.DayKey()
        : IsClockSynced ? Write(ServerNow)
        : GetLocalDateString();

    public static int GetUtcOffsetMinutes() => (int)Clock.LocalTimeZone.GetUtcOffset(Clock.GetUtcNow()).TotalMinutes;

    public static string GetLocalDateString() => Write(Clock.GetLocalNow());

    public static double GetSecondsUntilNextAuthoritativeMidnight()
    {
        if (!DailyResetPolicy.HasServerPolicy)
            return IsClockSynced ? SecondsLeft(ServerNow) : GetSecondsUntilNextLocalMidnight();
        long now = DailyResetPolicy.NowUtcMs;
        return (DailyResetPolicy.NextResetAt(now, 0) - now) / MillisecondsInSecond;
    }

    public static double GetSecondsUntilNextLocalMidnight() => SecondsLeft(Clock.GetLocalNow());

    static double SecondsLeft(DateTimeOffset now) => (now.Date.AddDays(1) - now.DateTime).TotalSeconds;

    static string Write(DateTimeOffset day) => day.ToString("yyyy-MM-dd", CultureInfo.InvariantCulture);

    sealed record Heard(int OffsetMinutes);
}
