using Engine;
using Xunit;

public sealed class TryoutTests
{
    const string Prefix = "scene-";

    public static TheoryData<string> Scenes =>
        [
            .. GameDriver
                .SharedContent.All<Template>()
                .Select(static template => template.Name)
                .Where(static name => name.StartsWith(Prefix, StringComparison.Ordinal))
                .Select(static name => name[Prefix.Length..]),
        ];

    /// <summary>What a key brings has all its parts, in the real scenes too. The driver hears of any mistake.</summary>
    [Theory]
    [MemberData(nameof(Scenes))]
    public void A_developer_presses_each_key_in_each_scene(string scene)
    {
        using var driver = GameDriver.Start(scene, isDeveloper: true);
        for (Key key = Key.A; key <= Key.F12; key++)
            driver.Press(key);
    }
}
