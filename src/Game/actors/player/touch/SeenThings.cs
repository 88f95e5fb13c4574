using System.Numerics;
using Engine;

/// <summary>
/// Things that can be used are taller than their cells. A player who points at the picture of one means it.
/// </summary>
static class SeenThings
{
    /// <summary>How many cells a thing may reach up from its own.</summary>
    const int Tallest = 2;

    /// <summary>The cell of the thing that is seen there; null for none.</summary>
    public static Grid? At(Vector2 at) =>
        GridRepository.Instance.GetGridAt(CellOf(at)) is { } cell && LookOf(cell) is not null ? cell : Find(at, LookOf);

    /// <summary>What is seen there and only stands in the way; null for none.</summary>
    public static Sturdy? SceneryAt(Vector2 at) => Find(at, LookOfScenery)?.GridEntity?.Object.Get<Sturdy>();

    /// <summary>Null where there is nothing to use.</summary>
    public static Sprite? LookOf(Grid cell)
    {
        // A gate first: what keeps it shut stands before it, unseen.
        foreach (GridCover cover in cell.GridCovers)
            if (cover is { IsAlive: true } and IInteractable)
                return cover.Object.GetInChildren<Sprite>();
        return cell.GridEntity is { } entity and IInteractable ? entity.Object.GetInChildren<Sprite>() : null;
    }

    static Sprite? LookOfScenery(Grid cell) =>
        cell.GridEntity is { } entity && entity.Object.Get<Sturdy>() is not null
            ? entity.Object.GetInChildren<Sprite>()
            : null;

    static Vector2Int CellOf(Vector2 at) => RoomRngKeyUtility.ToGridPos(new(at, 0));

    static Grid? Find(Vector2 at, Func<Grid, Sprite?> look)
    {
        Vector2Int own = CellOf(at);
        for (int row = -Tallest; row <= 1; row++)
        for (int column = -1; column <= 1; column++)
            if (
                GridRepository.Instance.GetGridAt(own + new Vector2Int(column, row)) is { } near
                && look(near)?.Bounds.Contains(at) == true
            )
                return near;
        return null;
    }
}
