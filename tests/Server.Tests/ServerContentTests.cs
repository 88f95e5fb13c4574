using Server;
using Xunit;

public sealed class ServerContentTests : IDisposable
{
    readonly TestFolder _folder = new();

    public void Dispose() => _folder.Dispose();

    [Theory]
    [InlineData("modes/raids", """{ "configId": "border_six", "bossHealth": 9 }""", "configId: ", "found border_six")]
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
}
