using System.Numerics;

namespace Engine;

/// <summary>
/// Shows any number of records with a handful of cells, which are used again as the list scrolls: below each other or
/// as a grid. It brings its own mask and scroll view unless its file has them.
/// </summary>
public sealed class Rows : Component
{
    /// <summary>
    /// What a record looks like. A single column is as wide as the list, several keep the width of their file.
    /// </summary>
    public required Template row;

    /// <summary>0 = as many as fit.</summary>
    public int columns = 1;
    public Vector2 spacing;
    public Edges padding;

    /// <summary>More room in the middle of an even number of columns, as in an open book.</summary>
    public float fold;

    /// <summary>The part in which the list is seen; left out, the whole box.</summary>
    public Box? view;

    readonly List<Cell> _cells = [];
    Func<int> _count = static () => 0;
    Func<SceneObject, Action<int>>? _fillBy;
    ScrollView _scroll = null!; // Created finds or makes it.
    Vector2 _rowSize;
    Seen _seen = new(0, 0, Across: 1, Vector2.Zero);

    /// <summary>Where each line begins, and the end of the last; empty when all are as high as the template.</summary>
    float[] _tops = [];

    /// <summary>The record to which the list scrolls when it is switched on.</summary>
    int? _wanted;

    /// <summary>The records have changed since the cells were filled.</summary>
    bool _isStale;

    public int Count => _count();

    /// <summary>What a record takes up in its template.</summary>
    public Vector2 RowSize => _rowSize;

    /// <summary>
    /// For a single column whose records differ in height. It is asked again at each <see cref="Refresh"/>.
    /// </summary>
    public Func<int, float>? HeightOf { get; set; }

    /// <summary>
    /// Each cell has a TRow on it or below, which `fill` gives a record whenever the cell changes hands.
    /// </summary>
    public void Show<TRow, T>(IReadOnlyList<T> records, Action<TRow, T> fill)
        where TRow : class
    {
        _count = () => records.Count;
        _fillBy = cell =>
        {
            TRow part = cell.NeedInChildren<TRow>();
            return record => fill(part, records[record]);
        };
        foreach (Cell cell in _cells)
            cell.FillBy = _fillBy(cell.Object);
        Refresh();
    }

    /// <summary>The records have changed, or their number.</summary>
    public void Refresh()
    {
        _isStale = true;
        if (!IsActive)
            return;
        Place();
        // A list that still reaches to where it stands glides on.
        if (_scroll.content.Shift.Y <= _scroll.Range.Y)
            return;
        _scroll.MoveTo(_scroll.content.Shift);
        Place();
    }

    /// <summary>Scrolls until the record lies in the middle, as far as the ends of the list allow.</summary>
    public void GoTo(int record, float seconds = 0)
    {
        // Popups are filled before they are opened.
        if (!IsActive)
        {
            _wanted = record;
            return;
        }
        _wanted = null;
        Place();
        _scroll.MoveTo(new(0, padding.Top + TopOf(record / _seen.Across) - (_seen.Size.Y - _rowSize.Y) / 2), seconds);
        Place();
    }

    /// <summary>Which record the cell around that object shows.</summary>
    public int? RecordOf(SceneObject part)
    {
        foreach (Cell cell in _cells)
            if (part.IsIn(cell.Object))
                return cell.Record;
        return null;
    }

    /// <summary>The cell that shows that record; null while it isn't seen.</summary>
    public SceneObject? CellOf(int record) => Find(record)?.Object;

    protected override void Created()
    {
        SceneObject around = (view ?? Object.Need<Box>()).Object;
        if (around.Get<Mask>() is null)
            around.Add<Mask>();
        _scroll = around.Get<ScrollView>()
            ?? around.Add(
                new ScrollView
                {
                    content = new SceneObject("content", around).Add(new Box { fill = new(0, 0, 0, float.NaN) }),
                }
            );
        _rowSize = row.Need<Box>().size;
    }

    protected override void Enabled()
    {
        Refresh();
        if (_wanted is { } record)
            GoTo(record);
    }

    /// <summary>Runs in LateUpdate, since everything that scrolls does so earlier in the step.</summary>
    protected override void LateUpdate() => Place();

    /// <summary>Brings the cells up to date, if the list has scrolled or changed.</summary>
    void Place()
    {
        Box around = _scroll.Object.Need<Box>();
        if (around.Size == Vector2.Zero || _isStale)
            around.LayoutNow();
        float room = around.Size.X - padding.Left - padding.Right;
        int across = columns > 0 ? columns : Math.Max(1, (int)((room + spacing.X) / (_rowSize.X + spacing.X))),
            count = Count,
            lines = (count + across - 1) / across;
        bool isNew = _isStale || (across, around.Size) != (_seen.Across, _seen.Size);
        if (isNew)
            Measure(lines);
        (int first, int last) = SeenLines(_scroll.content.Shift.Y - padding.Top, around.Size.Y, lines);
        var seen = new Seen(first, last, across, around.Size);
        if (!isNew && seen == _seen)
            return;
        (_isStale, _seen) = (false, seen);
        if (isNew)
        {
            _scroll.content.size.Y = padding.Top + padding.Bottom + Math.Max(0, TopOf(lines) - spacing.Y);
            _scroll.content.LayoutNow();
        }
        ShowSeen(first * across, Math.Min(count, last * across), count, room, isNew);
    }

    /// <param name="from">The first record that is seen.</param>
    /// <param name="to">The record after the last one that is seen.</param>
    /// <param name="isNew">Whether cells that keep their record are filled again as well.</param>
    void ShowSeen(int from, int to, int count, float room, bool isNew)
    {
        foreach (Cell cell in _cells)
        {
            bool isSeen = cell.Record >= from && cell.Record < to;
            // A cell that a finger holds stays, even when it was scrolled out of sight.
            if (cell.Record >= count || (!isSeen && !Game.Screens.IsHeld(cell.Object)))
                cell.Record = null;
        }
        for (int record = from; record < to; record++)
            if (Find(record) is not { } shown)
                Show(record, Find(null) ?? Make(), room);
            else if (isNew)
                Show(record, shown, room);
        foreach (Cell cell in _cells)
            if (cell.Record is null)
                cell.Object.IsOn = false;
    }

    /// <summary>The lines that are seen, up to but not including the last.</summary>
    (int First, int Last) SeenLines(float top, float height, int lines)
    {
        if (_tops.Length > 0)
            return (LineAt(top), LineAt(top + height) + 1);
        float step = _rowSize.Y + spacing.Y;
        int seen = (int)MathF.Ceiling(height / step) + 1,
            first = Math.Clamp((int)(top / step), 0, Math.Max(0, lines - seen));
        return (first, first + seen);
    }

    /// <param name="room">Between the sides of the list.</param>
    void Show(int record, Cell cell, float room)
    {
        (int line, int column) = Math.DivRem(record, _seen.Across);
        float width = columns == 1 ? room : _rowSize.X,
            step = width + spacing.X,
            middle = padding.Left + (room - _seen.Across * step + step) / 2 + column * step;
        if (_seen.Across % 2 == 0)
            middle += column < _seen.Across / 2 ? -fold / 2 : fold / 2;
        float top = TopOf(line),
            height = _tops.Length == 0 ? _rowSize.Y : TopOf(line + 1) - top - spacing.Y;
        cell.Record = record;
        cell.Box.at = new(new(0, 1), new(middle, -padding.Top - top - height / 2));
        cell.Box.size = new(width, height);
        cell.Object.IsOn = true;
        try
        {
            cell.FillBy(record);
        }
        catch (Exception problem)
        {
            Report($"record {record}", problem);
        }
    }

    float TopOf(int line) =>
        _tops.Length == 0 ? line * (_rowSize.Y + spacing.Y) : _tops[Math.Min(line, _tops.Length - 1)];

    int LineAt(float y)
    {
        int found = Array.BinarySearch(_tops, y);
        // Within a line it gives the complement of the next one.
        return found >= 0 ? found : Math.Max(0, ~found - 1);
    }

    void Measure(int lines)
    {
        if (HeightOf is null)
            return;
        if (_tops.Length != lines + 1)
            _tops = new float[lines + 1];
        for (int line = 0; line < lines; line++)
            _tops[line + 1] = _tops[line] + HeightOf(line) + spacing.Y;
    }

    Cell? Find(int? record)
    {
        foreach (Cell cell in _cells)
            if (cell.Record == record)
                return cell;
        return null;
    }

    Cell Make()
    {
        SceneObject made = row.Copy(_scroll.content.Object);
        Box box = made.Need<Box>();
        box.fill = Edges.Free;
        box.pivot = new(0.5f);
        box.fitWidth = false;
        box.fitHeight = false;
        var cell = new Cell(made, box, _fillBy!(made)); // Without records there is no cell.
        _cells.Add(cell);
        return cell;
    }

    /// <summary>The lines that the cells show now, how many records stand in each, and the size of the view.</summary>
    readonly record struct Seen(int First, int Last, int Across, Vector2 Size);

    sealed class Cell(SceneObject thing, Box box, Action<int> fillBy)
    {
        public SceneObject Object => thing;
        public Box Box => box;
        public Action<int> FillBy { get; set; } = fillBy;
        public int? Record { get; set; }
    }
}
