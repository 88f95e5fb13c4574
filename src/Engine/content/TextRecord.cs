namespace Engine;

/// <summary>
/// What a player reads, in all languages. content/texts has a file for each subject: { "mail.title": { "ko": "우편함",
/// "en": "Mail" } }.
/// </summary>
[Folder("texts", Many = true)]
public sealed class TextRecord : ContentRecord, IChecked
{
    internal const string BackslashIsRead = "players would read the \\";

    public required string ko;
    public required string en;

    public void Check(ContentCheck check)
    {
        SortedSet<string> korean = Blanks(ko),
            english = Blanks(en);
        if (!korean.SetEquals(english))
            check.Mistake($"{Name}: ko fills {Shown(korean)}, en fills {Shown(english)}", nameof(en));
        if (HasBackslash(ko) || HasBackslash(en))
            check.Mistake($"{Name}: {BackslashIsRead}", HasBackslash(en) ? nameof(en) : nameof(ko));
    }

    /// <summary>Whoever writes a line break as "\\n" in the file finds no break in the game, but these signs.</summary>
    internal static bool HasBackslash(string text) => text.Contains('\\', StringComparison.Ordinal);

    /// <summary>The places that the game fills: "{0}" and "{0:N0}" are the same one.</summary>
    internal static SortedSet<string> Blanks(string text)
    {
        var blanks = new SortedSet<string>(StringComparer.Ordinal);
        for (int start = text.IndexOf('{'); start >= 0; start = text.IndexOf('{', start + 1))
            if (text.AsSpan(start + 1).IndexOfAny("}:,") is > 0 and var length)
                blanks.Add(text.Substring(start + 1, length));
        return blanks;
    }

    internal static string Shown(SortedSet<string> blanks) =>
        blanks.Count == 0 ? "nothing" : string.Join(", ", blanks.Select(blank => $"{{{blank}}}"));
}
