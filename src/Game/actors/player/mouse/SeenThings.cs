using System.Numerics;
using Engine;

/// <summary>
/// Finds the thing at whose picture the player points. Things are taller than their cells, so it may stand further
/// below.
/// </summary>
static class SeenThings
{
    /// <summary>How many cells a thing may reach up from its own.</summary>
    const int Tallest = 2;

    /// <summary>
    /// How many cells the largest pieces of scenery reach to each side and up from the one on which they stand.
    /// </summary>
    const int Aside = 3,
        Up = 4;

    /// <summary>
    /// The cell of the thing that is seen there and can be used or broken; null for none. If the picture of another
    /// thing reaches up over one that can be broken, the one in front is meant only if a way leads to it.
    /// </summary>
    public static Grid? At(Vector2 at)
    {
        GridRepository cells = GridRepository.Instance;
        Grid? pointed = cells.GetGridAt(CellOf(at));
        // Walls fill their pictures, so they hide what is behind them.
        if (cells.GetUnderGrid(pointed) is { GridEntity: Wall wall } below && LookOf(wall)?.Bounds.Contains(at) == true)
            return below;
        if (pointed is not null && LookOf(pointed) is not null)
            return pointed;
        Grid? near = Find(at, LookOf);
        if (pointed is not { GridEntity: GridFeature { IsBreakable: true } })
            return near;
        bool isCovered = near is not null && near.y < pointed.y && IsWayTo(near);
        return isCovered ? near : pointed;
    }

    /// <summary>
    /// The scenery that is seen there, which can be knocked on but not used; null for none, or if something is meant
    /// that can be used.
    /// </summary>
    public static Sturdy? SceneryAt(Vector2 at) =>
        At(at) is not null
            ? null
            : Sturdy.Of(GridRepository.Instance.GetGridAt(CellOf(at))?.GridEntity)
                ?? Find(at, LookOfScenery)?.GridEntity?.Object.Get<Sturdy>();

    /// <summary>The nearest scenery that is seen over the middle of that cell; null for none.</summary>
    public static Sturdy? SceneryOver(Grid cell)
    {
        Grid? nearest = null;
        for (int row = -Up; row <= 1; row++)
        for (int column = -Aside; column <= Aside; column++)
            if (
                GridRepository.Instance.GetGridAt(cell.pos + new Vector2Int(column, row)) is { } near
                && (nearest is null || cell.StepsTo(near) < cell.StepsTo(nearest))
                && LookOfScenery(near)?.Bounds.Contains(new(cell.x, cell.y)) == true
            )
                nearest = near;
        return nearest?.GridEntity?.Object.Get<Sturdy>();
    }

    /// <summary>The picture of what can be used on that cell; null for nothing.</summary>
    public static Sprite? LookOf(Grid cell)
    {
        // A gate comes first, since an unseen thing that keeps it shut may stand on the same cell.
        foreach (GridCover cover in cell.GridCovers)
            if (cover is { IsAlive: true } and IInteractable)
                return cover.Object.GetInChildren<Sprite>();
        return cell.GridEntity is { } entity and IInteractable ? LookOf(entity) : null;
    }

    static Sprite? LookOf(GridEntity entity) => entity.Object.GetInChildren<Sprite>();

    static Sprite? LookOfScenery(Grid cell) =>
        cell.GridEntity is { } entity && entity.Object.Get<Sturdy>() is not null ? LookOf(entity) : null;

    static bool IsWayTo(Grid thing)
    {
        GridRepository cells = GridRepository.Instance;
        return GameManager.Instance.ActivePlayer?.ThisGrid is { } hero
            && (
                cells.GetManhattanDistance(hero, thing) == 1
                || cells.PathSearch.FindHunt(hero, thing, quarry: null, heading: default) is not null
            );
    }

    static Vector2Int CellOf(Vector2 at) => RoomRngKeyUtility.ToGridPos(new(at, 0));

    static Grid? Find(Vector2 at, Func<Grid, Sprite?> look)
    {
        Vector2Int pointed = CellOf(at);
        for (int row = -Tallest; row <= 1; row++)
        for (int column = -1; column <= 1; column++)
            if (
                GridRepository.Instance.GetGridAt(pointed + new Vector2Int(column, row)) is { } near
                && look(near)?.Bounds.Contains(at) == true
            )
                return near;
        return null;
    }
}
