using System.Globalization;
using Engine;

/// <summary>One piece of news.</summary>
public sealed class NoticeData
{
    const int Parts = 5;

    public string noticeId = "";

    /// <summary>Both are the key of a text, a plain text, or JSON with a text for each language.</summary>
    public string titleKey = "",
        contentKey = "";

    /// <summary>
    /// As "YYYY;MM;DD;HH;mm", by the clock of this device. They only count when one of the next two is missing.
    /// </summary>
    public string startDate = "",
        endDate = "";

    /// <summary>When the news begin and end, in milliseconds since 1970.</summary>
    public long startAtMs,
        endAtMs;
    public int priority;

    /// <summary>Seconds after which the notice closes by itself: 0 for never, less for the usual time.</summary>
    public float autoCloseDuration = -1;
    public string iconUrl = "";

    public bool IsActive()
    {
        if (startAtMs > 0 && endAtMs > 0)
        {
            long nowMs = DailyResetPolicy.NowUtcMs;
            return startAtMs <= nowMs && nowMs <= endAtMs;
        }
        if (string.IsNullOrEmpty(startDate) || string.IsNullOrEmpty(endDate))
            return false;
        try
        {
            DateTime now = Game.Current.Clock.GetLocalNow().DateTime;
            return ParseLocalDateTime(startDate) <= now && now <= ParseLocalDateTime(endDate);
        }
        catch (Exception problem) when (problem is ArgumentException or FormatException or OverflowException)
        {
            return false;
        }
    }

    /// <summary>The 24th hour is midnight at the end of that day.</summary>
    /// <exception cref="FormatException">The date is written in another way.</exception>
    public static DateTime ParseLocalDateTime(string dateString)
    {
        if (string.IsNullOrEmpty(dateString))
            throw new ArgumentException("Date string is null or empty");
        if (dateString.Split(';') is not { Length: Parts } parts)
            throw new FormatException($"Invalid date format. Expected 'YYYY;MM;DD;HH;mm', got '{dateString}'");
        int[] numbers = [.. parts.Select(static part => int.Parse(part, CultureInfo.InvariantCulture))];
        bool isEndOfDay = numbers[3] == 24;
        int hour = isEndOfDay ? 0 : numbers[3];
        var written = new DateTime(numbers[0], numbers[1], numbers[2], hour, numbers[4], second: 0);
        return isEndOfDay ? written.AddDays(1) : written;
    }
}
