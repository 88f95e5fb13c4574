using System.Numerics;

/// <summary>What an enemy knows of its own blow before it asks whether that would close a hero's way out.</summary>
public partial class Enemy
{
    /// <summary>
    /// So many wind up at the same time. Nobody can tell apart the red of more, even if a way leads out of it.
    /// </summary>
    const int MostAtOnce = 2;

    /// <summary>Filled anew each time, since whoever waits for its turn asks ten times a second.</summary>
    readonly List<Grid> _marked = [];

    /// <summary>Bosses have a rhythm of their own.</summary>
    bool LeavesWayOut => this is not EnemyBoss;

    /// <summary>Also true for a dash, which has no wind-up.</summary>
    bool IsWarning => _warnings.Exists(static shown => shown.Now is not null);

    /// <summary>Whether the player couldn't find a way out of the red any more if that attack began now.</summary>
    /// <param name="isImpatient">
    /// It has waited for long, and no longer spares whoever has stayed in the red or in a dead end.
    /// </param>
    internal bool ClosesWayOut(AttackData attack, bool isImpatient = false) =>
        LeavesWayOut
        && attack.warningSeconds > 0
        && aiMachine.blackBoard.nearEenmyCharacter is Player { ThisGrid: { } hero }
        && FindMarked(attack) is { } marked
        && (IsItsTurnLater() || WayOut.IsClosedByBlow(hero, marked, isImpatient));

    bool IsItsTurnLater()
    {
        int striking = 0;
        foreach (Enemy other in GameManager.Instance.CurrentRoom?.SpawnedEnemies ?? [])
            if (other != this && other is { IsDie: false, IsWarning: true })
                striking++;
        return striking >= MostAtOnce;
    }

    /// <summary>The cells that would turn red; null for an attack that follows its target.</summary>
    List<Grid>? FindMarked(AttackData attack)
    {
        if (FindCells(attack.visualData.visualTargetingModule ?? attack.targetingModule)?.Positions is not { } places)
            return null;
        _marked.Clear();
        foreach (Vector3 place in places)
            if (GridRepository.Instance.CellAt(place) is { } cell)
                _marked.Add(cell);
        return _marked;
    }
}
