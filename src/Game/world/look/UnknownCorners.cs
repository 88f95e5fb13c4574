using System.Numerics;
using Engine;

/// <summary>
/// Solid wall where the closed pockets of a room lie. Once one is broken into, its wall crumbles and what was hidden
/// there is seen.
/// </summary>
public sealed class UnknownCorners : Component
{
    public required Template crumbles,
        found;

    readonly List<Vector2Int> _cells = [];
    readonly List<Component> _unseen = [];
    RoomLook _look = null!; // Cover sets these three, right after the template was copied.
    RoomShape _shape = null!;
    RoomController _room = null!;
    SceneObject? _wall;
    Vector2Int _corner;

    /// <param name="corner">The cell of the room's shape that counts as (0, 0).</param>
    public void Cover(RoomLook look, RoomShape shape, RoomController room, Vector2Int corner)
    {
        _look = look;
        _shape = shape;
        _room = room;
        _corner = corner;
        room.onSecretEntranceOpened += Uncover;
        WallUp();
    }

    protected override void Destroyed() => _room.onSecretEntranceOpened -= Uncover;

    void Uncover()
    {
        foreach (Component part in _unseen)
        {
            part.IsOn = true;
            // While it was hidden, its animation stood still.
            if (part is Figure && part.Object.GetInParents<Animator>() is { } animator)
                animator.Play(animator.State.name);
        }
        List<Vector2Int> before = [.. _cells];
        WallUp();
        foreach (Vector2Int cell in before)
        {
            if (_cells.Contains(cell))
                continue;
            Vector2 place = new(_corner.x + cell.x, _corner.y + cell.y);
            Pool.Get(crumbles, place);
            if (CellAt(cell) is { IsDoorway: true })
                Pool.Get(found, place);
        }
    }

    /// <summary>Puts solid wall over all pockets that are closed now.</summary>
    void WallUp()
    {
        _wall?.Destroy();
        _wall = null;
        _cells.Clear();
        _unseen.Clear();
        for (int x = 0; x < _shape.Columns; x++)
        for (int y = 0; y < _shape.Rows; y++)
            if (_room.IsClosedSecretZone(CellAt(new(x, y))))
                _cells.Add(new(x, y));
        if (_cells.Count == 0)
            return;
        PlaceLook place = _look.place;
        _wall = new SceneObject("Wall", Object);
        if (place.thicket.Length > 0)
            Overgrow(_wall, place);
        else
            Masonry.Cover(
                _wall,
                place,
                new(
                    new(_shape.Columns, _shape.Rows, (x, y) => _shape.Has(x, y) && !_cells.Contains(new(x, y))),
                    place.neighbours
                ),
                _cells
            );
        foreach (Vector2Int cell in _cells)
            HideThingsOn(cell);
        foreach (SceneObject hung in _look.Hung)
            if (_cells.Contains(CellBelow(hung)))
                Hide(hung);
    }

    /// <summary>The cell of the room before the piece of wall on which it hangs.</summary>
    static Vector2Int CellBelow(SceneObject hung)
    {
        const float Most = 1.2f;
        return new((int)MathF.Round(hung.LocalPosition.X), (int)MathF.Ceiling(hung.LocalPosition.Y - Most));
    }

    void Overgrow(SceneObject below, PlaceLook place)
    {
        foreach (Vector2Int cell in _cells)
            new SceneObject("Bush", below) { LocalPosition = new(cell.x - 0.5f, cell.y - 0.5f) }.Add(
                new Sprite { picture = place.thicket[^1], order = SortingOrder.Feature.InRow(_corner.y + cell.y) }
            );
    }

    /// <summary>Things on an unknown cell are hidden, but there all the same.</summary>
    void HideThingsOn(Vector2Int cell)
    {
        Grid grid = CellAt(cell)!; // Only cells of the world can be closed.
        foreach (GridCover cover in grid.GridCovers)
            Hide(cover.Object);
        if (grid.GridEntity is { } entity)
            Hide(entity.Object);
    }

    void Hide(SceneObject thing)
    {
        var parts = new List<Component>();
        Gather(thing, parts);
        foreach (Component part in parts)
        {
            if (!part.IsOn)
                continue;
            part.IsOn = false;
            _unseen.Add(part);
        }
    }

    static void Gather(SceneObject thing, List<Component> into)
    {
        var seen = new List<Drawn>();
        var lights = new List<RoomLight>();
        thing.GetAllInChildren(seen, alsoInactive: true);
        thing.GetAllInChildren(lights, alsoInactive: true);
        into.AddRange(seen);
        into.AddRange(lights);
    }

    Grid? CellAt(Vector2Int cell) => GridRepository.Instance.GetGridAt(_room.roomData.GridContext, _corner + cell);
}
