using System.Numerics;
using Engine;

/// <summary>Where its box lies beside the room, it stays as high as the hero, whom a player looks at.</summary>
public sealed class HeroHeight : Component
{
    /// <summary>From the middle of the canvas: above the board of blessings, and below the hero's life.</summary>
    public float lowest = -380, highest = 560;

    /// <summary>The part of the way that it makes up for, by the second.</summary>
    public float speed = 5;

    /// <summary>As far above or below him it lies as soon as he comes to the edge of a wide room, and would be behind it.</summary>
    public float pastHero = 260;

    protected override void LateUpdate()
    {
        if (Object.Get<Box>() is not { } box) return;
        if (Object.Get<WhenWide>() is not { IsWideNow: true } || Game.Drawing.Camera is not { } camera || GameManager.InstanceOrNone?.ActivePlayer is not { } hero)
        {
            box.Shift = default;
            return;
        }
        const float HalfHero = 90;
        Vector2 place = camera.ToCanvas(hero.Object.Position);
        float height = Math.Clamp(place.Y - CanvasFit.Height / 2, lowest, highest);
        if (place.X - HalfHero < box.AreaOnCanvas.Most.X) height += height + pastHero > highest ? -pastHero : pastHero;
        box.Shift = new(0, float.Lerp(box.Shift.Y, height, Math.Clamp(speed * Clock.StepSeconds, 0, 1)));
    }
}
