using Engine;

/// <summary>Puts foes into the rooms of galleries, which belong to no run.</summary>
static class GalleryFoes
{
    /// <returns>Null if nobody can stand on that cell now.</returns>
    public static Enemy? Bring(Template kind, Grid? cell, bool countsTowardsClear)
    {
        if (cell is not { IsWalkable: true } || cell.HasMainObject())
            return null;
        Enemy foe = Pool.Get(kind, new(cell.x, cell.y)).Need<Enemy>();
        // A large enemy also needs cells beside this one.
        if (!foe.Initialize(cell))
        {
            Pool.Return(foe.Object);
            return null;
        }
        // Each gallery makes its room before it brings foes.
        GameManager.Instance.CurrentRoom!.RegisterSpawnedEnemy(foe, countsTowardsClear);
        return foe;
    }
}
