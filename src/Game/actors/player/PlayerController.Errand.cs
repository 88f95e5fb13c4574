using System.Numerics;

/// <summary>
/// To a thing or a cell that was pressed, step by step, as keys would lead him there. The first press of theirs ends it,
/// and so does all that ends a press, or a foe.
/// </summary>
public partial class PlayerController
{
    Grid? _errand;

    public bool IsOnErrand => _errand is not null;

    /// <summary>He walks against whatever is there, which uses it. Not while a lesson says where he may go.</summary>
    public void Use(Grid goal)
    {
        if (!IsInputBlocked() && !IsRestricted && _pressedAt is null)
            (_errand, _isSent) = (goal, true);
    }

    /// <summary>A lesson says where he may go, or how.</summary>
    public bool IsRestricted => _restrictedDirection is not null || _restrictedActionType is not null;

    void GoOn(Grid goal)
    {
        if (IsRestricted || GameManager.Instance.CurrentRoom is { HasLivingEnemies: true })
            _errand = null;
        if (_errand is null || !Hero.IsActionEnable() || Hero.ThisGrid is not { } cell)
            return;
        GridRepository cells = GridRepository.Instance;
        bool isThere = cells.GetManhattanDistance(cell, goal) <= 1;
        Vector3 ahead = DirUtil.DirectionToVector3(Hero.Direction);
        Grid? before = goal.GridEntity is IInteractable { IsLow: true } ? cells.GetUnderGrid(goal) : null;
        // Looked for at each step: somebody may have come between.
        Grid? next = isThere ? goal : Find(before) ?? (before is null ? null : Find(null));
        if (isThere || next is null)
            _errand = null;
        if (next is not null && next != cell)
            TryBufferIntent(ActionType.Tap, ConvertInputToDirection(new(next.x - cell.x, next.y - cell.y)));

        Grid? Find(Grid? shunned) =>
            cells.PathSearch.FindHunt(
                cells,
                cell,
                goal,
                null,
                new((int)ahead.X, (int)ahead.Y),
                isCareful: true,
                shunned
            );
    }
}
