using System.Collections;
using Engine;

/// <summary>
/// Brings enemies or things into the caller's room. Until it is disposed of, the room doesn't count as cleared.
/// </summary>
public sealed class Summoning : IDisposable
{
    /// <summary>How long an enemy stands still after it has appeared.</summary>
    public const float DazedSeconds = 0.5f;

    readonly SceneObject? _caller;
    readonly RoomController? _room;
    readonly RoomController.EnemySpawnReservation? _reservation;
    readonly bool _countsTowardsClear;

    public Summoning(EffectContext context, string sourceTag)
        : this(context.CasterObject, 1, sourceTag, context.Caster is not Enemy enemy || enemy.CountTowardsClear) { }

    /// <summary>
    /// For enemies that come out of a dying one. Create it before that one is dead, or the room may count as cleared.
    /// </summary>
    public Summoning(Enemy fallen, int count, string sourceTag)
        : this(fallen.Object, count, sourceTag, fallen.CountTowardsClear) { }

    /// <summary>For enemies that a living one summons.</summary>
    public Summoning(Enemy caller, string sourceTag, bool countsTowardsClear)
        : this(caller.Object, 1, sourceTag, countsTowardsClear) { }

    /// <summary>For the enemy that this mark announces. A room that is cleared by force doesn't wait for it.</summary>
    public Summoning(EnemySummonSpawner mark)
        : this(mark.Object, 1, nameof(EnemySummonSpawner), countsTowardsClear: true, allowForceClear: true) { }

    /// <summary>For enemies that a thing summons. The room can be cleared without defeating them.</summary>
    public Summoning(GridFeature thing, string sourceTag)
        : this(thing.Object, 1, sourceTag, countsTowardsClear: false) { }

    Summoning(SceneObject? caller, int count, string sourceTag, bool countsTowardsClear, bool? allowForceClear = null)
    {
        _caller = caller;
        _room = (caller is { IsAlive: true } ? caller.GetInParents<RoomController>(alsoInactive: true) : null)
            ?? GameManager.Instance.CurrentRoom;
        _reservation = _room?.ReserveEnemySpawns(count, allowForceClear ?? !countsTowardsClear, sourceTag);
        _countsTowardsClear = countsTowardsClear;
    }

    public RoomController? Room => _room;

    /// <summary>
    /// Closed secret rooms don't count: nobody could defeat an enemy in there, and the room would never be cleared.
    /// </summary>
    public static bool IsFree(Grid cell) =>
        cell is { IsFree: true, HasCovers: false } && !RoomController.IsGridInClosedSecretZone(cell);

    /// <summary>
    /// The free cells in a square around the middle to which the hero can get. Behind walls he could defeat an enemy
    /// only with a pickaxe.
    /// </summary>
    /// <param name="range">In cells, to each side; 0 for the middle alone.</param>
    public static List<Grid> FreeAround(Grid middle, int range)
    {
        List<Grid> free = GridQuery.GetMatrixGrids(middle, range + 1, IsFree);
        FreeCells.DropUnreachable(free);
        return free;
    }

    /// <summary>
    /// Lets the room run the routine that brings them, since the caller may be gone by then. When the routine ends, the
    /// room no longer waits for them.
    /// </summary>
    public void Run(IEnumerator coming)
    {
        Component? host =
            _room is { IsActive: true } ? _room
            : _caller is { IsActive: true } ? _caller.Get<Enemy>()
            : null;
        if (host is null)
            Dispose();
        else
            host.Run(Co_Run(coming));
    }

    /// <summary>Summons one on each of these cells that is still free.</summary>
    /// <param name="welcome">Called with each enemy that has appeared.</param>
    /// <param name="body">Left out, they have that of their kind.</param>
    public void PlaceAll(
        EnemyType kind,
        IEnumerable<Grid> cells,
        float dazedSeconds = DazedSeconds,
        Action<Enemy>? welcome = null,
        Template? body = null
    )
    {
        EnemyData entry = DataManager.Instance.EnemyDB.GetEnemyByID((int)kind)!; // Each kind has an entry.
        foreach (Grid cell in cells)
        {
            if (cell.HasMainObject() || Place(body ?? entry.prefab, cell) is not Enemy enemy)
                continue;
            enemy.enemyData = entry;
            enemy.aiMachine.OnDisableAiTime(dazedSeconds);
            welcome?.Invoke(enemy);
        }
    }

    /// <summary>Null if there was no room for it.</summary>
    public IGridEntity? Place(Template template, Grid cell)
    {
        SceneObject thing = Pool.Get(template, new(cell.x, cell.y));
        if (thing.Get<IGridEntity>() is not { } placed || !placed.Initialize(cell))
        {
            Pool.Return(thing);
            return null;
        }
        if (placed is GridFeature feature)
            _room?.RegisterGridFeature(feature);
        if (placed is Enemy enemy)
        {
            _room?.RegisterSpawnedEnemy(enemy, _countsTowardsClear);
            enemy.isSummonedEnemy = true;
        }
        return placed;
    }

    public void Dispose() => _reservation?.Owner.CompleteSpawnReservation(_reservation);

    IEnumerator Co_Run(IEnumerator coming)
    {
        using (this)
            yield return coming;
    }
}
