/*
 * Checks which sprites a tint setter dyes: those below its own object, or the listed targets
 * instead.
 */
using Engine;
using Xunit;

public sealed class TintSetterTests : IDisposable
{
    readonly GameDriver _ground = GameDriver.Start("ground").LayFloor(5, 5);

    public void Dispose() => _ground.Dispose();

    [Fact]
    public void A_dye_reaches_hidden_parts_and_leaves_the_tint_alone()
    {
        Sprite outer = new() { tint = Color.Clear },
            inner = new(),
            other = _ground.Make(new Sprite());
        TintSetter setter = _ground.Make(new TintSetter { tint = Color.Parse("#ff0000") }, outer);
        // The part joins after the setter was made and is switched off, so Apply must run again
        // and must look into hidden children too.
        new SceneObject("part", setter.Object) { IsOn = false }.Add(inner);
        setter.Apply();
        Assert.Equal((setter.tint, setter.tint, Color.Clear), (outer.dye, inner.dye, outer.tint));

        // With a target named, the sprite on the setter's own object keeps its white dye.
        _ground.Make(new TintSetter { tint = setter.tint, targetRenderers = [other] }, outer = new Sprite());
        Assert.Equal((Color.White, setter.tint), (outer.dye, other.dye));
    }
}
