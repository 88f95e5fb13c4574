/*
 * Builds a row of four icons by hand and checks how the energy bar spreads the hero's energy over
 * them, also after the row was switched off and on.
 */
using Engine;
using Xunit;

public sealed class EnergyBarUITests : IDisposable
{
    readonly GameDriver _driver = GameDriver.Start("ground");

    public void Dispose() => _driver.Dispose();

    [Fact]
    public void Energy_fills_one_icon_after_the_other()
    {
        Player hero = _driver.Put<Player>("warrior", 4, 4);
        hero.AttributeSystem.SetBaseStat(StatType.Energy, 25);
        hero.AttributeSystem.ForceRecalculate();
        var row = new SceneObject("Energy");
        List<Image> icons = [.. Enumerable.Range(0, 4).Select(i => new SceneObject($"{i}", row).Add(new Image()))];
        row.Add(new EnergyBarUI { icons = icons }).Initialize(hero);
        _driver.Run(0.4f);
        // Each icon stands for 10 energy: 25 fills two, leaves the third at half alpha and
        // switches the fourth off.
        Assert.Equal(
            [(true, 1), (true, 1), (true, 0.5f), (false, 1)],
            icons.Select(icon => (icon.Object.IsOn, icon.tint.A))
        );
        // The gauge still follows the hero after it was hidden for a while.
        row.IsOn = false;
        row.IsOn = true;
        hero.AttributeSystem.SetBaseStat(StatType.Energy, 35);
        hero.AttributeSystem.ForceRecalculate();
        // No step is run before this, so the bar must follow within the recalculation itself.
        Assert.True(icons[3].Object.IsOn);
    }
}
