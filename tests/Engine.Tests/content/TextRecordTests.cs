/*
 * Plants five small text files in a throwaway content folder, has them read, and compares both the
 * usable text and the full list of mistakes that the reading gathers in Content.
 */
using Engine;
using Xunit;

public sealed class TextRecordTests
{
    [Fact]
    public void Every_text_comes_in_both_languages_as_players_can_read_it()
    {
        using var folder = new PlantedContent();
        Content content = folder
            .With("texts/mail.json", """{ "mail.got": { "ko": "{1}에게서 {0:N0}개", "en": "{0} from {1}" } }""")
            .With("texts/shop.json", "{\n  \"shop.buy\": {\n    \"ko\": \"{0} 사기\",\n    \"en\": \"Buy\"\n  }\n}")
            .With("texts/inn.json", """{ "inn.full": { "ko": "만원", "en": "Full.\\nCome back." } }""")
            .With("texts/camp.json", "{\n  \"camp.rest\": { \"ko\": \"쉬기\" }\n}")
            .Read();
        Assert.Equal("{0} from {1}", content.Get<TextRecord>("mail.got").en);
        // The mistakes are expected by path, not in planting order. mail.json is missing from
        // them: both languages fill {0} and {1}, though in another order and format.
        Assert.Equal(
            [
                "texts/camp.json:2: TextRecord needs en (a text)",
                "texts/inn.json:1: inn.full: players would read the \\",
                "texts/shop.json:4: shop.buy: ko fills {0}, en fills nothing",
            ],
            content.Mistakes.Select(mistake => mistake.ToString())
        );
    }
}
