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

    /// <summary>A cracked wall takes two blows, and he was sent to break it.</summary>
    bool _breaksWall;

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
        _isSent = true;
        _breaksWall = false;
        _bufferedIntent = null;
    }

    void GoOn(Grid goal)
    {
        // While a lesson holds him he waits, and goes on if that is what it lets him do.
        if (_restrictedDirection == Direction.Common)
            return;
        Enemy? foe = _quarry?.Now;
        // The gap that he has struck isn't where he wanted to go.
        if (
            _quarry is not null && foe is not { IsDie: false, ThisGrid: not null }
            || _breaksWall && goal.GridEntity is not Wall
        )
            _errand = null;
        if (
            _errand is null
            || Hero.ThisGrid is not { } cell
            || !Hero.IsActionEnable() && !Hero.CanInterruptAttackWithMove()
        )
            return;
        GridRepository cells = GridRepository.Instance;
        if (foe is not null)
            goal = SideOf(foe, cell) ?? foe.ThisGrid ?? goal;
        bool isThere = cells.GetManhattanDistance(cell, goal) <= 1;
        // He waits for it, unless the press was only one more blow.
        if (isThere && IsGateOpening(goal) && !Game.Own<RestingHands>().StillStrike)
            return;
        Vector3 ahead = DirUtil.DirectionToVector3(Hero.Direction);
        Grid? before = goal.GridEntity is IInteractable { IsLow: true } ? cells.GetUnderGrid(goal) : null;
        // Looked for at each step: somebody may have come between.
        Grid? next = isThere
            ? goal
            : Find(before) ?? (before is null ? null : Find(null)) ?? Find(null, seesPast: true);
        // Whether it is worth a wound or a blow the player decides himself, once the hero stands before it.
        bool isOpen = isThere && foe is not null || next is { IsTrapped: false } && (isThere || next.IsFree);
        if (
            !Hero.IsActionEnable() && next?.IsFree != true
            || !isThere && (next?.GridEntity ?? next?.ReservedBy) is Character
            || next is { IsFree: true } && DangerArea.LiesOn(next) && !DangerArea.LiesOn(cell)
        )
            return;
        _breaksWall = isThere && !_breaksWall && goal.GridEntity is Wall && Hero.CanUsePickaxeWallBreakInCurrentRoom();
        if ((isThere || !isOpen) && !_breaksWall)
            _errand = null;
        next ??= goal;
        if (next == cell)
            return;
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
        if (isOpen)
            _bufferedIntent = new(ActionType.Tap, way);
        else
        {
            Hero.Direction = way;
            Hero.Bump(way);
        }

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
            if (cover is Portal { IsAlive: true } gate && (gate.IsOpening || gate.IsBeingSeen))
                return true;
        return false;
    }
}
