using Engine;

/// <summary>All things that stand or lie in the room. They are removed together with it.</summary>
sealed class RoomThings(RoomController room)
{
    readonly HashSet<GridCover> _covers = [];
    readonly List<ItemEntity> _items = [];

    public HashSet<GridTile> Tiles { get; } = [];
    public HashSet<GridFeature> Features { get; } = [];

    /// <summary>Items that were dropped and not picked up yet.</summary>
    public IReadOnlyList<ItemEntity> Items => _items;

    /// <summary>An enemy will come out of a mark on the ground.</summary>
    public bool HasSummoner
    {
        get
        {
            foreach (GridCover cover in _covers)
                if (cover is ISummonsEnemies { Object.IsActive: true })
                    return true;
            return false;
        }
    }

    public void Add(GridCover cover)
    {
        if (_covers.Add(cover) && cover is ItemEntity item)
            _items.Add(item);
    }

    public void Remove(GridCover cover)
    {
        if (_covers.Remove(cover) && cover is ItemEntity item)
            _items.Remove(item);
    }

    /// <summary>
    /// Returns to the pool what was dropped, thrown or summoned. The room's own portals, traps and walls stay for the
    /// next visit.
    /// </summary>
    public void GiveBackPooled()
    {
        foreach (GridCover cover in _covers.ToArray())
            if (!cover.IsAlive || !cover.Object.IsIn(room.Object) && TryGiveBack(cover))
                Remove(cover);
        foreach (GridFeature feature in Features.ToArray())
            if (!feature.IsAlive || feature.ReleaseToPoolOnRoomTeardown && TryGiveBack(feature))
                Features.Remove(feature);
    }

    /// <summary>Takes all things off their cells, and forgets them.</summary>
    public void Clear()
    {
        GiveBackPooled();
        foreach (GridTile tile in Tiles)
            tile.GridClear();
        foreach (GridCover cover in _covers)
            cover.GridClear();
        foreach (GridFeature feature in Features)
            feature.GridClear();
        Tiles.Clear();
        _covers.Clear();
        _items.Clear();
        Features.Clear();
    }

    static bool TryGiveBack<T>(T thing)
        where T : Component, IGridEntity
    {
        if (thing.Object.Get<PoolKeyHolder>() is not { IsIdle: false })
            return false;
        thing.GridClear();
        Pool.Return(thing.Object);
        return true;
    }
}
