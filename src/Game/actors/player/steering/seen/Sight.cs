using Engine;

/// <summary>
/// Remembers for a moment where hero and foes were seen. What was red, <see cref="Red"/> remembers.
/// <see cref="Glance"/> asks both for what the player saw when he pressed.
/// </summary>
sealed class Sight
{
    /// <summary>A press may have waited until the hero was free to answer it.</summary>
    const float RememberedSeconds = 2;

    readonly Clock _clock = Game.Current.Clock;

    /// <summary>The oldest first.</summary>
    readonly List<GoneFoe> _gone = [];

    /// <summary>When the player last expected the hero to step, in real time.</summary>
    double _stepExpectedAt = double.NegativeInfinity;

    /// <summary>The way that the hero has refused to step since he last did.</summary>
    Direction _refused = Direction.Common;

    /// <summary>Call it when the player relies on a step of the hero, also if he doesn't take it.</summary>
    public void ExpectStep() => (_stepExpectedAt, _refused) = (_clock.RealTime, Direction.Common);

    /// <summary>
    /// Like <see cref="ExpectStep"/>, for one that the hero refuses. A player who presses again before seeing that
    /// still means the same step. If each press counted, the hero would refuse it for as long as the player presses.
    /// </summary>
    public void ExpectRefusedStep(BufferedIntent step)
    {
        if (step.Dir != _refused || step.Glance.SawHero)
            _stepExpectedAt = _clock.RealTime;
        _refused = step.Dir;
    }

    /// <summary>
    /// Whether the player saw at that moment on which cell the hero stands. Until then the player believes the hero to
    /// be on the last one, or on one that he never reached.
    /// </summary>
    public bool HasSeenHero(double at) => at >= _stepExpectedAt + HandSpeed.StepSeconds;

    /// <summary>
    /// Call it when a foe frees a cell, in whatever way: halfway to the next one, when it is seen there, or as it
    /// falls.
    /// </summary>
    public void Remember(Enemy foe, Grid left)
    {
        while (_gone is [var oldest, ..] && _clock.IsRealOver(oldest.At + RememberedSeconds))
            _gone.RemoveAt(0);
        _gone.Add(new(foe, left, foe.Renderer.Bounds, _clock.RealTime));
    }

    /// <summary>
    /// Whether the foe that stands on that cell, or is about to, wasn't to be seen there at that time.
    /// </summary>
    public bool HasComeTo(Grid cell, double since) =>
        (cell.GridEntity ?? cell.ReservedBy) is Enemy foe
        && (
            foe.MoveSystem.IsMoving && foe.PrevGrid != cell
            || _gone.Exists(one => one.Foe.Now == foe && one.At >= since)
        );

    /// <summary>The last foe of which that is true, and that has gone since then; null for none.</summary>
    public GoneFoe? FindGone(double since, Predicate<GoneFoe> isMeant) =>
        _gone.FindLastIndex(one => one.At >= since && isMeant(one)) is >= 0 and var at ? _gone[at] : null;
}
