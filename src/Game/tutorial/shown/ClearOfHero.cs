using System.Numerics;
using Engine;

/// <summary>
/// Moves a part of the HUD down where it would hide the hero: in wide windows it lies beside the room, and he can come
/// to the edge of a wide room.
/// </summary>
public sealed class ClearOfHero : Component
{
    /// <summary>What a hero covers of the canvas, and its lower left corner seen from his feet.</summary>
    static readonly Vector2 _heroSize = new(180, 220),
        _heroCorner = new(-90, -30);

    public float lower = 300;

    /// <summary>How much of the rest of its way it makes in a second: the higher, the sooner.</summary>
    public float speed = 5;

    protected override void LateUpdate()
    {
        Box box = Object.Need<Box>();
        float wanted = WhenWide.IsWide(Game.Screens) && IsOverHero(box) ? -lower : 0;
        box.Shift = new(0, float.Lerp(box.Shift.Y, wanted, speed * Clock.StepSeconds));
    }

    /// <summary>Whether it would hide the hero in its usual place, wherever it lies now.</summary>
    static bool IsOverHero(Box box)
    {
        if (box.Game.Drawing.Camera is not { } camera || GameManager.Instance.ActivePlayer is not { } hero)
            return false;
        Area now = box.AreaOnCanvas;
        Vector2 feet = camera.ToCanvas(hero.Object.Position);
        return new Area(now.Least - box.Shift, now.Size).Touches(new(feet + _heroCorner, _heroSize));
    }
}
