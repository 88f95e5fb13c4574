/*
 * Checks how Texts picks a language, falls back to others and fills numbers and words into a text.
 * Each test plants small JSON files in a folder, reads them into a Content and builds Texts on it.
 * Where errors are logged or static members such as Texts.Colon are used, a Game has to exist and,
 * for the latter, the Texts must have been added to it.
 */
using Engine;
using Xunit;

public sealed class TextsTests
{
    /// <summary>
    /// Portuguese comes twice: pt-PT is based on pt-BR, so what the first lacks is looked for in
    /// the second.
    /// </summary>
    const string Languages = """
        { "ko-KR": { "title": "한국어", "hello": "안녕!" }, "en-US": { "title": "English", "hello": "Hello!" },
          "pt-BR": { "title": "Português", "hello": "Oi!" },
          "pt-PT": { "title": "Português", "hello": "Olá!", "basedOn": "pt-BR" } }
        """;

    [Fact]
    public void A_text_that_can_not_be_filled_is_seen_and_ends_no_game()
    {
        var log = new TestLog();
        using var game = new Game(log: log);
        using var folder = new PlantedContent();
        var texts = new Texts(
            folder
                .With("languages/languages.json", Languages)
                .With("texts/mail.json", """{ "mail.got": { "ko": "{1}에게서 {0}개", "en": "{0} from {1}" } }""")
                .Read()
        )
        {
            Language = "en",
        };
        game.Add(texts);
        // Too few values leave the text unfilled, and an unknown name is shown as itself. Either
        // way the player sees something and no exception gets out.
        Assert.Equal(
            ("3 from you", "{0} from {1}", "mail.lost"),
            (texts.Format("mail.got", 3, "you"), texts.Format("mail.got", 3), texts.Format("mail.lost", 3))
        );
        Text text = new SceneObject("text").Add<Text>();
        text.WriteBy(() => throw new InvalidOperationException("no hero"));
        // The function that writes the text threw, so its value stays empty.
        Assert.Equal("", text.Value);
        Assert.Equal(2, log.Errors.Count);
    }

    [Fact]
    public void Numbers_and_their_signs_stand_apart_where_the_language_wants_it()
    {
        using var game = new Game();
        using var folder = new PlantedContent();
        const string French = """
            { "ko-KR": { "title": "한국어", "hello": "안녕!" }, "en-US": { "title": "English", "hello": "Hello!" },
              "fr-FR": { "title": "Français", "hello": "Salut !", "percent": "\u00a0%", "colon": "\u00a0: " } }
            """;
        var texts = new Texts(folder.With("languages/languages.json", French).Read());
        game.Add(texts);
        var written = new List<string>();
        // English gives neither sign, so it gets the plain ": " and "%"; French brings its own.
        // The static members follow the language chosen last.
        foreach (string language in (string[])["en", "fr"])
        {
            texts.Language = language;
            written.Add($"Or{Texts.Colon}5{Texts.Percent}");
        }
        Assert.Equal(["Or: 5%", "Or\u00a0: 5\u00a0%"], written);
    }

    /// <summary>
    /// The three forms are for one, for a few and for many. 1021 ends in 21 and takes the first, 2
    /// and the fraction 1.5 take the second, but 11 and 12 take the third in spite of their last
    /// digit, as does a word. The # stands for the number as it is written, with its comma in
    /// 1,021.
    /// </summary>
    [Theory]
    [InlineData(1, "1 сундук")]
    [InlineData(2, "2 сундука")]
    [InlineData(1.5f, "1.5 сундука")]
    [InlineData(5, "5 сундуков")]
    [InlineData(11, "11 сундуков")]
    [InlineData(12L, "12 сундуков")]
    [InlineData(1021, "1,021 сундук")]
    [InlineData("много", "много сундуков")]
    public void A_number_brings_the_form_of_its_word(object number, string expected) =>
        Assert.Equal(expected, Texts.Fill("{0:# сундук|# сундука|# сундуков}", number));

    [Fact]
    public void A_language_is_read_when_it_is_chosen_and_lacks_nothing_since_others_stand_in()
    {
        using var folder = new PlantedContent();
        Content content = folder
            .With("languages/languages.json", Languages)
            .With(
                "texts/bus.json",
                """{ "bus": { "ko": "버스", "en": "Bus" }, "train": { "ko": "기차", "en": "Train" },"""
                    + """ "boat": { "ko": "배", "en": "Boat" } }"""
            )
            .With("languages/pt-BR/bus.json", """{ "bus": "Ônibus", "train": "Trem" }""")
            .With("languages/pt-PT/bus.json", """{ "bus": "Autocarro", "train": "Comboio" }""")
            .Read();
        Assert.Empty(content.Mistakes);
        var texts = new Texts(content);
        var seen = new List<string>();
        texts.Changed += () =>
            seen.Add(
                $"{texts.Edition} {texts.Language}: {texts.Get("bus")}, {texts.Get("train")}, {texts.Get("boat")}"
            );
        // Takes "train" out of the file after the content was read. That pt-PT then shows "Trem"
        // from pt-BR and not "Comboio" proves that a language's file is read only when it is
        // chosen.
        folder.With("languages/pt-PT/bus.json", """{ "bus": "Autocarro" }""");
        // Six choices bring four changes. "pt" leads to pt-BR, and xx-XX, en and en-US together
        // bring just one change, to en-US, because a choice that ends at the present language
        // tells nothing.
        foreach (string language in (string[])["pt", "pt-PT", "xx-XX", "en", "en-US", "ko"])
            texts.Language = language;
        Assert.Equal(
            [
                "1 pt-BR: Ônibus, Trem, Boat",
                "2 pt-PT: Autocarro, Trem, Boat",
                "3 en-US: Bus, Train, Boat",
                "4 ko-KR: 버스, 기차, 배",
            ],
            seen
        );
    }
}
