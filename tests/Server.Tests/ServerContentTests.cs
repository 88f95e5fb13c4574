using System.Globalization;
using Server;
using Xunit;

public sealed class ServerContentTests : IDisposable
{
    readonly TestFolder _folder = new();

    public void Dispose() => _folder.Dispose();

    [Theory]
    [InlineData("modes/raids", """{ "configId": "border_six", "bossHealth": 9 }""", "configId: ", "found border_six")]
    [InlineData("economy", """{ "gains": [{ "aDay": 1, "gives": 0 }] }""", "gives: ", "found 0")]
    [InlineData(
        "notices",
        """{ "fair": { "title": { "ko": "장", "en": "Fair" }, "text": { "ko": "장", "en": "Fair" }, "to": "soon" } }""",
        "to: ",
        "found soon"
    )]
    public void A_mistake_names_the_field_that_is_wrong(string subject, string text, string field, string found)
    {
        string home = _folder[subject];
        Directory.CreateDirectory(home);
        File.WriteAllText(Path.Combine(home, "new.json"), text);
        string told = Assert.Throws<InvalidDataException>(() => ServerContent.Read(_folder.FullPath)).Message;
        Assert.Contains(field, told);
        Assert.Contains(found, told);
    }

    [Fact]
    public void A_day_is_right_whatever_calendar_the_machine_has()
    {
        Directory.CreateDirectory(_folder["notices"]);
        File.WriteAllText(
            _folder["notices/new.json"],
            """{ "fair": { "title": { "ko": "", "en": "" }, "text": { "ko": "", "en": "" }, "to": "2026-12-31" } }"""
        );
        CultureInfo own = CultureInfo.CurrentCulture;
        // Here the last month has 30 days at most.
        CultureInfo.CurrentCulture = new("fa-IR");
        try
        {
            Assert.Equal("2026-12-31", ServerContent.Read(_folder.FullPath).Get<Notice>("fair").to);
        }
        finally
        {
            CultureInfo.CurrentCulture = own;
        }
    }
}
