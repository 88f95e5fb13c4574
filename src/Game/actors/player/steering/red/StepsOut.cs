using Engine;

/// <summary>Says which intents lead the hero out of the red.</summary>
/// <remarks>
/// Out of the red comes before all else. These see to it, in the order in which a press meets them:
/// <list type="number">
/// <item><see cref="ClickedRefuge"/>: a click on a safe cell means that cell, whatever picture covers it.</item>
/// <item>
/// <see cref="PressEnds"/>: a slow press is a step and no charge, and a click takes the hero away from a charge.
/// </item>
/// <item>
/// <see cref="Flight"/>: from then on the hero counts as gone. If a blow comes down before the press is over, he steps
/// at once (<see cref="Flight.StepAtOnce"/>).
/// </item>
/// <item>
/// <see cref="Intents"/> ask this class: a step that leads out is neither replaced nor taken back, and his errand
/// waits.
/// </item>
/// <item>
/// <see cref="Taps"/> and <see cref="Errand"/>: for a hero in danger, all rules make way that would only spare him a
/// mistake.
/// </item>
/// <item>
/// Whatever hits him finds him by <see cref="Character.StruckGrid"/>, and not where he still stands, or all this would
/// have been in vain. Attacks do so by themselves (<see cref="AttackCollider"/>, <see cref="StraightWay"/> for shots).
/// What else hits a cell asks <see cref="Character.StruckOn"/> whom it finds there, as a <see cref="Trap"/> does.
/// </item>
/// </list>
/// Which cells save him, <see cref="Refuge"/> says.
/// </remarks>
sealed class StepsOut(Player hero)
{
    /// <summary>Whether that intent leads out of the red by a single step.</summary>
    public bool IsStepOut(BufferedIntent intent) =>
        hero is { IsEndangered: true, ThisGrid: { } cell } && Refuge.IsAt(intent.LeadsTo(cell));

    /// <summary>
    /// Where only several steps lead out of the red, a tap goes on with those that wait. Returns what it adds to them;
    /// null if it stands for itself.
    /// </summary>
    /// <param name="end">The cell to which those lead that wait; null if the hero can't get there.</param>
    public BufferedIntent[]? StepsAfter(IReadOnlyList<BufferedIntent> waiting, Grid? end, BufferedIntent step)
    {
        // A step that leads out by itself needs no others.
        if (!step.IsOneOfSeveralSteps || IsStepOut(step))
            return null;
        // A player who can't have seen the red by the first of them didn't mean a way out of it.
        Glance began = (waiting is [var first, ..] ? first : step).Glance;
        if (hero.ThisGrid is not { } cell || !began.MayHaveSeenRed(cell))
            return null;
        // Those that wait end in a blow, or lead out already.
        if (end is null || end != cell && !end.IsFree || !Red.Endangers(end))
            return null;
        if (StepAlongFoe(waiting, end, step) is { } along)
            return [along, step];
        return step.LeadsTo(end) is { IsFree: true } ? [step] : null;
    }

    /// <summary>
    /// Whether those that wait only lead on through the red, though by now the hero can step aside. A player who
    /// presses the same key until the hero sets out doesn't mean so many steps. Where one more press leads out, all may
    /// be meant.
    /// </summary>
    /// <param name="end">The cell to which they lead.</param>
    public bool LeadPastRefuge(IReadOnlyList<BufferedIntent> waiting, Grid? end) =>
        hero.ThisGrid is { } cell
        && end is { IsFree: true }
        && waiting is [.., var last]
        && Red.Endangers(end)
        && !Refuge.IsAt(Character.Ahead(end, last.Dir))
        && Refuge.IsBeside(cell);

    /// <summary>
    /// Large foes cover more cells than it seems. A player who leads the hero along one, and then against it, only
    /// wants him to get past it: then one more step along it comes first. Null if that isn't so.
    /// </summary>
    BufferedIntent? StepAlongFoe(IReadOnlyList<BufferedIntent> waiting, Grid end, BufferedIntent step)
    {
        bool isOnHisWay = waiting.Count > 0 || !step.Glance.SawHero,
            isAgainstFoe = step.LeadsTo(end)?.GridEntity is Enemy { data.gridSize: { x: > 1 } or { y: > 1 } };
        Direction along = waiting is [.., var last] ? last.Dir : hero.Direction;
        if (!isOnHisWay || !isAgainstFoe || Character.Ahead(end, along) is not { IsFree: true } next)
            return null;
        return Refuge.IsAt(step.LeadsTo(next)) ? step with { Dir = along } : null;
    }
}
