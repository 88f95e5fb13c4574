using System.Globalization;

namespace Server;

/// <summary>
/// What players had of days and seasons that are over. After a wrong clock the same day comes again, and nothing of it
/// may be lost or there twice.
/// </summary>
sealed class PastDays
{
    /// <summary>So many days of each kind are remembered. Days of which nothing was had aren't counted.</summary>
    const int Remembered = 20;

    /// <summary>By kind and day.</summary>
    public Dictionary<string, Dictionary<string, string>> days = [];

    /// <summary>A record that holds what was had of one day goes on to another.</summary>
    /// <param name="had">Null for nothing.</param>
    /// <returns>What was had of the other before.</returns>
    public string? Turn(string what, string from, string to, string? had)
    {
        Dictionary<string, string> known = days.GetValueOrDefault(what) ?? [];
        known.Remove(to, out string? before);
        if (from.Length > 0 && had is not null)
            // A new map: one from which something was taken puts the next into its gap, and the oldest must stand
            // first.
            days[what] = new(known.Where(one => one.Key != from).TakeLast(Remembered - 1)) { [from] = had };
        return before;
    }

    /// <inheritdoc cref="Turn(string, string, string, string?)"/>
    public int Turn(string what, string from, string to, int had) =>
        int.Parse(
            Turn(what, from, to, had == 0 ? null : had.ToString(CultureInfo.InvariantCulture)) ?? "0",
            CultureInfo.InvariantCulture
        );

    /// <summary>
    /// For something that is had once a day, where a record knows only the last day: that is today if it was had today.
    /// </summary>
    public void Recall(string what, ref string last, string today)
    {
        if (last != today && days.GetValueOrDefault(what)?.ContainsKey(today) == true)
            Have(what, ref last, today);
    }

    public void Have(string what, ref string last, string today)
    {
        Turn(what, last, today, "");
        last = today;
    }
}
