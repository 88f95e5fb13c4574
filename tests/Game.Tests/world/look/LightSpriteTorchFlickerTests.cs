/*
 * Checks that a flickering torch changes the radius of its light within set bounds, or leaves it
 * nearly still when shaking is off.
 */
using Engine;
using Xunit;

public sealed class LightSpriteTorchFlickerTests : IDisposable
{
    readonly GameDriver _ground = GameDriver.Start("ground").LayFloor(5, 5);

    public void Dispose() => _ground.Dispose();

    [Theory]
    [InlineData(true)]
    [InlineData(false)]
    public void A_torch_breathes_within_its_bounds_and_stops_at_rest(bool shakes)
    {
        var light = new RoomLight { radius = 2 };
        LightSpriteTorchFlicker torch = _ground.Make(
            new LightSpriteTorchFlicker
            {
                shakeRadius = shakes,
                radiusMinMultiplier = 0.5f,
                radiusMaxMultiplier = 1.5f,
            },
            light
        );
        HashSet<float> seen = [];
        for (int i = 0; i < 60; i++)
        {
            _ground.Run(0.1f);
            // The base radius 2 times 0.5 and 1.5 gives the bounds 1 and 3.
            Assert.InRange(light.radius, 1, 3);
            seen.Add(light.radius);
        }
        Assert.Equal(shakes, seen.Count > 30);
        // A mere tremble is not enough: over six seconds the radius must span more than 0.5.
        Assert.True(!shakes || seen.Max() - seen.Min() > 0.5f);
        Assert.Equal(0, Garbage.Of(() => _ground.Run(1)));
        torch.IsOn = false;
        // Switching off restores the base radius at once, without another run.
        Assert.Equal(2, light.radius);
    }
}
