using Xunit;

public sealed class HeroDictionaryEntryTests
{
    /// <summary>Saves know stories by their ids, so of two with the same one nobody would see the second.</summary>
    [Fact]
    public void A_copied_story_needs_an_id_of_its_own()
    {
        using var folder = new PlantedContent(typeof(HeroDictionaryEntry).Assembly);
        Content content = folder
            .With("texts/watch.json", """{ "watch": { "ko": "파수", "en": "Watch" } }""")
            .With("heroes/stories/first.json", """{ "id": "watch", "localizedTitle": "watch" }""")
            .With("heroes/stories/second.json", """{ "id": "watch", "localizedTitle": "watch" }""")
            .Read();
        Assert.Contains("second.json", $"{Assert.Single(content.Mistakes)}");
    }
}
