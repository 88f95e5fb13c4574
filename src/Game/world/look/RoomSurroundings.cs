using Engine;

/// <summary>
/// The plan of a room and everything around it: solid mass, out of which neighbouring rooms are cut. It reaches as far
/// as any window shows around the hero.
/// </summary>
public sealed class RoomSurroundings
{
    const int Beside = 19,
        Above = 13,
        Below = 11,
        WidthBeside = 7;

    /// <summary>The cells of mass between two rooms. A wall is one and a half cells high, so it takes two.</summary>
    const int Apart = 2;

    readonly RoomShape _room;
    readonly Neighbour[] _kinds;
    readonly HashSet<(int X, int Y)> _neighbours = [];

    /// <summary>Counts the neighbours, so that their kinds follow one another.</summary>
    int _next;

    /// <summary>Cell (0, 0) is the lower left one of the room.</summary>
    public RoomSurroundings(RoomShape room, Neighbour[] kinds)
    {
        _room = room;
        _kinds = kinds;
        int columns = room.Columns,
            rows = room.Rows;
        if (kinds.Length == 0)
            return;
        CutBetween(rows + Above, rows + Apart, 0, columns);
        CutBetween(-1 - Apart, -Below, 0, columns);
        int band = 0;
        for (int away = Apart; away < Beside; away += WidthBeside + Apart)
        {
            // Each band begins at another height, or the neighbours would stand in rows like a table.
            CutBetween(rows + Above - 2 * band, -Below, -away - WidthBeside, WidthBeside);
            CutBetween(rows + Above - 3 - band, -Below, columns + away, WidthBeside);
            band++;
        }
    }

    public int Left => -Beside;
    public int Right => _room.Columns - 1 + Beside;
    public int Bottom => -Below;
    public int Top => _room.Rows - 1 + Above;

    /// <summary>Each neighbour and where its upper left cell lies.</summary>
    public List<(Neighbour Kind, int X, int Y, int Columns)> Neighbours { get; } = [];

    public bool IsPlayed(int x, int y) => _room.Has(x, y);

    public bool IsMass(int x, int y) => !IsPlayed(x, y) && !_neighbours.Contains((x, y));

    /// <summary>How many cells away from the room; 0 inside.</summary>
    public int Away(int x, int y) =>
        Math.Max(0, Math.Max(Math.Max(-x, x - _room.Columns + 1), Math.Max(-y, y - _room.Rows + 1)));

    /// <summary>Every second cell is a little darker, so that steps can be counted.</summary>
    public static Color Shade(int x, int y) => (x + y) % 2 == 0 ? Color.White : new(0.94f, 0.94f, 0.94f);

    /// <summary>Cuts out neighbours, one below the other.</summary>
    void CutBetween(int top, int bottom, int x, int columns)
    {
        while (top > bottom)
            top = Cut(x, top, columns);
    }

    /// <summary>Cuts out one neighbour, and returns the row in which the next one below it can begin.</summary>
    int Cut(int x, int top, int columns)
    {
        Neighbour kind = _kinds[_next++ % _kinds.Length];
        int bottom = top - kind.floor.Length;
        bool isAboveRoom = x == 0 && top > _room.Rows;
        // Too little is left between this neighbour and the room below it.
        if (isAboveRoom && bottom < _room.Rows + Apart - 1)
            return bottom;
        Neighbours.Add((kind, x, top, columns));
        for (int row = 0; row < kind.floor.Length; row++)
        for (int column = 0; column < columns; column++)
            if (kind.floor[row][column % kind.floor[row].Length] != '#')
                _neighbours.Add((x + column, top - row));
        return bottom - Apart;
    }
}
