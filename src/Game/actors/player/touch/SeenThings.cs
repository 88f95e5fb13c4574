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
    public static Grid? At(Vector2 at)
    {
        GridRepository cells = GridRepository.Instance;
        Vector2Int own = RoomRngKeyUtility.ToGridPos(new(at, 0));
        if (cells.GetGridAt(own) is { } cell && LookOf(cell) is not null)
            return cell;
        for (int row = -Tallest; row <= 1; row++)
        for (int column = -1; column <= 1; column++)
            if (
                cells.GetGridAt(own + new Vector2Int(column, row)) is { } near
                && LookOf(near)?.Bounds.Contains(at) == true
            )
                return near;
        return null;
    }

    /// <summary>Null where there is nothing to use.</summary>
    public static Sprite? LookOf(Grid cell)
    {
        // A gate first: what keeps it shut stands before it, unseen.
        foreach (GridCover cover in cell.GridCovers)
            if (cover is { IsAlive: true } and IInteractable)
                return cover.Object.GetInChildren<Sprite>();
        return cell.GridEntity is { } entity and IInteractable ? entity.Object.GetInChildren<Sprite>() : null;
    }
}
