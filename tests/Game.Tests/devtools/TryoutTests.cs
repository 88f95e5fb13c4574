/*
 * Starts the try-out scenes with the developer flag set, and checks that the keys and the purse on
 * the screen work there. The key test takes its scenes from the shared templates, so a new
 * template with the prefix is tested without a change here. Each case has a driver of its own,
 * disposed at its end.
 */
using Engine;
using Xunit;

public sealed class TryoutTests
{
    const string Prefix = "scene-";

    /// <summary>
    /// A template named "scene-x" gives the case "x", the short form that GameDriver.Start is given
    /// here.
    /// </summary>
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
        // Relies on the order of the enum: all values from A up to F12 are pressed.
        for (Key key = Key.A; key <= Key.F12; key++)
            driver.Press(key);
    }

    /// <summary>These runs begin without a camp.</summary>
    [Theory]
    [InlineData("rooms")]
    [InlineData("special")]
    [InlineData("stage")]
    public void A_run_to_try_out_shows_its_purse(string scene)
    {
        using var driver = GameDriver.Start(scene, isDeveloper: true);
        driver.Run(2);
        ItemManager purse = ItemManager.Instance;
        ItemDisplayUI shown = driver.Find<ItemDisplayUI>();
        Assert.True(purse.Pickaxes > 0);
        Assert.Equal(
            ($"{purse.Gold}", $"{purse.Keys}", $"{purse.Pickaxes}"),
            (shown.goldText.Value, shown.keyText.Value, shown.pickaxeText.Value)
        );
    }
}
