using System.Globalization;

namespace Server;

/// <summary>A piece of news for everybody. Its name is for good: who has read it isn't shown it again.</summary>
[Folder("notices", Many = true)]
public sealed class Notice : ContentRecord, IChecked
{
    /// <summary>
    /// The words by language, in lower case: "ko", "en", "zh-hant", "pt-br". Whoever plays in another language doesn't
    /// see the notice.
    /// </summary>
    public required Dictionary<string, string> title,
        text;

    /// <summary>A picture of the game, or an address that begins with https.</summary>
    public string picture = "";

    /// <summary>The highest comes first.</summary>
    public int priority;

    /// <summary>After so long the notice goes by itself; 0 for never.</summary>
    public float seconds = 8;

    /// <summary>
    /// The first and the last day on which it is told, as the game counts days, such as "2026-12-24"; left out, always.
    /// </summary>
    public string from = "",
        to = "";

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
        check.That(IsDay(from), from);
        check.That(IsDay(to), to);

        static bool IsDay(string day) =>
            day.Length == 0
            || DateOnly.TryParseExact(day, "yyyy-MM-dd", CultureInfo.InvariantCulture, DateTimeStyles.None, out _);
    }
}
