using System.Numerics;
using Engine;

/// <summary>
/// All cells of the world. A cell is made only when it is first asked for, and so is the array of its column. Otherwise
/// each new stage would have to make more than half a million cells.
/// </summary>
public sealed class GridRepository
{
    Cells? _main,
        _sandbox;
    Vector2Int _sandboxOrigin;

    public static GridRepository Instance => Game.Of<GridRepository>();

    /// <summary>One search of each kind for everybody, so that their memory is used again.</summary>
    internal AStarSearch AStarSearch => field ??= new(this);
    internal PathSearch PathSearch => field ??= new(this);

    /// <summary>The next number for <see cref="Grid.searchPlace"/>.</summary>
    internal long NextSearchPlace { get; set; } = 1;

    public GridContextType ActiveContext { get; private set; }

    /// <summary>The size of the active world.</summary>
    public Vector2Int mapGridSize =>
        SizeOf(ActiveContext == GridContextType.SideSandbox && _sandbox is not null ? _sandbox : _main);

    /// <summary>Cells that are missing are made when needed.</summary>
    public void InitializeMainWorld(Grid?[,] data) => _main = new(data);

    /// <summary>
    /// Forgets all cells of the main world for a new stage. The arrays are used again, since new ones for each stage
    /// would leave megabytes of garbage.
    /// </summary>
    public void RenewMainWorld(Vector2Int size)
    {
        if (_main?.Size == size)
            _main.Clear();
        else
            _main = new(size);
    }

    public void Initialize(Grid?[,] data) => InitializeMainWorld(data);

    public void InitializeSideSandbox(Grid?[,] data, Vector2Int worldOrigin)
    {
        _sandbox = new(data);
        _sandboxOrigin = worldOrigin;
    }

    public void ClearSideSandbox()
    {
        _sandbox = null;
        ActiveContext = GridContextType.MainWorld;
    }

    public void SetActiveContext(GridContextType context) => ActiveContext = context;

    /// <summary>Makes that world the active one until the result is disposed.</summary>
    public IDisposable Within(GridContextType context) => new OtherWorld(this, context);

    public Vector2Int GetWorldOrigin(GridContextType context) =>
        context == GridContextType.SideSandbox ? _sandboxOrigin : default;

    /// <summary>The lower left cell of the sandbox is (0, 0) here, wherever the sandbox lies in the world.</summary>
    public bool IsInBounds(int x, int y) => IsInside(mapGridSize, x, y);

    public bool IsInBounds(Vector2Int pos) => IsInside(mapGridSize, pos.x, pos.y);

    public bool IsInBounds(GridContextType context, int x, int y) => IsInside(SizeOf(CellsOf(context)), x, y);

    public Grid? GetGridAt(GridContextType context, int x, int y)
    {
        Vector2Int origin = GetWorldOrigin(context),
            at = new(x - origin.x, y - origin.y);
        return CellsOf(context) is { } cells && IsInside(cells.Size, at.x, at.y) ? cells[at] ??= new Grid(x, y) : null;
    }

    public Grid? GetGridAt(int x, int y) => GetGridAt(ActiveContext, x, y);

    public Grid? GetGridAt(Vector2Int pos) => GetGridAt(ActiveContext, pos.x, pos.y);

    public Grid? GetGridAt(GridContextType context, Vector2Int pos) => GetGridAt(context, pos.x, pos.y);

    /// <summary>The cell in which that place lies.</summary>
    public Grid? CellAt(Vector3 place) => GetGridAt(RoomRngKeyUtility.ToGridPos(place));

    public Grid? CellAt(Vector2 place) => CellAt(new Vector3(place, 0));

    /// <summary>
    /// Cuts the fractions off. For a place off the middle of a cell there is <see cref="CellAt(Vector3)"/>.
    /// </summary>
    public Grid? GetGridAt(Vector3 pos) => GetGridAt(ActiveContext, pos);

    public Grid? GetGridAt(GridContextType context, Vector3 pos) => GetGridAt(context, Cut(pos.X), Cut(pos.Y));

    public Grid? GetUpperGrid(Grid? from, int distance = 1) => GetGridBeside(from, new(0, distance));

    public Grid? GetUnderGrid(Grid? from, int distance = 1) => GetGridBeside(from, new(0, -distance));

    public Grid? GetLeftGrid(Grid? from, int distance = 1) => GetGridBeside(from, new(-distance, 0));

    public Grid? GetRightGrid(Grid? from, int distance = 1) => GetGridBeside(from, new(distance, 0));

    /// <summary>
    /// The offset of a cell that is ahead of, behind or beside somebody. Facings other than the four sides count as up.
    /// </summary>
    public Vector2Int GetLocalDirectionOffset(Direction facing, LocalDirection local)
    {
        Vector2Int offset = local switch
        {
            LocalDirection.Forward => new(0, 1),
            LocalDirection.Back => new(0, -1),
            LocalDirection.Left => new(-1, 0),
            LocalDirection.Right => new(1, 0),
            _ => default,
        };
        return DirUtil.Turn(offset, facing);
    }

    public Grid? GetGridFrom(Grid? start, Direction facing, LocalDirection local, int distance = 1) =>
        GetGridBeside(start, GetLocalDirectionOffset(facing, local) * distance);

    /// <summary>The next cell that way; for a diagonal the start itself.</summary>
    public Grid? GetGridInDirection(Grid? start, Direction direction) =>
        direction switch
        {
            Direction.Up => GetUpperGrid(start),
            Direction.Down => GetUnderGrid(start),
            Direction.Left => GetLeftGrid(start),
            Direction.Right => GetRightGrid(start),
            _ => start,
        };

    public int GetManhattanDistance(Grid? a, Grid? b) => a is null || b is null ? -1 : a.StepsTo(b);

    Grid? GetGridBeside(Grid? from, Vector2Int offset) => from is null ? null : GetGridAt(from.pos + offset);

    Cells? CellsOf(GridContextType context) => context == GridContextType.SideSandbox ? _sandbox : _main;

    static Vector2Int SizeOf(Cells? cells) => cells?.Size ?? default;

    /// <summary>After many small steps a thing that should be at 3 may be at 2.99999.</summary>
    static int Cut(float at) => (int)(at >= 0 ? at + 0.0001f : at);

    static bool IsInside(Vector2Int size, int x, int y) => x >= 0 && x < size.x && y >= 0 && y < size.y;

    sealed class OtherWorld : IDisposable
    {
        readonly GridRepository _cells;
        readonly GridContextType _before;

        public OtherWorld(GridRepository cells, GridContextType context)
        {
            _cells = cells;
            _before = cells.ActiveContext;
            cells.SetActiveContext(context);
        }

        public void Dispose() => _cells.SetActiveContext(_before);
    }

    sealed class Cells(Vector2Int size)
    {
        readonly Grid?[]?[] _columns = new Grid?[size.x][];

        public Cells(Grid?[,] data)
            : this(new Vector2Int(data.GetLength(0), data.GetLength(1)))
        {
            for (int x = 0; x < Size.x; x++)
            for (int y = 0; y < Size.y; y++)
                if (data[x, y] is { } cell)
                    this[new(x, y)] = cell;
        }

        public Vector2Int Size { get; } = size;

        public ref Grid? this[Vector2Int at] => ref (_columns[at.x] ??= new Grid?[Size.y])[at.y];

        public void Clear()
        {
            foreach (Grid?[]? column in _columns)
                if (column is not null)
                    Array.Clear(column);
        }
    }
}

/// <summary>The main world, or the separate one in which rooms beside the floors are built.</summary>
public enum GridContextType
{
    MainWorld = 0,
    SideSandbox = 1,
}
