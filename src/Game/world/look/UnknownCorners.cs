using System.Numerics;
using Engine;

/// <summary>
/// Hides the secret pockets of a room under solid wall. When the hero breaks into one, its wall crumbles and shows what
/// is there.
/// </summary>
public sealed class UnknownCorners : Component
{
    public required Template crumbles,
        found;

    /// <summary>The cells under the wall. They count from the lower left of the room's shape.</summary>
    readonly List<Vector2Int> _cells = [];

    /// <summary>Pictures and lights that were switched off because they are under the wall.</summary>
    readonly List<Component> _unseen = [];
    RoomLook _look = null!; // Cover sets these three right after the template was copied.
    RoomShape _shape = null!;
    RoomController _room = null!;
    SceneObject? _wall;

    /// <summary>The cell of the world that is (0, 0) in the shape.</summary>
    Vector2Int _corner;

    /// <param name="corner">The cell of the world that is (0, 0) in the shape.</param>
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

    /// <summary>Draws solid wall over all pockets that are still closed.</summary>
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

    /// <summary>The cell of the room just below the piece of wall on which a lamp or banner hangs.</summary>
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

    /// <summary>The things on a hidden cell can't be seen, but they are there and work as usual.</summary>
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
        var seen = new List<Drawn>();
        var lights = new List<RoomLight>();
        thing.GetAllInChildren(seen, alsoInactive: true);
        thing.GetAllInChildren(lights, alsoInactive: true);
        foreach (Component part in seen.Concat<Component>(lights))
        {
            if (!part.IsOn)
                continue;
            part.IsOn = false;
            _unseen.Add(part);
        }
    }

    Grid? CellAt(Vector2Int cell) => GridRepository.Instance.GetGridAt(_room.roomData.GridContext, _corner + cell);
}
