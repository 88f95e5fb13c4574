using Engine;

/// <summary>
/// What is special about a press out of the red. Whoever presses in time counts as gone, though the key, a blow or a
/// step still holds the hero up: the player has seen the danger and could do no more. The press that is held and the
/// decisions that wait are handed in.
/// </summary>
sealed class Flight(Player hero)
{
    /// <summary>For so long a decided step counts until the hero can take it.</summary>
    const float WaitingSeconds = 0.8f;

    /// <summary>
    /// The cell to which the player has sent the hero last, and when he pressed. It stays though a foe got there first,
    /// and the step became a blow.
    /// </summary>
    (Grid Cell, double PressedAt)? _sentTo;

    Clock Clock => hero.Clock;

    /// <summary>The safe cell to which the player has sent the hero a moment ago; null for none.</summary>
    Grid? RecentRefuge =>
        _sentTo is var (sent, at) && !Clock.IsRealOver(at + WaitingSeconds) && !Red.Endangers(sent) ? sent : null;

    /// <summary>
    /// The safe cell to which the player has just sent the hero out of the red; null for none, or if something holds
    /// him where he is.
    /// </summary>
    /// <param name="tap">The press that isn't over yet; null for none, or if it is held to charge.</param>
    public Grid? FindRefuge(Press? tap) =>
        hero is { ThisGrid: { } cell, IsHeldFast: false } && Red.Endangers(cell) ? RefugeOf(tap) ?? RecentRefuge : null;

    /// <summary>
    /// The safe cell to which that press leads the hero if it ends now; null for none, or if something holds him.
    /// </summary>
    public Grid? RefugeOf(Press? tap) =>
        hero is { ThisGrid: { } cell, IsHeldFast: false } && tap?.GoalFrom(cell) is { } goal
            ? Refuge.Towards(goal, cell, tap.Glance)
            : null;

    /// <summary>Call it when taps lead the hero to that cell. A blow takes no flight back.</summary>
    public void NoteTap(Grid goal, Glance glance)
    {
        if (Refuge.IsOpen(goal, glance))
            _sentTo = (goal, glance.PressedAt);
    }

    /// <summary>Call it when the player has clicked on that cell, however far away it is.</summary>
    public void NoteClick(Grid goal, Glance glance)
    {
        if (hero.ThisGrid is { } cell && Refuge.Towards(goal, cell, glance) is { } refuge)
            _sentTo = (refuge, glance.PressedAt);
    }

    /// <summary>Call it in each step: foes wait for a moment after a flight.</summary>
    public void TellFoes()
    {
        if (hero is { IsLeavingGrid: true, PrevGrid: { } left } && Red.Endangers(left))
            Game.Own<LastFlight>().Note(Clock);
    }

    /// <summary>Whether taps that end on that cell lead the hero out of the red.</summary>
    public bool IsWayOut(Grid? end) =>
        hero.ThisGrid is { } cell && Red.Endangers(cell) && end is { IsFree: true } && !Red.Endangers(end);

    /// <summary>Whether that decision is a single step out of the red.</summary>
    public bool IsStepOut(BufferedIntent intent) =>
        intent.IsTap && hero.ThisGrid is { } cell && Refuge.IsAhead(cell, intent.Dir);

    /// <summary>
    /// Whether a press that isn't over yet leads better out of the red than that decision. A blow or a step that began
    /// now would keep the hero there after the press.
    /// </summary>
    public bool IsBetter(Press? press, BufferedIntent intent)
    {
        return press is { CanBeTap: true }
            && intent.IsTap
            && hero.ThisGrid is { } cell
            && Red.Endangers(cell)
            && Worth(press.Way, press.Glance) > Worth(intent.Dir, intent.Glance);

        // No step, one through more of the red or without having seen it, or one out of it.
        int Worth(Direction way, Glance glance) =>
            Refuge.FreeAhead(cell, way) is not { } next ? 0
            : Red.Endangers(next) || !glance.MayFlee(cell) ? 1
            : 2;
    }

    /// <summary>
    /// Where only several steps lead out of the red, a tap goes on with those that wait. Returns what it adds to them;
    /// null if it stands for itself.
    /// </summary>
    /// <param name="end">The cell to which those lead that wait; null if the hero can't get there.</param>
    public BufferedIntent[]? StepsAfter(IReadOnlyList<BufferedIntent> waiting, Grid? end, BufferedIntent tap)
    {
        if (
            tap is not { IsTap: true, IsChosen: false }
            || IsStepOut(tap)
            || hero.ThisGrid is not { } cell
            || !(waiting is [var first, ..] ? first : tap).Glance.MayFlee(cell)
            || end is null
            || end != cell && !end.IsFree
            || !Red.Endangers(end)
        )
            return null;
        if (StepAlongFoe(waiting, end, tap) is { } along)
            return [along, tap];
        return Refuge.FreeAhead(end, tap.Dir) is null ? null : [tap];
    }

    /// <summary>
    /// Large foes cover more cells than it seems. Whoever steps along one, and then against him, only wants to get past
    /// him: then one more step along him comes first. Null if that isn't so.
    /// </summary>
    BufferedIntent? StepAlongFoe(IReadOnlyList<BufferedIntent> waiting, Grid end, BufferedIntent tap)
    {
        bool isOnHisWay = waiting.Count > 0 || !tap.Glance.SawHero,
            isAgainstFoe =
                Character.Ahead(end, tap.Dir)?.GridEntity is Enemy { data.gridSize: { x: > 1 } or { y: > 1 } };
        Direction along = waiting is [.., var last] ? last.Dir : hero.Direction;
        return isOnHisWay && isAgainstFoe && Refuge.FreeAhead(end, along) is { } next && Refuge.IsAhead(next, tap.Dir)
            ? tap with
            {
                Dir = along,
            }
            : null;
    }
}
