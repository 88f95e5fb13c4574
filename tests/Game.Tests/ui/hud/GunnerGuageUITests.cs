/*
 * Builds a gauge from bare scene objects and checks that its filling stays between empty and full
 * and changes colour with the gatling mode.
 */
using Engine;
using Xunit;

public sealed class GunnerGuageUITests : IDisposable
{
    readonly GameDriver _driver = GameDriver.Start("ground");

    public void Dispose() => _driver.Dispose();

    [Fact]
    public void It_fills_between_its_ends_and_has_its_own_colour_for_the_gatling()
    {
        var box = new SceneObject("Gauge", _driver.Game.Tree.Root);
        Image filling = new SceneObject("Filling", box).Add(new Image());
        Slider slider = box.Add(new Slider { fill = filling });
        var gauge = box.Add(new GunnerGuageUI { slider = slider, gatlingColor = new(1, 0, 0) });
        gauge.Initizlize();
        // 1.7 must end as 1, and -0.2 further down as 0. No step follows the second pair, so those
        // setters have to act at once.
        gauge.SetGauge(1.7f);
        gauge.SetGatlingMode(true);
        _driver.Step();
        Assert.Equal((1f, new Color(1, 0, 0)), (filling.filled, filling.tint));
        gauge.SetGauge(-0.2f);
        gauge.SetGatlingMode(false);
        Assert.Equal((0f, Color.White), (filling.filled, filling.tint));
    }
}
