using System.Reflection.Metadata;
using System.Reflection.Metadata.Ecma335;
using System.Reflection.PortableExecutable;
using System.Text.RegularExpressions;
using Engine;
using OutGame.Analytics;
using Xunit;

public sealed partial class TextKeyTests
{
    /// <summary>
    /// "popup.yes" or "UI_No_Key". What begins like one ("item.", or "UI_Rank" before a number) is put together in
    /// play, and some text must begin so.
    /// </summary>
    [GeneratedRegex(@"^(([a-z]+\.)[a-z0-9_.]*|([A-Z]\w*?_)\w*)$")]
    private static partial Regex Key { get; }

    /// <summary>
    /// Under these the game stores something, or looks up words for events: they only look like keys of texts.
    /// </summary>
    static readonly IReadOnlyList<string> _stored =
    [
        "game.failed_starts",
        "wave.chapter.progress.",
        "wave.pending.claims.",
        AnalyticsTutorialName.Onboarding,
        AnalyticsTutorialName.Other,
        .. RtAllowlist.FieldKeys,
    ];

    [Fact]
    public void Every_key_that_stands_in_the_code_has_its_text()
    {
        using GameDriver driver = GameDriver.Start();
        HashSet<string> keys = [.. driver.Content.All<TextRecord>().Select(text => text.Name)],
            subjects = [.. keys.Select(SubjectOf).OfType<string>()];
        List<string> wanted = LiteralsOf(typeof(GameStart).Assembly.Location)
            .FindAll(literal =>
                SubjectOf(literal) is { } subject && subjects.Contains(subject) && !literal.EndsWith(".json")
            );
        Assert.Contains("refill.gems", wanted);
        Assert.Equal(
            [],
            wanted.Where(literal =>
                !_stored.Contains(literal)
                && !keys.Contains(literal)
                && !keys.Any(key =>
                    key.StartsWith(literal) && (literal[^1] is '.' or '_' || char.IsDigit(key[literal.Length]))
                )
            )
        );
    }

    /// <summary>
    /// "popup." or "UI_"; null for what can't be a key, such as a karma card under the name of an earlier version.
    /// </summary>
    static string? SubjectOf(string text) =>
        !text.StartsWith("Karma_", StringComparison.Ordinal) && Key.Match(text) is { Success: true } key
            ? key.Groups[2].Value + key.Groups[3].Value
            : null;

    static List<string> LiteralsOf(string program)
    {
        using var file = new PEReader(File.OpenRead(program));
        MetadataReader names = file.GetMetadataReader();
        var all = new List<string>();
        for (UserStringHandle at = MetadataTokens.UserStringHandle(1); !at.IsNil; at = names.GetNextHandle(at))
            all.Add(names.GetUserString(at));
        return all;
    }
}
