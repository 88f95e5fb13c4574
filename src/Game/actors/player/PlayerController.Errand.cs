using System.Numerics;
using Engine;

/// <summary>
/// To a foe, a thing or a cell that was pressed, step by step, as keys would lead him there. The first press of theirs
/// ends it, and so does all that ends a press.
/// </summary>
public partial class PlayerController
{
    Grid? _errand;

    /// <summary>Whom he is to strike, wherever he goes; null for none.</summary>
    Ref<Enemy>? _quarry;

    /// <summary>He stood beside the cell when it was pressed, so the player knows what lies there.</summary>
    bool _isOneStep;

    public bool IsOnErrand => _errand is not null;

    /// <summary>He walks against whatever is there, which uses it. His own cell lets him stay.</summary>
    public void Use(Grid goal) => Send(goal, null);

    /// <summary>One blow, as soon as he stands beside it.</summary>
    public void Hunt(Ref<Enemy> foe) => Send(foe.Now?.ThisGrid, foe);

    /// <summary>As <see cref="FlushInputsAndActions"/>, but whoever was sent somewhere goes on once he may.</summary>
    public void Halt()
    {
        Grid? goal = _errand;
        FlushInputsAndActions();
        _errand = goal;
    }

    void Send(Grid? goal, Ref<Enemy>? quarry)
    {
        if (IsInputBlocked() || _pressedAt is not null)
            return;
        if (_restrictedDirection == Direction.Common || _restrictedActionType == ActionType.HoldAndRelease)
            return;
        _errand = goal;
        _quarry = quarry;
        _isOneStep =
            goal is not null
            && Hero.ThisGrid is { } cell
            && GridRepository.Instance.GetManhattanDistance(cell, goal) <= 1;
        _isSent = true;
        _bufferedIntent = null;
    }

    void GoOn(Grid goal)
    {
        // While a lesson holds him he waits, and goes on if that is what it lets him do.
        if (_restrictedDirection == Direction.Common)
            return;
        Enemy? foe = _quarry?.Now;
        if (_quarry is not null && foe is not { IsDie: false, ThisGrid: not null })
        {
            _errand = null;
            return;
        }
        if (Hero.ThisGrid is not { } cell || !Hero.IsActionEnable() && !Hero.CanInterruptAttackWithMove())
            return;
        if (foe is not null)
            goal = SideOf(foe, cell) ?? foe.ThisGrid ?? goal;
        if (GridRepository.Instance.GetManhattanDistance(cell, goal) > 1)
            Approach(goal, foe, cell);
        else
            UseFrom(cell, goal, isFoe: foe is not null);
    }

    /// <summary>Once: a second blow, which may cost a pickaxe, takes a second press.</summary>
    void UseFrom(Grid cell, Grid goal, bool isFoe)
    {
        // He waits for a gate, unless the press was only one more blow.
        if (IsGateOpening(goal) && !Game.Own<RestingHands>().StillStrike || !IsReadyFor(goal, cell))
            return;
        _errand = null;
        if (goal != cell)
            Press(cell, goal, isMeant: isFoe || _isOneStep || !goal.IsTrapped);
    }

    void Approach(Grid goal, Enemy? foe, Grid cell)
    {
        GridRepository cells = GridRepository.Instance;
        Vector3 ahead = DirUtil.DirectionToVector3(Hero.Direction);
        Grid? before = goal.GridEntity is IInteractable { IsLow: true } ? cells.GetUnderGrid(goal) : null;
        // Looked for at each step: somebody may have come between.
        Grid? next = Find(before) ?? (before is null ? null : Find(null)) ?? Find(null, seesPast: true);
        if ((next?.GridEntity ?? next?.ReservedBy) is Character || !IsReadyFor(next, cell))
            return;
        // Whether it is worth a wound or a blow the player decides himself, once the hero stands before it.
        bool isOpen = next is { IsTrapped: false, IsFree: true };
        if (!isOpen)
            _errand = null;
        Press(cell, next ?? goal, isMeant: isOpen);

        Grid? Find(Grid? shunned, bool seesPast = false) =>
            cells.PathSearch.FindHunt(
                cells,
                cell,
                goal,
                foe,
                new((int)ahead.X, (int)ahead.Y),
                isCareful: true,
                shunned,
                seesPast
            );
    }

    /// <summary>
    /// A step may break off a blow, nothing else does. By himself he goes into nothing that is about to come down.
    /// </summary>
    bool IsReadyFor(Grid? next, Grid cell) =>
        next is { IsFree: true } ? !DangerArea.LiesOn(next) || DangerArea.LiesOn(cell) : Hero.IsActionEnable();

    /// <summary>As a key would, if he was sent there, and else he only bumps against it.</summary>
    void Press(Grid cell, Grid next, bool isMeant)
    {
        Direction way = ConvertInputToDirection(new(next.x - cell.x, next.y - cell.y));
        if (IsRestricted)
        {
            if (_restrictedDirection is { } only && only != way)
            {
                _errand = null;
                return;
            }
            VirtualController.TellSent(way);
        }
        if (isMeant)
            _bufferedIntent = new(ActionType.Tap, way);
        else
        {
            Hero.Direction = way;
            Hero.Bump(way);
        }
    }

    /// <summary>Where it can be struck from that cell. Large ones cover more than one.</summary>
    static Grid? SideOf(Enemy foe, Grid from)
    {
        foreach (Vector2Int side in Grid.Sides)
            if (GridRepository.Instance.GetGridAt(from.pos + side) is { } beside && beside.GridEntity == foe)
                return beside;
        return null;
    }

    /// <summary>A lesson says where he may go, or how.</summary>
    bool IsRestricted => _restrictedDirection is not null || _restrictedActionType is not null;

    static bool IsGateOpening(Grid cell)
    {
        foreach (GridCover cover in cell.GridCovers)
            if (cover is Portal { IsAlive: true, IsOpening: true })
                return true;
        return false;
    }
}
