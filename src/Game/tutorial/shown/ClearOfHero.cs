using System.Numerics;
using Engine;

/// <summary>
/// Has one place beside the room. Only where a hero comes to the edge of a wide one, and would be behind it, it lies
/// lower.
/// </summary>
public sealed class ClearOfHero : Component
{
    /// <summary>What a hero covers of the canvas, and its lower left corner seen from his feet.</summary>
    static readonly Vector2 _heroSize = new(180, 220),
        _heroCorner = new(-90, -30);

    public float lower = 300;

    /// <summary>The part of the way that it makes up for, by the second.</summary>
    public float speed = 5;

    protected override void LateUpdate()
    {
        if (Object.Get<Box>() is not { } box)
            return;
        float wanted = WhenWide.IsWide(Game.Screens) && IsOverHero(box) ? -lower : 0;
        box.Shift = new(0, float.Lerp(box.Shift.Y, wanted, Math.Clamp(speed * Clock.StepSeconds, 0, 1)));
    }

    /// <summary>In its own place, wherever it lies now.</summary>
    static bool IsOverHero(Box box)
    {
        if (box.Game.Drawing.Camera is not { } camera || GameManager.Instance.ActivePlayer is not { } hero)
            return false;
        Area now = box.AreaOnCanvas;
        Vector2 feet = camera.ToCanvas(hero.Object.Position);
        return new Area(now.Least - box.Shift, now.Size).Touches(new(feet + _heroCorner, _heroSize));
    }
}
