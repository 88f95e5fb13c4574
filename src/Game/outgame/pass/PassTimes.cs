using System.Globalization;
using Engine;

/// <summary>When a pass ends. Servers have written it in many ways.</summary>
public static class PassTimes
{
    /// <summary>The largest number of seconds. Anything above it counts milliseconds.</summary>
    const long MostSeconds = 1_000_000_000_000;

    /// <summary>Null for a pass that never ends, and for what can't be read.</summary>
    public static DateTimeOffset? Read(string? written)
    {
        if (string.IsNullOrWhiteSpace(written))
            return null;
        const DateTimeStyles Utc = DateTimeStyles.AssumeUniversal | DateTimeStyles.AdjustToUniversal;
        if (
            DateTimeOffset.TryParse(written, CultureInfo.InvariantCulture, Utc, out DateTimeOffset time)
            || DateTimeOffset.TryParse(written, CultureInfo.GetCultureInfo("ko-KR"), Utc, out time)
        )
            return time;
        return long.TryParse(written, NumberStyles.Integer, CultureInfo.InvariantCulture, out long number)
            ? FromNumber(number)
            : null;
    }

    public static DateTimeOffset? FromNumber(double number)
    {
        long seconds = (long)(number > MostSeconds ? number / 1000 : number);
        return seconds > 0 && seconds <= DateTimeOffset.MaxValue.ToUnixTimeSeconds()
            ? DateTimeOffset.FromUnixTimeSeconds(seconds)
            : null;
    }

    public static bool IsOver(string endDate) =>
        Read(endDate) is { } end && end.ToUnixTimeMilliseconds() <= DailyResetPolicy.NowUtcMs;

    public static (int Days, int Hours) Left(DateTimeOffset end) =>
        DailyResetPolicy.DaysAndHours(
            TimeSpan.FromMilliseconds(end.ToUnixTimeMilliseconds() - DailyResetPolicy.NowUtcMs)
        );
}
