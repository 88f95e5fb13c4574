/*
 * Plants one English text and a German file for it, and checks which mistake TranslationCheck
 * finds there. Each case runs twice, with the language marked as complete and as not complete,
 * because mistakes are reported only for a complete one.
 */
using Engine;
using Xunit;

public sealed class TranslationCheckTests
{
    [Theory]
    [InlineData("""{ "gold": "<b>{0}</b> Gold" }""", null)]
    [InlineData("""{ "gold": "<b>Gold</b>" }""", "fills nothing, English fills {0}")]
    [InlineData("""{ "gold": "{0} Gold" }""", "has no marks, English has </b> <b>")]
    [InlineData("""{ "gold": "<b>{0}</b> Gold", "silver": "Silber" }""", "no text of the game is called so")]
    [InlineData("""{ "gold": "<b>{0}</b> Gold", "gold": "<b>{0}</b>" }""", "stands twice in this language")]
    [InlineData("""{ "gold": "<b>{0}</b> Gold \u0E01" }""", "no font has \u0E01")]
    [InlineData("""{ "gold": "<b>{0}</b>\\nGold" }""", "players would read the \\")]
    [InlineData("{}", "\"gold\" is missing in de-DE: <b>{0}</b> gold")]
    public void A_complete_language_is_checked(string german, string? mistake)
    {
        foreach (bool isComplete in (bool[])[true, false])
        {
            using var folder = new PlantedContent();
            // The text under texts/developers has no German in any case and is still never
            // reported, so such texts need no translation.
            ContentReader reader = folder
                .With(
                    "languages/languages.json",
                    $$"""{ "de-DE": { "isComplete": {{(isComplete ? "true" : "false")}} } }"""
                )
                .With("texts/purse.json", """{ "gold": { "ko": "<b>골드</b> {0}", "en": "<b>{0}</b> gold" } }""")
                .With("texts/developers/page.json", """{ "page": { "ko": "쪽", "en": "Page" } }""")
                .With("languages/de-DE/purse.json", german)
                .Reader();
            var check = new TranslationCheck(
                reader.Read(),
                reader,
                new Fonts(Path.Combine(ContentFolder.Find(), "fonts"))
            );
            // Both searches are joined, so a mistake found by both would count twice and fail the
            // check for a single one. Only the end is compared, as the message may begin with its
            // place.
            string[] found =
            [
                .. check.FindInComplete().Concat(check.FindMissingInComplete()).Select(static wrong => wrong.Text),
            ];
            if (mistake is null || !isComplete)
                Assert.Empty(found);
            else
                Assert.EndsWith(mistake, Assert.Single(found));
        }
    }
}
