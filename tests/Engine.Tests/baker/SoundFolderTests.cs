/*
 * Checks that parts which use each other in a circle are reported, and that a long chain without a
 * circle is not.
 */
using Xunit;

public sealed class SoundFolderTests
{
    [Fact]
    public void Only_parts_that_take_each_other_in_are_endless()
    {
        using var folder = new TestFolder();
        // Here part12 uses part11 and so on down to part0, which uses none, so taking mere depth
        // for a circle would fail.
        IEnumerable<string> chain = Enumerable.Range(1, 12).Select(static i => Part($"part{i}", $"part{i - 1}"));
        File.WriteAllText(
            folder["parts.json"],
            $$"""
            { "sounds": {
              "part0": { "layers": [{ "make": "noise" }] },
              {{string.Join(",\n", chain)}},
              {{Part("hen", "egg")}},
              {{Part("egg", "hen")}} } }
            """
        );
        Assert.Equal(
            ["parts.json, hen: \"egg\" uses itself.", "parts.json, egg: \"hen\" uses itself."],
            new SoundFolder(folder.FullPath).mistakes
        );

        static string Part(string name, string used) => $$"""  "{{name}}": { "layers": [{ "use": "{{used}}" }] }""";
    }
}
