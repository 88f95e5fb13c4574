using System.Numerics;
using Engine;

/// <summary>
/// Finds out where a message hides the least of a run's room. It may speak of somebody there, whom the player should
/// see.
/// </summary>
static class MessageDepth
{
    /// <summary>How bad it is if a message hides a fighter or an exit, or only the way to an exit.</summary>
    const int Seen = 2,
        OnTheWay = 1;

    /// <summary>
    /// How far below their usual place messages may appear in a run. The first one leaves the face of a boss free; the
    /// others are used when a message would hide somebody there.
    /// </summary>
    static readonly IReadOnlyList<float> _depths = [288, 576, 864, 1152, 1440];

    /// <summary>The size of a message with four lines.</summary>
    static readonly Vector2 _hidden = new(960, 240);

    /// <summary>How far somebody, and the arch of a gate, are seen beside and above their place, in cells.</summary>
    static readonly Vector2 _body = new(0.5f, 1),
        _arch = new(0.8f, 1.8f);

    /// <summary>How far below its usual place the message should appear, in canvas units.</summary>
    public static float Find(SystemMessageUI toast) => _depths.MinBy(depth => WeighHidden(toast, depth));

    /// <summary>
    /// How much of the room a message would hide at that depth: the sum of the weights above. It is worst of all where
    /// the window cuts the message off, or the thumb that steers lies on it.
    /// </summary>
    static int WeighHidden(SystemMessageUI toast, float depth)
    {
        if (GameManager.Instance.CurrentRoom is not { } room)
            return 0;
        Camera camera = toast.Game.Drawing.Camera!; // Where there is a room, there is a camera.
        float top = CanvasFit.Height + toast.Object.Need<Box>().at.Offset.Y - depth;
        Vector2 size = _hidden * toast.Object.LocalScale;
        var hidden = new Area(new((CanvasFit.Width - size.X) / 2, top - size.Y), size);
        bool isOutside = hidden.Least.Y < toast.Game.Screens.Window.Least.Y,
            isUnderThumb = CameraController.Instance.Thumb is { } thumb && hidden.Touches(thumb);
        if (isOutside || isUnderThumb)
            return int.MaxValue;
        int weight = Seen * room.SpawnedEnemies.Count(foe => !foe.IsDie && IsHidden(foe));
        if (GameManager.Instance.ActivePlayer is not { } hero)
            return weight;
        if (IsHidden(hero))
            weight += Seen;
        foreach (Portal gate in room.portals)
            if (gate is { IsOpen: true, IsActive: true })
                weight += WeighGate(gate.Object.Position, hero.Object.Position);
        return weight;

        bool IsHidden(Character one) =>
            hidden.Touches(AreaBetween(one.Object.Position - _body / 2, one.Object.Position + _body));

        // The camera follows the hero. While he walks to a gate, that moves on the screen towards where he is seen now.
        int WeighGate(Vector2 gate, Vector2 hero)
        {
            Area arch = AreaBetween(gate - _arch / 2, gate + _arch);
            return hidden.Touches(arch) ? Seen
                : hidden.Touches(arch.With(AreaBetween(hero, hero))) ? OnTheWay
                : 0;
        }

        Area AreaBetween(Vector2 least, Vector2 most) =>
            new(camera.ToCanvas(least), camera.ToCanvas(most) - camera.ToCanvas(least));
    }
}
