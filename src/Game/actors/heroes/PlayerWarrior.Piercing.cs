using System.Collections;
using System.Numerics;
using Engine;

/// <summary>
/// The dash that passes enemies and breaks what stands in its way, up to the next wall. The attack at its end strikes
/// every cell that it has crossed.
/// </summary>
public sealed partial class PlayerWarrior
{
    /// <summary>The middle of each cell ahead, from the start of the dash to the end of its attack.</summary>
    readonly List<Vector3> breakthrough3SkillPathPositions = [];

    /// <summary>Whether the hero has learnt this dash.</summary>
    bool Pierces => BreakthroughLevel >= 3;

    /// <summary>The whole way, and the cell behind it.</summary>
    protected internal override IEnumerable<Vector2Int> ReachNow =>
        Pierces ? Enumerable.Range(1, PathAhead().Count + 1).Select(static y => new Vector2Int(0, y)) : base.ReachNow;

    protected override TargetingResult? AimOf(AttackData attack) =>
        attack == chargeAttack && breakthrough3SkillPathPositions.Count > 0
            ? new([.. breakthrough3SkillPathPositions.Union(PlacesToStrike(attack))])
            : base.AimOf(attack);

    IEnumerator Co_Pierce(AttackData attack, Action? onAttackStart, Action? onAttackComplete)
    {
        List<Grid> path = PathAhead();
        foreach (Grid cell in path)
            breakthrough3SkillPathPositions.Add(cell.vector3Pos);
        CurrentState = CharacterState.Dash;
        Animate(DashAnimID, true);
        try
        {
            if (Landing is { } landing && landing != ThisGrid)
                yield return Co_DashAlong(path.GetRange(0, path.IndexOf(landing) + 1));
            yield return null;
        }
        finally
        {
            Animate(DashAnimID, false);
        }
        CompleteAction(() =>
        {
            HideChargeBar(true);
            if (!PerformAttackAction(attack, onAttackStart, Finish))
                breakthrough3SkillPathPositions.Clear();
        });

        void Finish()
        {
            breakthrough3SkillPathPositions.Clear();
            onAttackComplete?.Invoke();
        }
    }

    /// <summary>All cells ahead, up to the first one that the dash can't pass.</summary>
    List<Grid> PathAhead()
    {
        List<Grid> path = [];
        Grid? next = ThisGrid is { } start ? Ahead(start, Direction) : null;
        while (next is { IsWalkable: true } && CanPass(next))
        {
            path.Add(next);
            next = Ahead(next, Direction);
        }
        return path;
    }

    static bool CanPass(Grid cell) => !cell.HasMainObject() || IsPierced(cell) || BreaksByTouch(cell);

    /// <summary>Any enemy but the giants.</summary>
    static bool IsPierced(Grid cell) =>
        cell.GridEntity is Character { HealthSystem.Faction: Faction.Enemy, data.gridSize: var size }
        && !(size.x >= 2 && size.y >= 2);

    static bool BreaksByTouch(Grid cell) => cell.GridEntity is GridFeature { BreaksByDash: true };

    /// <summary>
    /// The hero holds the last cell from the start on, or a wave of enemies could take it. Each cell on the way is told
    /// when he crosses it.
    /// </summary>
    IEnumerator Co_DashAlong(List<Grid> way)
    {
        Grid start = ThisGrid!, // The way began there.
            last = way[^1];
        float step = MoveSystem.StepSeconds / piercingSpeed;
        double begin = Clock.Time;
        if (!last.HasMainObject())
            StartMoveToGrid(last);
        MoveSystem.GlideTo(last, step * way.Count);
        int crossed = 0;
        bool isElsewhere = false;
        try
        {
            while (crossed < way.Count)
            {
                yield return null;
                if (IsLeavingGrid && Clock.IsOver(begin + step / 2))
                    ReleasePreviousGrid();
                while (crossed < way.Count && Clock.IsOver(begin + step * (crossed + 1)))
                {
                    isElsewhere = !Cross(crossed == 0 ? start : way[crossed - 1], way[crossed]);
                    if (isElsewhere)
                        yield break;
                    crossed++;
                }
            }
            // What stands at the end of the dash is hit once more than what he passes.
            TryBreakObstacleBlockingDash(last, Direction);
        }
        finally
        {
            if (!isElsewhere && !IsDie)
                StandOn(start, way, crossed);
        }
    }

    /// <summary>False when somebody who heard of it has killed the hero or sent it elsewhere.</summary>
    bool Cross(Grid from, Grid cell)
    {
        TryBreakObstacleBlockingDash(cell, Direction);
        // Listeners find the hero on the crossed cell, as after a step. The cells that he holds stay his.
        Grid? taken = ThisGrid,
            left = PrevGrid;
        ThisGrid = cell;
        PrevGrid = from;
        MoveSystem.TellCrossed(cell);
        if (!IsDie && ThisGrid == cell)
        {
            ThisGrid = taken;
            PrevGrid = left;
            return true;
        }
        foreach (Grid? held in new[] { taken, left })
            if (held != ThisGrid && held?.GridEntity == this)
                held.ClearMainEntity();
        return false;
    }

    /// <summary>
    /// Lets him stand on the last free cell of his way: something may still stand at its end, or the dash was cut
    /// short.
    /// </summary>
    void StandOn(Grid start, List<Grid> way, int crossed)
    {
        MoveSystem.StopMove();
        // If he was stopped after he had left the start, he comes back to it, which is a move too.
        bool hasLeft = start.GridEntity != this;
        Hold(way.Take(crossed).LastOrDefault(IsFree) ?? start, start);
        ReleasePreviousGrid();
        if (IsActive && ThisGrid is { } reached && (hasLeft || reached != start))
            CompleteMoveToGrid(reached);
        Land();
    }

    /// <summary>
    /// Gives up the cell that he held during the dash for the one where he stands. If somebody has taken that one, he
    /// keeps his own.
    /// </summary>
    void Hold(Grid end, Grid start)
    {
        if (ThisGrid is not { } taken || taken == end || !IsFree(end))
            return;
        if (taken != start && taken.GridEntity == this)
            taken.ClearMainEntity();
        if (end.GridEntity == this)
            ThisGrid = end;
        else
            SetGrid(end);
        PrevGrid = start;
    }

    bool IsFree(Grid cell) => cell.GridEntity is not { } there || there == this;
}
