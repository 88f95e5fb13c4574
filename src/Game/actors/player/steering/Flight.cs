using Engine;

/// <summary>
/// Steps out of the red. Whoever presses in time to leave it counts as gone, though the key, a blow or a step still
/// holds the hero up: the player has seen the danger and could do no more.
/// </summary>
sealed class Flight(PlayerController steering)
{
    /// <summary>For so long a decided step counts until the hero can take it.</summary>
    const float WaitingSeconds = 0.8f;

    /// <summary>
    /// The cell to which the player has sent the hero last, and when he pressed. It stays though a foe got there first,
    /// and the step became a blow.
    /// </summary>
    (Grid Cell, double PressedAt)? _sentTo;

    /// <summary>
    /// The safe cell to which the player has just sent the hero out of the red; null for none, or if something holds
    /// him where he is.
    /// </summary>
    public Grid? Refuge =>
        Hero.ThisGrid is not { } cell || !Red.Endangers(cell) || Hero.IsHeldFast ? null
        : RefugeOfPress(cell) is { } pressed ? pressed
        : _sentTo is var (sent, at) && !Clock.IsRealOver(at + WaitingSeconds) && !Red.Endangers(sent) ? sent
        : null;

    /// <summary>Whether the hero is to step out of the red as soon as he can.</summary>
    public bool IsDue =>
        Hero.ThisGrid is { } cell
        && Red.Endangers(cell)
        && steering.Intents.Goal is { IsFree: true } goal
        && !Red.Endangers(goal);

    Player Hero => steering.Hero;

    Clock Clock => steering.Clock;

    public static Grid? FreeAhead(Grid cell, Direction way) =>
        Character.Ahead(cell, way) is { IsFree: true } next ? next : null;

    public static bool LeadsOut(Grid cell, Direction way) => FreeAhead(cell, way) is { } next && !Red.Endangers(next);

    /// <summary>
    /// Whether that cell is free, or was as far as the player saw when he pressed. Whoever strikes the foe there
    /// already doesn't want to go there.
    /// </summary>
    public static bool IsOpen(Grid cell, Glance glance) =>
        cell.IsFree || !Game.Own<HeroBlows>().IsStillStrikingOn(cell) && glance.MissedFoe(cell);

    /// <summary>
    /// Whether a press that leads there saves the hero: the cell is safe, and not further away than one click counts.
    /// </summary>
    public static bool IsWayOut(Grid goal, Grid cell, Glance glance) =>
        !Red.Endangers(goal) && IsOpen(goal, glance) && IsNear(goal, cell);

    /// <summary>Call it when taps lead the hero to that cell. A blow takes no flight back.</summary>
    public void NoteTap(Grid goal, Glance glance)
    {
        if (IsOpen(goal, glance))
            _sentTo = (goal, glance.PressedAt);
    }

    /// <summary>Call it when the player has clicked on that cell, however far away it is.</summary>
    public void NoteClick(Grid goal, Glance click)
    {
        if (Hero.ThisGrid is { } cell && FindRefuge(cell, goal, click) is { } refuge)
            _sentTo = (refuge, click.PressedAt);
    }

    /// <summary>
    /// Whether a press that isn't over yet leads better out of the red than that decision. A blow or a step that began
    /// now would keep the hero there after the press.
    /// </summary>
    public bool IsPressedInsteadOf(BufferedIntent intent)
    {
        return steering.HeldPress.Now is { IsSpent: false } press
            && intent.IsTap
            && Hero.ThisGrid is { } cell
            && Red.Endangers(cell)
            && Worth(press.Way, press.Glance) > Worth(intent.Dir, intent.Glance);

        // No step, one through more of the red or without having seen it, or one out of it.
        int Worth(Direction way, Glance glance) =>
            FreeAhead(cell, way) is not { } next ? 0
            : Red.Endangers(next) || !glance.MayFlee(cell) ? 1
            : 2;
    }

    /// <summary>Call it in each step: foes wait for a moment after a flight.</summary>
    public void TellFoes()
    {
        if (Hero is { IsLeavingGrid: true, PrevGrid: { } left } && Red.Endangers(left))
            Game.Own<LastFlight>().Note(Clock);
    }

    /// <summary>
    /// Whoever is spared must step, or a press that is held on would parry the blow. Where he arrives it may charge
    /// again.
    /// </summary>
    public void LeaveStruckCell()
    {
        if (
            steering.HeldPress.Now is not { } press
            || Hero.ThisGrid is not { } cell
            || !Red.IsHitting(cell)
            || Hero.IsHeldFast
            || RefugeOfPress(cell) is not { } refuge
        )
            return;
        steering.HeldPress.Spend();
        steering.Errands.Go(refuge, press.Glance);
    }

    /// <summary>Where a press leads that isn't over yet; null for nowhere safe, or if it is held to charge.</summary>
    Grid? RefugeOfPress(Grid cell) =>
        steering.HeldPress.Now is { } press && steering.HeldPress.IsTap(press) && press.GoalFrom(cell) is { } goal
            ? FindRefuge(cell, goal, press.Glance)
            : null;

    /// <summary>
    /// That cell if it is a way out, or else one beside the hero that leads nearer to it; null for none.
    /// </summary>
    static Grid? FindRefuge(Grid cell, Grid goal, Glance glance)
    {
        if (IsWayOut(goal, cell, glance))
            return goal;
        foreach (Vector2Int side in Grid.Sides)
            if (
                GridRepository.Instance.GetGridAt(cell.pos + side) is { } next
                && next.StepsTo(goal) < cell.StepsTo(goal)
                && IsWayOut(next, cell, glance)
            )
                return next;
        return null;
    }

    /// <summary>
    /// Whether two steps at most lead there. They may lead through more of the red, just as two taps may.
    /// </summary>
    static bool IsNear(Grid goal, Grid cell)
    {
        if (goal.StepsTo(cell) == 1)
            return true;
        foreach (Vector2Int side in Grid.Sides)
            if (
                GridRepository.Instance.GetGridAt(cell.pos + side) is { IsFree: true } beside
                && beside.StepsTo(goal) == 1
            )
                return true;
        return false;
    }
}
