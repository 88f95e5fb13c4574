using Engine;

/// <summary>
/// Remembers for a moment what the player has seen where. Hands are slower than foes, so a press answers the room as it
/// was when he decided on it. What was red then, <see cref="Red"/> remembers.
/// </summary>
sealed class Sight
{
    /// <summary>How long an ordinary hand takes from seeing something to pressing.</summary>
    public const float HandSeconds = 0.42f;

    /// <summary>A press may have waited until the hero was free to answer it.</summary>
    const float RememberedSeconds = 2;

    /// <summary>How long it takes to see that the hero's step doesn't come.</summary>
    const float StepSeconds = 0.2f;

    readonly Clock _clock = Game.Current.Clock;

    /// <summary>The oldest first.</summary>
    readonly List<GoneFoe> _gone = [];

    /// <summary>
    /// The real time from which on the hero is seen on his cell. Before that the player saw him on the last one, or
    /// relied on a step that didn't come.
    /// </summary>
    public double HeroSeenSince { get; private set; } = double.NegativeInfinity;

    public void RememberStep() => HeroSeenSince = _clock.RealTime;

    /// <summary>
    /// Call it when a press comes to nothing, or to a blow, that the player may have meant as a step.
    /// </summary>
    public void RememberMissedStep() => HeroSeenSince = _clock.RealTime + StepSeconds;

    /// <summary>
    /// Call it when a foe frees a cell, in whatever way: halfway to the next one, when he is seen there, or as he
    /// falls.
    /// </summary>
    public void Remember(Enemy foe, Grid left)
    {
        _gone.RemoveAll(one => _clock.IsRealOver(one.At + RememberedSeconds));
        _gone.Add(new(foe, left, foe.Renderer.Bounds, _clock.RealTime));
    }

    /// <summary>Whether a foe has left that cell since then, in real time.</summary>
    public bool HasLeft(Grid cell, double since) => _gone.Exists(one => one.Cell == cell && one.At >= since);

    /// <summary>
    /// Whether the foe who stands on that cell, or is about to, wasn't to be seen there at that time.
    /// </summary>
    public bool HasComeTo(Grid cell, double since) =>
        (cell.GridEntity ?? cell.ReservedBy) is Enemy foe
        && (
            foe.MoveSystem.HasMovedWithin((float)(_clock.RealTime - since))
            || _gone.Exists(one => one.Foe.Now == foe && one.At >= since)
        );

    /// <summary>The last foe of whom that is true, and who has gone since then; null for none.</summary>
    public GoneFoe? FindGone(double since, Predicate<GoneFoe> isMeant) =>
        _gone.FindLastIndex(one => one.At >= since && isMeant(one)) is >= 0 and var at ? _gone[at] : null;
}
