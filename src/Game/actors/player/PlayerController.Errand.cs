using System.Numerics;
using Engine;

/// <summary>
/// To a thing or a cell that was pressed, step by step, as keys would lead him there. The first press of theirs ends
/// it, and so does all that ends a press, or a foe.
/// </summary>
public partial class PlayerController
{
    Grid? _errand;

    /// <summary>A cracked wall takes two blows, and he was sent to break it.</summary>
    bool _breaksWall;

    public bool IsOnErrand => _errand is not null;

    /// <summary>He walks against whatever is there, which uses it. Not while a lesson says where he may go.</summary>
    public void Use(Grid goal)
    {
        if (!IsInputBlocked() && !IsRestricted && _pressedAt is null)
        {
            _errand = goal;
            _isSent = true;
            _breaksWall = false;
        }
    }

    /// <summary>A lesson says where he may go, or how.</summary>
    public bool IsRestricted => _restrictedDirection is not null || _restrictedActionType is not null;

    /// <summary>Somebody near him has to be dodged at each step.</summary>
    public bool IsInDanger =>
        Hero.ThisGrid is { } cell && GameManager.Instance.CurrentRoom?.IsDangerousFor(cell) == true;

    void GoOn(Grid goal)
    {
        if (IsRestricted || IsInDanger)
            _errand = null;
        // The gap that he has struck isn't where he wanted to go.
        if (_breaksWall && goal.GridEntity is not Wall)
            _errand = null;
        if (_errand is null || !Hero.IsActionEnable() || Hero.ThisGrid is not { } cell)
            return;
        GridRepository cells = GridRepository.Instance;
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
        bool isOpen = next is { IsTrapped: false } && (isThere || next.IsFree);
        _breaksWall = isThere && !_breaksWall && goal.GridEntity is Wall && Hero.CanUsePickaxeWallBreakInCurrentRoom();
        if ((isThere || !isOpen) && !_breaksWall)
            _errand = null;
        next ??= goal;
        if (next == cell)
            return;
        Direction way = ConvertInputToDirection(new(next.x - cell.x, next.y - cell.y));
        if (isOpen)
            TryBufferIntent(ActionType.Tap, way);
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
                null,
                new((int)ahead.X, (int)ahead.Y),
                isCareful: true,
                shunned,
                seesPast
            );
    }

    static bool IsGateOpening(Grid cell)
    {
        foreach (GridCover cover in cell.GridCovers)
            if (cover is Portal { IsAlive: true } gate && (gate.IsOpening || gate.IsBeingSeen))
                return true;
        return false;
    }
}
