using System.Globalization;

namespace Server;

/// <summary>
/// An announcement to all players. Its name must never change, since games remember by it which ones were read.
/// </summary>
[Folder("notices", Many = true)]
public sealed class Notice : ContentRecord, IChecked
{
    /// <summary>
    /// The texts by language, in lower case: "ko", "en", "zh-hant", "pt-br". Players with another language don't see
    /// the announcement.
    /// </summary>
    public required Dictionary<string, string> title,
        text;

    /// <summary>The name of one of the game's pictures, or an https address.</summary>
    public string picture = "";

    /// <summary>The highest number is shown first.</summary>
    public int priority;

    /// <summary>After how many seconds the announcement closes by itself; 0 for never.</summary>
    public float seconds = 8;

    /// <summary>The first and last game day on which it is shown, such as "2026-12-24"; empty for no limit.</summary>
    public string from = "",
        to = "";

    /// <summary>Only players who are here for at most so many days are told; 0 for all.</summary>
    public int onlyFirstDays;

    public bool HasBegunOn(string day) => string.CompareOrdinal(day, from) >= 0;

    public bool IsToldOn(string day) => HasBegunOn(day) && (to.Length == 0 || string.CompareOrdinal(day, to) <= 0);

    public void Check(ContentCheck check)
    {
        check.That(
            title.ContainsKey("ko") && title.ContainsKey("en") && title.Keys.ToHashSet().SetEquals(text.Keys),
            Name,
            name: nameof(title)
        );
        check.That(seconds >= 0, seconds);
        check.That(onlyFirstDays >= 0, onlyFirstDays);
        check.That(IsDay(from), from);
        check.That(IsDay(to), to);

        static bool IsDay(string day) =>
            day.Length == 0
            || DateOnly.TryParseExact(day, "yyyy-MM-dd", CultureInfo.InvariantCulture, DateTimeStyles.None, out _);
    }
}
