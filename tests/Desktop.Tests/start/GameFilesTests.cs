/*
 * Checks what GameFiles says of content that is incomplete or broken. One test plants a few texts
 * and looks at the code that Check returns, the other cuts off the index of the pictures and looks
 * at the sentence that stops the start.
 */
using Engine;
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
        // A missing German text alone gives 3. A missing English one gives 1 even though the
        // German is missing too, and so does a German text with a {0} that the others lack.
        Assert.Equal(code, GameFiles.Check(reader.Read(), reader));
    }

    [Theory]
    [InlineData(false)]
    [InlineData(true)]
    public void Pictures_cut_off_while_they_were_copied_are_said_in_a_sentence(bool isChecked)
    {
        using var folder = new TestFolder();
        string whole = PictureBook.FindFolder();
        byte[] index = File.ReadAllBytes(Path.Combine(whole, PictureBook.FileName));
        // Half an index is there to be opened but ends too early, as after a copy that was broken
        // off.
        File.WriteAllBytes(folder[PictureBook.FileName], index[..(index.Length / 2)]);
        // All else is whole, or that would be told.
        foreach (string sounds in new[] { "sounds", "music" })
        {
            Directory.CreateDirectory(folder[sounds]);
            File.Copy(Path.Combine(whole, sounds, "index.json"), folder[Path.Combine(sounds, "index.json")]);
        }
        var said = Assert.Throws<CannotStartException>(() => GameFiles.Read(folder.FullPath, () => isChecked));
        Assert.Matches(@"^Some game files are damaged\..*\(pictures: ", said.Message);
    }
}
