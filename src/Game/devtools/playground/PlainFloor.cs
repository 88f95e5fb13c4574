using Engine;

/// <summary>A room without walls or things: cells that can be walked on, from (0, 0) at the lower left.</summary>
public sealed class PlainFloor : Component
{
    public int columns = 1,
        rows = 1;

    SceneObject? _tiles;

    protected override void Created() => Lay(columns, rows);

    /// <summary>Makes new cells. Whatever stood on the old ones stands nowhere now.</summary>
    public void Lay(int columns, int rows)
    {
        GridRepository cells = Game.Of<GridRepository>();
        cells.Initialize(new Grid?[columns, rows]);
        _tiles?.Destroy();
        _tiles = new SceneObject("Floor", Object);
        for (int x = 0; x < columns; x++)
        for (int y = 0; y < rows; y++)
            _tiles.Add(new Floor()).Initialize(cells.GetGridAt(x, y));
    }
}
