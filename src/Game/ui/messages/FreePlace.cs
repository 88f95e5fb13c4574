using System.Numerics;
using Engine;

/// <summary>
/// Finds out where words hide the least in a run: beside the room if the window is wide, and else where
/// <see cref="FirstNotes"/> are read, or between those who stand there. The words may speak of somebody whom the player
/// should see.
/// </summary>
static class FreePlace
{
    /// <summary>
    /// How bad it is if words hide other words or the HUD, a fighter, red, an altar or an exit, or only the way to an
    /// exit and what else is of use.
    /// </summary>
    const int Read = 100,
        Seen = 2,
        OnTheWay = 1;

    /// <summary>In a wide window: between the hero's life and his board, on the canvas.</summary>
    const float BesideRoom = 40,
        BelowLife = 600;

    /// <summary>In others: beside the board and above the hero's numbers.</summary>
    const float BesideEdge = 20,
        AboveNumbers = 104;

    /// <summary>Further places lie below each other. The first one leaves the face of a boss free.</summary>
    const float HighestDepth = 288,
        BetweenDepths = 144;

    /// <summary>How far somebody, and the arch of a gate, are seen beside and above their place, in cells.</summary>
    static readonly Vector2 _body = new(0.5f, 1),
        _arch = new(0.8f, 1.8f);

    /// <summary>
    /// How far the words should move from their usual place. They stay there until they go, since words that keep
    /// moving are hard to read.
    /// </summary>
    public static Vector2 ShiftOf(Box words)
    {
        words.Shift = default;
        words.LayoutNow();
        if (GameManager.Instance.CurrentRoom is not { } room || words.Game.Drawing.Camera is not { } camera)
            return default;
        Area usual = words.AreaOnCanvas;
        return Places(words.Game.Screens, usual.Size)
                .MinBy(place => WeighHidden(words, new(place, usual.Size), room, camera)) - usual.Least;
    }

    /// <summary>How bad it is if words lie there; 0 if they hide nothing. Weighs nothing outside of a run.</summary>
    public static int Weigh(in Area words) =>
        GameManager.Instance.CurrentRoom is { } room && Game.Current.Drawing.Camera is { } camera
            ? WeighHidden(null, words, room, camera)
            : 0;

    /// <summary>The lower left corners that the words may have, the best one first.</summary>
    static IEnumerable<Vector2> Places(Screens screens, Vector2 size)
    {
        Area window = screens.Window;
        yield return WhenWide.IsWide(screens)
            ? new(window.Least.X + BesideRoom, window.Most.Y - BelowLife - size.Y)
            : new(window.Most.X - BesideEdge - size.X, window.Least.Y + AboveNumbers);
        for (float depth = HighestDepth; depth + size.Y < window.Size.Y; depth += BetweenDepths)
            yield return new((CanvasFit.Width - size.X) / 2, window.Most.Y - depth - size.Y);
    }

    /// <summary>
    /// How much words would hide there: the sum of the weights above. It is worst of all where the thumb that steers
    /// lies on them.
    /// </summary>
    /// <param name="words">What hides it, if that is one of the things that stay readable itself.</param>
    static int WeighHidden(Box? words, Area hidden, RoomController room, Camera camera)
    {
        CameraController eye = CameraController.Instance;
        if (Touches(eye.Thumb))
            return int.MaxValue;
        int weight = 0;
        if (Touches(eye.Corner) || Touches(eye.Bar) || Touches(eye.Goal))
            weight += Read;
        foreach (Box other in PopupCanvasManager.InstanceOrNone?.messages.Readable ?? [])
            if (other != words && hidden.Touches(other.AreaOnCanvas))
                weight += Read;
        weight += Seen * room.SpawnedEnemies.Count(foe => !foe.IsDie && IsHidden(foe));
        if (Red.LiesIn(new(camera.ToWorld(hidden.Least), hidden.Size / camera.UnitsPerCell)))
            weight += Seen;
        if (PartOverRoom.HidesAltar(hidden))
            weight += Seen;
        if (PartOverRoom.HidesThing(hidden))
            weight += OnTheWay;
        if (GameManager.Instance.ActivePlayer is not { } hero)
            return weight;
        if (IsHidden(hero))
            weight += Seen;
        foreach (Portal gate in room.portals)
            if (gate is { IsOpen: true, IsActive: true })
                weight += WeighGate(gate.Object.Position, hero.Object.Position);
        return weight;

        bool Touches(Area? part) => part is { } area && hidden.Touches(area);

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
