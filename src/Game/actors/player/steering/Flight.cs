using Engine;

/// <summary>
/// Steps out of the red. Whoever presses in time to leave it counts as gone, though the key, a blow or a step still
/// holds the hero up: the player has seen the danger and could do no more.
/// </summary>
sealed class Flight(PlayerController steering)
{
    /// <summary>Whoever has held the key for longer when the blow hits is charging.</summary>
    const float PressSeconds = 0.35f;

    /// <summary>For so long a decided step waits until a blow or a skill of the hero is over.</summary>
    const float WaitingSeconds = 0.8f;

    /// <summary>
    /// How long the quickest hand needs from seeing red to pressing. Before that no press is a flight.
    /// </summary>
    const float QuickHandSeconds = 0.2f;

    /// <summary>
    /// A step out of the red that became a blow, since a foe had just got in its way: from where, to where, and when it
    /// was pressed, in real time.
    /// </summary>
    (Grid From, Grid To, double PressedAt)? _barred;

    /// <summary>The safe cell to which the player has just sent the hero out of the red; null for none.</summary>
    public Grid? Refuge =>
        Hero.ThisGrid is { } cell && Red.Endangers(cell)
            ? RefugeOfPress(cell) ?? RefugeOfIntents ?? RefugeOfErrand(cell) ?? RefugeOfBlow(cell)
            : null;

    /// <summary>Whether the hero is to step out of the red as soon as he can.</summary>
    public bool IsDue => Hero.ThisGrid is { } cell && Red.Endangers(cell) && RefugeOfIntents is { IsFree: true };

    Grid? RefugeOfIntents =>
        steering.Intents is { Last: { } last, Goal: { } goal } && IsRefuge(goal, last.PressedAt, WaitingSeconds)
            ? goal
            : null;

    Player Hero => steering.Hero;

    Clock Clock => steering.Clock;

    public static Grid? FreeAhead(Grid cell, Direction way) =>
        Character.Ahead(cell, way) is { IsFree: true } next ? next : null;

    public static bool LeadsOut(Grid cell, Direction way) => FreeAhead(cell, way) is { } next && !Red.LiesOn(next);

    /// <summary>Whether a press at that real time may have been meant to leave the red on that cell.</summary>
    public static bool MayBeMeant(Grid cell, double pressedAt) => Red.LayOn(cell, pressedAt - QuickHandSeconds);

    /// <summary>
    /// Whether a foe got there too late for the player to see it before he pressed. Whoever strikes that foe already
    /// doesn't flee.
    /// </summary>
    public static bool HasJustBeenTaken(Grid goal, double pressedAt) =>
        !Game.Own<HeroBlows>().IsStillStrikingOn(goal)
        && Game.Own<Sight>().HasComeTo(goal, pressedAt - Sight.HandSeconds);

    /// <summary>Whether a single click leads there, which may take two steps.</summary>
    public static bool IsNear(Grid goal, Grid cell)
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

    /// <summary>
    /// Whether a press that isn't over yet leads better out of the red than that decision, which knew less of it. A
    /// blow or a step that began now would keep the hero there after the press.
    /// </summary>
    public bool IsPressedInsteadOf(BufferedIntent intent)
    {
        if (
            steering.HeldPress.Now is not { IsResumed: false } press
            || !intent.IsTap
            || Hero.ThisGrid is not { } cell
            || !Red.LiesOn(cell)
        )
            return false;
        int pressed = StepsTowardsSafety(press.Way),
            decided = StepsTowardsSafety(intent.Dir);
        return pressed > decided
            || pressed == decided
                && pressed > 0
                && press.Way != intent.Dir
                && MayBeMeant(cell, press.PressedAt)
                && !MayBeMeant(cell, intent.PressedAt);

        // No step, one through more of the red, or one out of it.
        int StepsTowardsSafety(Direction way) =>
            FreeAhead(cell, way) is not { } next ? 0
            : Red.LiesOn(next) ? 1
            : 2;
    }

    /// <summary>Call it when the player has sent the hero to a cell that a foe had just taken.</summary>
    public void NoteBarred(Grid cell, Grid target, double pressedAt)
    {
        if (MayBeMeant(cell, pressedAt))
            _barred = (cell, target, pressedAt);
    }

    /// <summary>Call it in each step: foes wait for a moment after a flight.</summary>
    public void TellFoes()
    {
        if (Hero is { IsLeavingGrid: true, PrevGrid: { } left } && Red.LiesOn(left))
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
            || RefugeOfPress(cell) is not { } refuge
            || Hero.StruckGrid != refuge
        )
            return;
        steering.HeldPress.Resume();
        steering.Errands.Go(refuge, press.PressedAt);
    }

    Grid? RefugeOfPress(Grid cell) =>
        steering.HeldPress.Now is { IsResumed: false } press
        && (press.On ?? Character.Ahead(cell, press.Way)) is { } goal
            ? RefugeTowards(goal, cell, press.PressedAt, PressSeconds)
            : null;

    Grid? RefugeOfErrand(Grid cell) =>
        steering.Errands.Current is { } errand
            ? RefugeTowards(errand.Goal, cell, errand.ClickedAt, WaitingSeconds)
            : null;

    Grid? RefugeOfBlow(Grid cell) =>
        _barred is var (from, to, at) && from == cell && IsInTime(to, at, WaitingSeconds) ? to : null;

    /// <summary>That cell, if it is near and safe, or else the one beside the hero that leads nearer to it.</summary>
    Grid? RefugeTowards(Grid goal, Grid cell, double pressedAt, float within)
    {
        if (IsNear(goal, cell) && IsRefuge(goal, pressedAt, within))
            return goal;
        foreach (Vector2Int side in Grid.Sides)
            if (
                GridRepository.Instance.GetGridAt(cell.pos + side) is { } next
                && next.StepsTo(goal) < cell.StepsTo(goal)
                && IsRefuge(next, pressedAt, within)
            )
                return next;
        return null;
    }

    bool IsRefuge(Grid goal, double pressedAt, float within) =>
        (goal.IsFree || HasJustBeenTaken(goal, pressedAt)) && IsInTime(goal, pressedAt, within);

    bool IsInTime(Grid goal, double pressedAt, float within) =>
        !Clock.IsRealOver(pressedAt + within) && !Red.Endangers(goal);
}
