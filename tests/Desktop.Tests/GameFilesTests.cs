/*
 * Plants a small content folder with one text and its German counterpart, reads it back, and
 * compares the code that GameFiles.Check returns for it.
 */
using Xunit;

public sealed class GameFilesTests
{
    /// <summary>./play goes on with a text that waits for its translation, ./test and ./play --pack don't.</summary>
    [Theory]
    [InlineData("""{ "gold": { "ko": "골드", "en": "Gold" } }""", """{ "gold": "Gold" }""", 0)]
    [InlineData("""{ "gold": { "ko": "골드", "en": "Gold" } }""", "{}", 3)]
    [InlineData("""{ "gold": { "ko": "골드" } }""", "{}", 1)]
    [InlineData("""{ "gold": { "ko": "골드", "en": "Gold" } }""", """{ "gold": "{0} Gold" }""", 1)]
    public void The_check_tells_a_mistake_from_a_missing_translation(string text, string german, int code)
    {
        using var folder = new PlantedContent();
        ContentReader reader = folder
            .With(
                "languages/languages.json",
                """{ "de-DE": { "title": "Deutsch", "hello": "Hallo", "isComplete": true } }"""
            )
            .With("texts/purse.json", text)
            .With("languages/de-DE/purse.json", german)
            .Reader();
        // Code 0 means the German text is there, 3 that it alone is missing. Code 1 comes when
        // English is missing too, or when the German has a {0} that the source lacks.
        Assert.Equal(code, GameFiles.Check(reader.Read(), reader));
    }
}
