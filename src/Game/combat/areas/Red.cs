using Engine;

/// <summary>
/// The cells that something is about to hit, and those that were red until a moment ago. Each <see cref="DangerArea"/>
/// shows one of them. Moments are in real time, since that is how a player sees them.
/// </summary>
public sealed class Red
{
    const float RememberedSeconds = 2;

    /// <summary>The oldest first.</summary>
    readonly List<DangerArea> _shown = [];

    /// <summary>
    /// The cells whose red has ended, when it had appeared and when it went, and until what game time its blow hits.
    /// </summary>
    readonly List<(Grid Cell, double ShownAt, double At, double HitsUntil)> _ended = [];

    public static bool LiesOn(Grid cell)
    {
        foreach (DangerArea area in Game.Own<Red>()._shown)
            if (area.Cell == cell)
                return true;
        return false;
    }

    /// <summary>Whether the next blow that is announced for that cell comes at any moment.</summary>
    public static bool IsWhite(Grid cell)
    {
        Red red = Game.Own<Red>();
        foreach (DangerArea area in red._shown)
            if (area.Cell == cell && area.IsWhite && red.LandsNext(area))
                return true;
        return false;
    }

    /// <summary>Whether red lies on any cell in that part of the world.</summary>
    public static bool LiesIn(in Area part)
    {
        foreach (DangerArea area in Game.Own<Red>()._shown)
            if (area.Cell is { } cell && part.Touches(cell.Area))
                return true;
        return false;
    }

    /// <summary>Whether the red that lies on that cell now was there at that moment already.</summary>
    public static bool LayOn(Grid cell, double then)
    {
        foreach (DangerArea area in Game.Own<Red>()._shown)
            if (area.Cell == cell && area.ShownAt <= then + Clock.Slack)
                return true;
        return false;
    }

    /// <summary>Whether a blow hits the first cell no later than the second one, or so many seconds after it.</summary>
    public static bool LandsFirstOn(Grid cell, Grid other, float orWithin = 0) =>
        LandsOn(cell) <= LandsOn(other) + orWithin + Clock.Slack;

    /// <summary>
    /// The game time at which the next blow hits that cell: below all others if one does now, infinite if none is
    /// announced.
    /// </summary>
    static double LandsOn(Grid cell)
    {
        if (IsHitting(cell))
            return double.NegativeInfinity;
        double soonest = double.PositiveInfinity;
        foreach (DangerArea area in Game.Own<Red>()._shown)
            if (area.Cell == cell)
                soonest = Math.Min(soonest, area.FullAt);
        return soonest;
    }

    /// <summary>Whether red lay there at any moment between those two, also if it has gone by now.</summary>
    public static bool HasLainOn(Grid cell, double from, double to)
    {
        foreach ((Grid left, double shownAt, double at, _) in Game.Own<Red>()._ended)
            if (left == cell && at >= from && shownAt <= to + Clock.Slack)
                return true;
        return LayOn(cell, to);
    }

    /// <summary>The red goes just before its blow hits. None comes from a foe who has fallen before.</summary>
    public static bool IsHitting(Grid cell)
    {
        foreach ((Grid left, _, _, double hitsUntil) in Game.Own<Red>()._ended)
            if (left == cell && !Game.Current.Clock.IsOver(hitsUntil))
                return true;
        return false;
    }

    /// <summary>Called when a fight is won, since none of the fallen strikes any more.</summary>
    public static void Fade()
    {
        foreach (DangerArea area in Game.Own<Red>()._shown.ToArray())
            if (!area.OutlastsFight)
                Pool.Return(area.Object);
    }

    /// <summary>Whether nobody should stand there now.</summary>
    public static bool Endangers(Grid cell) => LiesOn(cell) || IsHitting(cell);

    /// <summary>
    /// Returns whether other red has begun before. The cells of one blow all turn red in the same step.
    /// </summary>
    internal bool Begin(DangerArea area)
    {
        _shown.Add(area);
        return _shown[0].Begun < area.Begun;
    }

    /// <summary>Whether no other blow that is announced for its cell lands before its own.</summary>
    internal bool LandsNext(DangerArea area)
    {
        bool isOlder = false;
        foreach (DangerArea other in _shown)
            if (other == area)
                isOlder = true;
            else if (other.Cell == area.Cell && IsBefore(other.ComesAt, area.ComesAt, isOlder))
                return false;
        return true;

        // Of two that land together, the older one is shown.
        static bool IsBefore(double other, double own, bool isOwnOlder) => isOwnOlder ? other < own : other <= own;
    }

    internal void End(DangerArea area, Clock clock)
    {
        _shown.Remove(area);
        while (_ended is [var oldest, ..] && clock.IsRealOver(oldest.At + RememberedSeconds))
            _ended.RemoveAt(0);
        if (area.Cell is not { } cell)
            return;
        bool isFull = clock.IsOver(area.FullAt);
        _ended.Add((cell, area.ShownAt, clock.RealTime, isFull ? clock.Time + AttackCollider.BlowSeconds : clock.Time));
    }
}
