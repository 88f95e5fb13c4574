/*
 * Checks which language the server picks for a code: case doesn't matter, Hong Kong and Macau
 * share zh-TW, and bare pt means Brazil.
 */
using Server;
using Xunit;

public sealed class WordsTests
{
    [Theory]
    [InlineData("zh-tw", "zh-TW")]
    [InlineData("zh-hk, en;q=0.8", "zh-TW")]
    [InlineData("zh-Hant-MO", "zh-TW")]
    [InlineData("zh-sg", "zh-CN")]
    [InlineData("pt-pt", "pt-PT")]
    [InlineData("pt", "pt-BR")]
    public void A_code_means_the_same_language_in_any_spelling(string asked, string language) =>
        Assert.Equal(language, Words.In(OneAccount.Content, asked).Language);
}
