/*
 * Reads a date by trying exact forms first, then any invariant date, Korean writing and Unix
 * seconds; the first that fits wins. Only the second way converts to the clock's local time zone.
 */
using System.Globalization;
using Engine;

/// <summary>Reads the last day of a season, for which servers have several ways of writing.</summary>
public static class GiftDates
{
    /// <summary>Null for a text that is no date.</summary>
    public static DateTime? Read(string written)
    {
        string text = written.Trim();
        // The quoted Z is matched as a mere letter, so 2025-03-01T23:59:59Z stays on March 1 in
        // every time zone.
        if (
            DateTime.TryParseExact(
                text,
                ["yyyy-MM-dd", "yyyy-M-d", "yyyy-MM-ddTHH:mm:ss", "yyyy-MM-ddTHH:mm:ss'Z'"],
                CultureInfo.InvariantCulture,
                DateTimeStyles.None,
                out DateTime day
            )
        )
            return day;
        if (
            DateTimeOffset.TryParse(
                text,
                CultureInfo.InvariantCulture,
                DateTimeStyles.AssumeUniversal,
                out DateTimeOffset moment
            )
        )
            return TimeZoneInfo.ConvertTime(moment, Game.Current.Clock.LocalTimeZone).DateTime;
        if (DateTime.TryParse(text, CultureInfo.GetCultureInfo("ko-KR"), out day))
            return day;
        bool isNumber = long.TryParse(text, NumberStyles.None, CultureInfo.InvariantCulture, out long seconds);
        // Beyond the upper bound FromUnixTimeSeconds would throw, so such numbers give null, as
        // does zero.
        return isNumber && seconds > 0 && seconds <= DateTimeOffset.MaxValue.ToUnixTimeSeconds()
            ? DateTimeOffset.FromUnixTimeSeconds(seconds).UtcDateTime
            : null;
    }
}
