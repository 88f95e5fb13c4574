/*
 * Checks the topic name for each language code: case and separators are evened out, and an empty
 * code or a language without a topic falls back to English.
 */
using Xunit;

public sealed class PushTopicsTests
{
    [Theory]
    [InlineData("ko", "lang_ko")]
    [InlineData("pt_BR", "lang_pt_br")]
    [InlineData("zh-Hant", "lang_zh_hant")]
    [InlineData("zh_TW", "lang_zh_hant")]
    [InlineData("zh-Hant-TW", "lang_zh_hans")]
    [InlineData("ru", "lang_en")]
    [InlineData("es-419", "lang_en")]
    [InlineData("es-MX", "lang_es")]
    [InlineData("", "lang_en")]
    public void Each_language_has_its_topic(string code, string topic) =>
        Assert.Equal(topic, PushTopics.ToLanguageTopicName(code));
}
