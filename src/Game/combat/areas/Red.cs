using Engine;

/// <summary>
/// The cells that something is about to hit, and those that were red until a moment ago. Each <see cref="DangerArea"/>
/// shows one of them.
/// </summary>
public sealed class Red
{
    /// <summary>A slow tap that answers the red may end so long after it.</summary>
    const float RememberedSeconds = GoneFoes.HandSeconds + PlayerController.SlowTapSeconds;

    /// <summary>The oldest first.</summary>
    readonly List<DangerArea> _shown = [];

    /// <summary>The cells whose red has just ended, at what game time, and whether it was full.</summary>
    readonly List<(Grid Cell, double At, bool WasFull)> _ended = [];

    public static bool LiesOn(Grid cell)
    {
        foreach (DangerArea area in Game.Own<Red>()._shown)
            if (area.Cell == cell)
                return true;
        return false;
    }

    /// <summary>Also true for a moment afterwards, since the red goes just before its blow hits.</summary>
    public static bool HasJustLainOn(Grid cell) => LiesOn(cell) || HasJustEndedOn(cell, full: false);

    /// <summary>
    /// Whether the blow of which red has warned there may be hitting now. None comes from a foe who has fallen before.
    /// </summary>
    public static bool HasJustStruck(Grid cell) => HasJustEndedOn(cell, full: true);

    /// <summary>Whether the red that lies on that cell now was there at that real time already.</summary>
    public static bool LayOn(Grid cell, double then)
    {
        foreach (DangerArea area in Game.Own<Red>()._shown)
            if (area.Cell == cell && area.ShownAt <= then + Clock.Slack)
                return true;
        return false;
    }

    /// <summary>
    /// Whether a press that began at that game time may answer red there. It may have gone since the player saw it, as
    /// when its foe has fallen.
    /// </summary>
    public static bool MayBeAnswered(Grid cell, double pressedAt)
    {
        foreach ((Grid left, double at, _) in Game.Own<Red>()._ended)
            if (left == cell && at >= pressedAt - GoneFoes.HandSeconds)
                return true;
        return LiesOn(cell);
    }

    /// <summary>
    /// Returns whether other red has begun before. The cells of one blow all turn red in the same step.
    /// </summary>
    internal bool Begin(DangerArea area)
    {
        _shown.Add(area);
        return _shown[0].Begun < area.Begun;
    }

    internal void End(DangerArea area, Clock clock)
    {
        _shown.Remove(area);
        while (_ended is [var oldest, ..] && clock.IsOver(oldest.At + RememberedSeconds))
            _ended.RemoveAt(0);
        if (area.Cell is not { } cell)
            return;
        _ended.Add((cell, clock.Time, clock.IsOver(area.FullAt)));
        foreach (DangerArea other in _shown)
            if (other.Cell == cell)
                other.Outlast();
    }

    static bool HasJustEndedOn(Grid cell, bool full)
    {
        foreach ((Grid left, double at, bool wasFull) in Game.Own<Red>()._ended)
            if (left == cell && (wasFull || !full) && !Game.Current.Clock.IsOver(at + AttackCollider.BlowSeconds))
                return true;
        return false;
    }
}
