using Engine;

/// <summary>Brings somebody or something into the room of whoever called. The room isn't clear before it is disposed of.</summary>
public sealed class Summoning : IDisposable
{
    readonly RoomController? _room;
    readonly RoomController.EnemySpawnReservation? _reservation;
    readonly bool _countsTowardsClear;

    public Summoning(EffectContext context, string sourceTag)
    {
        _room = (context.CasterObject is { IsAlive: true } caster ? caster.GetInParents<RoomController>(alsoInactive: true) : null) ?? GameManager.Instance?.CurrentRoom;
        _reservation = _room?.ReserveEnemySpawns(1, allowForceClear: false, sourceTag);
        _countsTowardsClear = context.Caster is not Enemy enemy || enemy.CountTowardsClear;
    }

    public static bool IsFree(Grid cell) => KnockBackEffectModule.IsFree(cell) && !cell.HasCovers;

    /// <summary>Null when there was no place for it.</summary>
    public IGridEntity? Place(Template template, Grid cell)
    {
        SceneObject thing = Pool.Get(template, new(cell.x, cell.y));
        if (thing.Get<IGridEntity>() is not { } placed || !placed.Initialize(cell))
        {
            Pool.Return(thing);
            return null;
        }
        if (placed is GridFeature feature) _room?.RegisterGridFeature(feature);
        if (placed is Enemy enemy)
        {
            _room?.RegisterSpawnedEnemy(enemy, _countsTowardsClear);
            enemy.isSummonedEnemy = true;
        }
        return placed;
    }

    public void Dispose() => _reservation?.Owner.CompleteSpawnReservation(_reservation);
}
