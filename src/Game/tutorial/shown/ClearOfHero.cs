using System.Numerics;
using Engine;

/// <summary>
/// Moves a part of the HUD down when it would hide the hero. In wide windows the HUD lies beside the room, but in a
/// wide room the hero can walk under it.
/// </summary>
public sealed class ClearOfHero : Component
{
    /// <summary>What a hero covers of the canvas, and its lower left corner seen from his feet.</summary>
    static readonly Vector2 _heroSize = new(180, 220),
        _heroCorner = new(-90, -30);

    /// <summary>How far the part moves down, in canvas units.</summary>
    public float lower = 300;

    /// <summary>The higher, the faster it moves.</summary>
    public float speed = 5;

    protected override void LateUpdate()
    {
        Box box = Object.Need<Box>();
        float wanted = WhenWide.IsWide(Game.Screens) && IsOverHero(box) ? -lower : 0;
        box.Shift = new(0, float.Lerp(box.Shift.Y, wanted, speed * Clock.StepSeconds));
    }

    /// <summary>Whether the part would hide the hero if it lay in its usual place.</summary>
    static bool IsOverHero(Box box)
    {
        if (GameManager.Instance.ActivePlayer is not { } hero)
            return false;
        Camera camera = box.Game.Drawing.Camera!; // Where there is a hero, there is a camera.
        Area now = box.AreaOnCanvas;
        Vector2 feet = camera.ToCanvas(hero.Object.Position);
        return new Area(now.Least - box.Shift, now.Size).Touches(new(feet + _heroCorner, _heroSize));
    }
}
