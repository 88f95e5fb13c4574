/*
 * Sets the language on the texts of a started game, then checks that the id challenge_002 gives a
 * title with 2 where that language wants it.
 */
using Engine;
using Xunit;

public sealed class ChallengeChapterTitleUiTests
{
    [Theory]
    [InlineData("en", "Chapter 2 Challenge Mode")]
    [InlineData("es-MX", "Modo Desafío · Capítulo 2")]
    public void Each_language_says_in_its_own_order_which_challenge_it_is(string language, string title)
    {
        using GameDriver driver = GameDriver.Start("dim");
        Game.Of<Texts>().Language = language;
        Assert.Equal(title, ChallengeChapterTitleUi.Of("challenge_002"));
    }
}
