using Engine;

/// <summary>
/// Draws the red on a cell over a giant whose picture hides it. On his own cells it stays below him: so the player sees
/// on which he stands, and that his blow goes on behind him.
/// </summary>
public sealed class RedOverGiant : Component
{
    /// <summary>How many rows a giant reaches up from his own cells.</summary>
    const int Tallest = 4;

    /// <summary>Whatever stands in a room has a higher order than what lies on its floor.</summary>
    const int HighestOnFloor = 99;

    /// <summary>Its parts that lie on the floor, with their orders there. The lowest comes first.</summary>
    readonly List<(Sprite Part, int Order)> _flat = [];

    protected override void Created()
    {
        List<Sprite> parts = [];
        Object.GetAllInChildren(parts, alsoInactive: true);
        foreach (Sprite part in parts)
            if (part.order <= HighestOnFloor)
                _flat.Add((part, part.order));
    }

    protected override void LateUpdate()
    {
        // Not over whoever stands before him.
        int lift = GiantBefore() is { } giant ? giant.Renderer.order + 1 - _flat[0].Order : 0;
        foreach ((Sprite part, int order) in _flat)
            part.order = order + lift;
    }

    /// <summary>The giant whose picture hides this cell, and who doesn't stand on it; null for none.</summary>
    Enemy? GiantBefore()
    {
        GridRepository cells = GridRepository.Instance;
        Grid? cell = cells.CellAt(Object.Position);
        for (int below = 1; below <= Tallest; below++)
            if (
                cell is not null
                && cells.GetGridAt(cell.x, cell.y - below)?.GridEntity
                    is Enemy { data.gridSize: { x: > 1 } or { y: > 1 } } giant
            )
                return giant != cell.GridEntity && giant.Renderer.Bounds.Contains(Object.Position) ? giant : null;
        return null;
    }
}
