using Engine;

/// <summary>Lets foes stand in rooms that no run has laid.</summary>
static class GalleryFoes
{
    /// <returns>Null when there is no room for him.</returns>
    public static Enemy? Bring(Template kind, Grid? cell, bool countsTowardsClear)
    {
        if (cell is not { IsWalkable: true } || cell.HasMainObject())
            return null;
        Enemy foe = Pool.Get(kind, new(cell.x, cell.y)).Need<Enemy>();
        if (!foe.Initialize(cell))
        {
            Pool.Return(foe.Object);
            return null;
        }
        // Each gallery makes its room before it calls anybody.
        GameManager.Instance.CurrentRoom!.RegisterSpawnedEnemy(foe, countsTowardsClear);
        return foe;
    }
}
