using System.Numerics;

/// <summary>
/// Each blow alone can be left. Several at once could close every way out, so an enemy looks at the red of the others
/// before it begins one of its own.
/// </summary>
public partial class Enemy
{
    /// <summary>So many steps lead out of the red even from a corner.</summary>
    const int MostStepsOut = 3;

    /// <summary>Whoever has just stepped out of the red hasn't looked around yet.</summary>
    const float ArrivingSeconds = 0.3f;

    /// <summary>
    /// So many wind up at the same time. Nobody can tell apart the red of more, even if a way leads out of it.
    /// </summary>
    const int MostAtOnce = 2;

    /// <summary>Bosses have a rhythm of their own.</summary>
    bool LeavesWayOut => this is not EnemyBoss;

    /// <summary>Whether the player couldn't find a way out of the red any more if that attack began now.</summary>
    internal bool ClosesWayOut(AttackData attack)
    {
        if (
            !LeavesWayOut
            || attack.warningSeconds <= 0
            || aiMachine.blackBoard.nearEenmyCharacter is not Player { ThisGrid: { } cell } hero
            || FindMarked(attack) is not { } marked
        )
            return false;
        if (IsItsTurnLater())
            return true;
        if (DangerArea.LiesOn(cell))
            return TakesRefuge(cell, marked);
        if (!marked.Contains(cell))
            return false;
        bool hasJustFled =
            hero.PrevGrid is { } left && DangerArea.LiesOn(left) && hero.MoveSystem.HasMovedWithin(ArrivingSeconds);
        return hasJustFled
            || FurtherSteps(cell, marked, avoidsOthers: true) is null
                && FurtherSteps(cell, marked, avoidsOthers: false) is not null;
    }

    bool IsItsTurnLater()
    {
        int striking = 0;
        foreach (Enemy other in GameManager.Instance.CurrentRoom?.SpawnedEnemies ?? [])
            if (other != this && other is { IsDie: false, CurrentWindUpSeconds: > 0 })
                striking++;
        return striking >= MostAtOnce;
    }

    /// <summary>
    /// Whether it would strike any cell to which the hero can flee now: his player has already decided on one, and
    /// doesn't see in time that it turns red, too.
    /// </summary>
    static bool TakesRefuge(Grid hero, List<Grid> marked)
    {
        for (Direction side = Direction.Up; side <= Direction.Right; side++)
            if (Ahead(hero, side) is { IsFree: true } refuge && marked.Contains(refuge) && !DangerArea.LiesOn(refuge))
                return true;
        return false;
    }

    /// <summary>
    /// How many steps more than one lead from there out of the marked cells; null when none do.
    /// </summary>
    /// <param name="avoidsOthers">Neither leads through the red of others nor ends there.</param>
    static int? FurtherSteps(Grid from, List<Grid> marked, bool avoidsOthers)
    {
        List<Grid> reached = [from];
        for (int further = 0, next = 0; further < MostStepsOut; further++)
        for (int end = reached.Count; next < end; next++)
        for (Direction side = Direction.Up; side <= Direction.Right; side++)
            if (
                Ahead(reached[next], side) is { IsFree: true } free
                && !reached.Contains(free)
                && !(avoidsOthers && DangerArea.LiesOn(free))
            )
            {
                if (!marked.Contains(free))
                    return further;
                reached.Add(free);
            }
        return null;
    }

    /// <summary>The cells that would turn red; null for an attack that follows its target.</summary>
    List<Grid>? FindMarked(AttackData attack)
    {
        if (FindCells(attack.visualData.visualTargetingModule ?? attack.targetingModule)?.Positions is not { } places)
            return null;
        List<Grid> marked = [];
        foreach (Vector3 place in places)
            if (GridRepository.Instance.CellAt(place) is { } cell)
                marked.Add(cell);
        return marked;
    }
}
