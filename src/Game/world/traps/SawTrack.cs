using System.Numerics;
using Engine;

/// <summary>
/// Draws the plate of a redirector and the rail from it to the next one. The plate is lit while a saw is on its way to
/// it.
/// </summary>
public sealed class SawTrack : Component
{
    const float HalfRail = 0.5f;

    public required Sprite plate,
        arrow;
    public required Picture plateReady,
        arrowReady,
        rail,
        railHigh,
        end,
        endHigh;

    Picture? _plateDark,
        _arrowDark;

    /// <summary>The plate to which this one sends saws.</summary>
    public SawTrack? Next { get; private set; }

    /// <summary>The next plate in that direction.</summary>
    public static SawTrack? Ahead(RoomController room, Vector2 from, SawDirection way)
    {
        var all = new List<SawTrack>();
        room.Object.GetAllInChildren(all);
        SawTrack? nearest = null;
        float least = float.MaxValue;
        foreach (SawTrack one in all)
        {
            Vector2 there = one.Object.Position - from;
            float ahead = Vector2.Dot(there, way.ToVector());
            if (ahead < HalfRail || ahead >= least || (there - way.ToVector() * ahead).Length() > HalfRail)
                continue;
            nearest = one;
            least = ahead;
        }
        return nearest;
    }

    public void Light(bool isLit) =>
        (plate.picture, arrow.picture) = isLit ? (plateReady, arrowReady) : (_plateDark, _arrowDark);

    protected override void Created() => (_plateDark, _arrowDark) = (plate.picture, arrow.picture);

    protected override void Started()
    {
        SawDirection direction = Object.Need<SawRedirector>().targetDirection;
        Vector2 way = direction.ToVector();
        arrow.Object.LocalAngle = Angles.Of(way);
        if (Ahead(Object.NeedInParents<RoomController>(), Object.Position, direction) is not { } next)
            return;
        Next = next;
        // There are rails only along rows and columns.
        if (way.X * way.Y != 0)
            return;
        int cells = (int)MathF.Round(Vector2.Distance(next.Object.Position, Object.Position));
        Put(end, endHigh, default, way);
        for (int i = 1; i < cells; i++)
            Put(rail, railHigh, way * i, way);
        Put(end, endHigh, way * cells, -way);
    }

    void Put(Picture flat, Picture high, Vector2 place, Vector2 way) =>
        new SceneObject("Rail", Object)
        {
            LocalPosition = place,
            LocalScale = new(way.X < 0 ? -1 : 1, way.Y < 0 ? -1 : 1),
        }.Add(
            new Sprite
            {
                picture = way.X != 0 ? flat : high,
                centred = true,
                order = plate.order - 1,
            }
        );
}
