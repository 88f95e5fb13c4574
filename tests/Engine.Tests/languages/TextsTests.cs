using Engine;
using Xunit;

public sealed class TextsTests
{
    [Fact]
    public void A_text_that_can_not_be_filled_is_seen_and_ends_no_game()
    {
        var log = new TestLog();
        using var game = new Game(log: log);
        using var folder = new PlantedContent();
        var texts = new Texts(folder.With("texts/mail.json", """{ "mail.got": { "ko": "{1}에게서 {0}개", "en": "{0} from {1}" } }""").Read()) { Language = "en" };
        game.Add(texts);
        Assert.Equal(("3 from you", "{0} from {1}", "mail.lost"), (texts.Format("mail.got", 3, "you"), texts.Format("mail.got", 3), texts.Format("mail.lost", 3)));
        Text text = new SceneObject("text").Add<Text>();
        text.WriteBy(() => throw new InvalidOperationException("no hero"));
        Assert.Equal("", text.Value);
        Assert.Equal(2, log.Errors.Count);
    }
}
