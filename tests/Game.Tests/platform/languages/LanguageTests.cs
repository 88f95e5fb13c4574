/*
 * Checks how the starting language is chosen from a stored choice and the language of the system,
 * and what the text helpers return when a text is missing. The helpers look texts up in the
 * running game, so that test starts one game without content and then one in English.
 */
using Engine;
using Xunit;

public sealed class LanguageTests
{
    /// <summary>
    /// A blank choice, or one that isn't on offer, gives way to the system's language. That needs
    /// no exact match: en-GB leads to en-US, and zh_MO to the traditional zh-TW. Null means that
    /// nothing on offer comes close.
    /// </summary>
    [Theory]
    [InlineData("ko-KR", "de-DE", "ko-KR")]
    [InlineData("  ", "en-GB", "en-US")]
    [InlineData("xx-XX", "ko", "ko-KR")]
    [InlineData("", "zh_MO", "zh-TW")]
    [InlineData("", "zh-Hant-HK", "zh-TW")]
    [InlineData("", "zh-Hans-CN", "zh-CN")]
    [InlineData("", "sv-SE", null)]
    public void The_game_starts_in_the_chosen_language_or_the_closest_to_the_systems(
        string chosen,
        string system,
        string? expected
    )
    {
        var store = new KeyValueStore(new ForgetfulFiles());
        store.SetText("pref_locale_code", chosen);
        Assert.Equal(
            expected,
            MorvekSystemLocaleSelector.GetStartupLocale(["ko-KR", "en-US", "zh-CN", "zh-TW"], store, system)
        );
    }

    [Fact]
    public void A_language_that_the_game_lacks_is_not_chosen() =>
        Assert.Null(
            MorvekSystemLocaleSelector.GetStartupLocale(["ko-KR", "en-US"], new(new ForgetfulFiles()), "zh_MO")
        );

    [Fact]
    public void A_missing_text_shows_what_the_caller_gives()
    {
        using (new Game(log: new TestLog()))
            Assert.Equal("{0} 층", UiLocalizationHelper.OxLocFormatOrFallback("settings.done", "{0} 층"));
        using var driver = GameDriver.Start(language: "en");
        Assert.Equal("Done", UiLocalizationHelper.LocOrFallback("settings.done", "멈춤"));
        Assert.Equal("Done", UiLocalizationHelper.OxLocFormatOrFallback("settings.done", "{0} 층"));
        // Without arguments the fallback is returned as it stands, placeholder included.
        Assert.Equal("{0} 층", UiLocalizationHelper.OxLocFormatOrFallback("no.such.text", "{0} 층"));
        Assert.Equal("3 층", UiLocalizationHelper.OxLocFormatOrFallback("no.such.text", "{0} 층", 3));
        // One argument fills only {0}, so {1} makes the formatting throw. The helper passes that
        // on to the caller.
        Assert.Throws<FormatException>(() => UiLocalizationHelper.OxLocFormatOrFallback("no.such.text", "{1} 층", 3));
    }
}
