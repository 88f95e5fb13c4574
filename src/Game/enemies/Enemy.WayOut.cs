using System.Numerics;
using Engine;

/// <summary>
/// Each blow alone can be left. Several at once could close every way out, so an enemy looks at the red of the others
/// before it begins one of its own.
/// </summary>
public partial class Enemy
{
    /// <summary>So many steps lead out of the red even along a wall, past a row of foes.</summary>
    const int MostStepsOut = 5;

    /// <summary>
    /// Whoever has stepped out of the red looks around first, and then has time for a blow of his own. Otherwise each
    /// flight would end in the next red, and nobody could do anything but flee.
    /// </summary>
    const float RespiteSeconds = 0.7f;

    /// <summary>Within that time after his cell has turned red, a player who flees is on his way.</summary>
    const float FleeingSeconds = 0.7f;

    /// <summary>
    /// So many wind up at the same time. Nobody can tell apart the red of more, even if a way leads out of it.
    /// </summary>
    const int MostAtOnce = 2;

    /// <summary>Bosses have a rhythm of their own.</summary>
    bool LeavesWayOut => this is not EnemyBoss;

    /// <summary>Also true for a dash, which has no wind-up.</summary>
    bool IsWarning => _warnings.Exists(static shown => shown.Now is not null);

    /// <summary>Whether the player couldn't find a way out of the red any more if that attack began now.</summary>
    /// <param name="isImpatient">It has waited for long, and spares only a hero who is fleeing.</param>
    internal bool ClosesWayOut(AttackData attack, bool isImpatient = false)
    {
        if (
            !LeavesWayOut
            || attack.warningSeconds <= 0
            || aiMachine.blackBoard.nearEenmyCharacter is not Player { ThisGrid: { } cell }
            || FindMarked(attack) is not { } marked
        )
            return false;
        if (IsItsTurnLater())
            return true;
        if (DangerArea.LiesOn(cell))
            return !(isImpatient && DangerArea.LayOn(cell, Clock.RealTime - FleeingSeconds))
                && FindRefuges(cell).Exists(marked.Contains);
        if (!marked.Contains(cell))
            return false;
        return Game.Own<LastFlight>().IsWithin(Clock, RespiteSeconds)
            || FurtherSteps(cell, marked, avoidsOthers: true) is null
                && (!isImpatient || FurtherSteps(cell, marked, avoidsOthers: false) is not null);
    }

    /// <summary>
    /// The nearest free cells without red. The player has already decided on one, and doesn't see in time that it turns
    /// red, too, or that somebody takes it.
    /// </summary>
    internal static List<Grid> FindRefuges(Grid hero)
    {
        List<Grid> reached = [hero],
            refuges = [];
        for (int steps = 0, next = 0; steps < MostStepsOut && refuges.Count == 0; steps++)
        for (int end = reached.Count; next < end; next++)
        for (Direction side = Direction.Up; side <= Direction.Right; side++)
            if (Ahead(reached[next], side) is { IsFree: true } free && !reached.Contains(free))
            {
                reached.Add(free);
                if (!DangerArea.LiesOn(free))
                    refuges.Add(free);
            }
        return refuges;
    }

    bool IsItsTurnLater()
    {
        int striking = 0;
        foreach (Enemy other in GameManager.Instance.CurrentRoom?.SpawnedEnemies ?? [])
            if (other != this && other is { IsDie: false, IsWarning: true })
                striking++;
        return striking >= MostAtOnce;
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
