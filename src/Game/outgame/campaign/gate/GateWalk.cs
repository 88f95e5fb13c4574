using System.Collections;
using System.Numerics;
using Engine;

/// <summary>The hero walks up to a wall, and later through its arch into the light.</summary>
public sealed class GateWalk : Component
{
    const float Rise = 40,
        RiseSeconds = 0.2f,
        HopSeconds = 0.3f,
        HopHeight = 90,
        LightSeconds = 0.25f,
        FirstLight = 0.1f,
        FarWall = 0.96f;

    public required FigureImage hero;
    public required Box wall;

    /// <summary>The panel with all choices. It rises in front of the wall.</summary>
    public required Box below;

    /// <summary>Grows over everything when the hero goes in.</summary>
    public required Image light;

    /// <summary>How far the hero goes, from where he stands.</summary>
    public Vector2 step = new(250, 120);

    Box Standing => hero.Object.Need<Box>();

    public void Come(float wallSeconds, float fadeSeconds)
    {
        light.Object.IsOn = false;
        Standing.Shift = default;
        wall.Object.LocalScale = new(FarWall);
        wall.Object.ScaleTo(1, wallSeconds).With(Ease.OutCubic).InRealTime();
        below.Shift = new(0, -Rise);
        Game.Tweens.ValueTo(
                below,
                () => below.Shift.Y,
                height => below.Shift = new(0, height),
                0,
                RiseSeconds + fadeSeconds
            )
            .With(Ease.OutCubic)
            .InRealTime();
    }

    public IEnumerator Co_GoIn()
    {
        Box hopping = Standing;
        Game.Tweens.Run(hopping, HopSeconds, part =>
                hopping.Shift = new(step.X * part, step.Y * part + HopHeight * 4 * part * (1 - part))
            )
            .InRealTime();
        yield return Wait.RealSeconds(HopSeconds - LightSeconds / 2);
        light.Object.IsOn = true;
        light.Object.LocalScale = new(FirstLight);
        yield return light.Object.ScaleTo(1, LightSeconds).With(Ease.InCubic).InRealTime();
    }
}
