using Engine;

/// <summary>
/// A step out of the red counts from the press on. The player has seen the danger in time, and only the key, a blow or
/// a step still holds the hero up.
/// </summary>
public sealed partial class PlayerController
{
    /// <summary>Whoever has held the key for longer when the blow hits is charging.</summary>
    const float PressSeconds = 0.35f;

    /// <summary>For so long a decided step waits until a blow or a skill of the hero is over.</summary>
    internal const float WaitingSeconds = 0.8f;

    /// <summary>
    /// The last cell to which the player wanted to flee, and which a foe took before he could see it; from where, and
    /// the real time of that press.
    /// </summary>
    (Grid From, Grid Refuge, double PressedAt)? _taken;

    /// <summary>
    /// The safe cell to which the player has just sent the hero out of the red; null for none. A press that is held
    /// counts for <see cref="PressSeconds"/>.
    /// </summary>
    internal Grid? Refuge
    {
        get
        {
            if (PressedRefuge is { } pressed)
                return pressed;
            if (DecidedRefuge is { } decided)
                return decided;
            // A click on a foe is a flight, too, if he has only just got there.
            if (_errand is { } goal && (_quarry is null || _isOneStep && !goal.IsFree) && Hero.ThisGrid is { } cell)
                return ClickedInTime(cell, goal, _sentAt, WaitingSeconds);
            return _taken is var (from, taken, at) && from == Hero.ThisGrid && IsOutside(taken, from, at)
                ? taken
                : null;
        }
    }

    /// <summary>
    /// Whether the hero is to step out of the red as soon as he can. No blow and no charge that is pressed later takes
    /// the place of that step: the player has dodged, and is only quick with what comes next.
    /// </summary>
    bool IsDodgeDue => DecidedRefuge is { IsFree: true };

    /// <summary>The safe cell onto which what is decided leads out of the red; null for none.</summary>
    Grid? DecidedRefuge =>
        _bufferedIntent is not { Type: ActionType.Tap, Dir: var way } ? null
        : _furtherSteps is not [.., var last] ? ReachedInTime(way, _decidedAt, WaitingSeconds)
        : Hero.ThisGrid is { } cell && EndOfSteps is { } end && IsOutside(end, cell, last.PressedAt) ? end
        : null;

    Grid? PressedRefuge =>
        _pressedAt is not { } since || _isResumed || Hero.ThisGrid is not { } cell
            ? null
            : ReachedInTime(_pressDirection, RealTimeOf(since), PressSeconds)
                ?? (PressedOn is { } goal ? ClickedInTime(cell, goal, RealTimeOf(since), PressSeconds) : null);

    protected override void LateUpdate()
    {
        if (Hero is { IsLeavingGrid: true, PrevGrid: { } left } && Red.LiesOn(left))
            Game.Own<LastFlight>().Note(Clock);
    }

    /// <summary>
    /// Whoever is spared must step, or a press that is held on would parry the blow. Where he arrives it may charge
    /// again.
    /// </summary>
    void LeaveStruckCell()
    {
        if (
            _pressedAt is not { } since
            || Hero.ThisGrid is not { } cell
            || !Red.HasJustStruck(cell)
            || PressedRefuge is not { } refuge
            || Hero.StruckGrid != refuge
        )
            return;
        Decide(new(ActionType.Tap, FirstWayTo(cell, refuge)), RealTimeOf(since), _aimedAt);
        _isResumed = true;
        // Otherwise the end of the press would only end the shots, and take the step back.
        if (Hero.IsHoldChannelActive)
            Hero.CancelCasting();
        Skill.BreakOff();
    }

    /// <summary>
    /// The safe cell to which a click has sent the hero in time. A diagonal one is a single click away, though it takes
    /// two steps, maybe through more of the red.
    /// </summary>
    Grid? ClickedInTime(Grid cell, Grid goal, double clickedAt, float within)
    {
        GridRepository cells = GridRepository.Instance;
        bool isDiagonal = Math.Abs(goal.x - cell.x) == 1 && Math.Abs(goal.y - cell.y) == 1;
        return
            isDiagonal
            && (
                cells.GetGridAt(goal.x, cell.y) is { IsFree: true }
                || cells.GetGridAt(cell.x, goal.y) is { IsFree: true }
            )
            && IsRefuge(goal, cell, clickedAt, within)
            ? goal
            : ReachedInTime(WayTo(cell, goal), clickedAt, within)
                ?? ReachedInTime(FirstWayTo(cell, goal), clickedAt, within);
    }

    /// <summary>The way to that cell, or the one aside that also leads nearer if somebody stands in it.</summary>
    static Direction FirstWayTo(Grid cell, Grid goal)
    {
        Direction way = WayTo(cell, goal);
        if (goal.x == cell.x || goal.y == cell.y || Character.Ahead(cell, way) is { IsFree: true })
            return way;
        return way is Direction.Left or Direction.Right
            ? ConvertInputToDirection(new(0, goal.y - cell.y))
            : ConvertInputToDirection(new(goal.x - cell.x, 0));
    }

    /// <summary>The safe cell that way, if the player has pressed in time; else null.</summary>
    Grid? ReachedInTime(Direction way, double pressedAt, float within) =>
        Hero.ThisGrid is { } cell && Character.Ahead(cell, way) is { } next && IsRefuge(next, cell, pressedAt, within)
            ? next
            : null;

    bool IsRefuge(Grid goal, Grid cell, double pressedAt, float within) =>
        (goal.IsFree || HasJustBeenTaken(goal, cell, pressedAt)) && IsOutside(goal, cell, pressedAt, within);

    bool IsOutside(Grid goal, Grid cell, double pressedAt, float within = WaitingSeconds) =>
        !Clock.IsRealOver(pressedAt + within) && Red.HasJustLainOn(cell) && !Red.HasJustLainOn(goal);

    /// <summary>
    /// Whether a foe got in the way too late for the player to see it before he pressed. Whoever strikes that way
    /// already doesn't flee.
    /// </summary>
    bool HasJustBeenTaken(Grid goal, Grid cell, double pressedAt)
    {
        bool isStruck =
            _struckFrom == cell
            && Character.Ahead(cell, Hero.Direction) == goal
            && Game.Own<HeroBlows>().IsStillFighting;
        return !isStruck && Game.Own<GoneFoes>().HaveJustTaken(goal, pressedAt);
    }

    /// <summary>
    /// A flight counts also if a foe has just got in its way. The hero only strikes him, but nobody could have known.
    /// </summary>
    void NoteTakenRefuge(Grid cell, Grid target)
    {
        if (MayFlee(cell, _decidedAt) && HasJustBeenTaken(target, cell, _decidedAt))
            _taken = (cell, target, _decidedAt);
    }
}
