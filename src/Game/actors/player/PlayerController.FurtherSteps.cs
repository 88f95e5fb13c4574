/// <summary>
/// Ways out of the red that take more than one step. Whoever is still busy keeps all steps of such a way, though else
/// only the newest decision counts: the last of them alone would lead him nowhere.
/// </summary>
public sealed partial class PlayerController
{
    /// <summary>
    /// The steps that follow the decision that waits, and the real times of their presses. Without that decision they
    /// mean nothing.
    /// </summary>
    readonly List<(Direction Way, double PressedAt)> _furtherSteps = [];

    /// <summary>The cell to which the steps that wait lead the hero; null if he can't go there.</summary>
    Grid? EndOfSteps
    {
        get
        {
            Grid? end =
                _bufferedIntent is { Type: ActionType.Tap, Dir: var first } && Hero.ThisGrid is { } cell
                    ? FreeAhead(cell, first)
                    : null;
            foreach ((Direction way, _) in _furtherSteps)
                end = end is null ? null : FreeAhead(end, way);
            return end;
        }
    }

    static Grid? FreeAhead(Grid cell, Direction way) =>
        Character.Ahead(cell, way) is { IsFree: true } next ? next : null;

    static bool LeadsOut(Grid cell, Direction way) => FreeAhead(cell, way) is { } next && !Red.LiesOn(next);

    bool LeadsOut(BufferedIntent intent) =>
        intent.Type == ActionType.Tap && Hero.ThisGrid is { } cell && LeadsOut(cell, intent.Dir);

    /// <summary>Adds that decision to a way out of the red if it goes on with one.</summary>
    bool GoesOnFleeing(BufferedIntent intent, double at)
    {
        // A click says itself where it leads, or whom it means.
        if (_isSent || intent.Type != ActionType.Tap || LeadsOut(intent))
            return false;
        if (Hero.ThisGrid is not { } cell || !MayFlee(cell, at))
            return false;
        Direction way = intent.Dir;
        Grid? end = null;
        Direction last = Hero.Direction;
        if (_bufferedIntent is { } first)
        {
            if (MayFlee(cell, _decidedAt))
                end = EndOfSteps;
            last = _furtherSteps is [.., var newest] ? newest.Way : first.Dir;
        }
        else if (HasSteppedThroughRed(cell))
            end = cell;
        if (end is null || !Red.LiesOn(end) || Character.Ahead(end, way) is not { } next)
            return false;
        if (next.IsFree && _bufferedIntent is not null)
            _furtherSteps.Add((way, at));
        else if (IsLarge(next.GridEntity) && FreeAhead(end, last) is { } along && LeadsOut(along, way))
        {
            if (_bufferedIntent is null)
                (_bufferedIntent, _decidedAt, _meantAt) = (new(ActionType.Tap, last), at, null);
            else
                _furtherSteps.Add((last, at));
            _furtherSteps.Add((way, at));
        }
        else
            return false;
        return true;
    }

    bool HasSteppedThroughRed(Grid cell) => Red.LayOn(cell, _leftAt);

    /// <summary>
    /// Large foes cover more cells than it seems. Whoever steps along one in the red, and then against him, wants to
    /// get past him.
    /// </summary>
    static bool IsLarge(GridEntity? inTheWay) => inTheWay is Enemy { data.gridSize: { x: > 1 } or { y: > 1 } };

    /// <summary>The next of those steps is decided as soon as the hero has begun the one before it.</summary>
    void TakeFurtherStep()
    {
        if (_bufferedIntent is not null || _furtherSteps is not [var next, ..])
            return;
        _furtherSteps.RemoveAt(0);
        if (Hero.CurrentState == CharacterState.Moving)
            (_bufferedIntent, _decidedAt, _meantAt) = (new(ActionType.Tap, next.Way), next.PressedAt, null);
    }
}
