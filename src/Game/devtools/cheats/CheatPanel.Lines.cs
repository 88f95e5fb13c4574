using System.Numerics;
using System.Runtime.InteropServices;
using Engine;

/// <summary>
/// Lines are cheap and written anew all the time; only those in sight have a <see cref="PanelCell"/>. A line that is
/// the same as before keeps its cell, and with it a press or a text in the making.
/// </summary>
public partial class CheatPanel
{
    const float Gap = 12;

    readonly List<PanelLine> _lines = [];
    readonly List<PanelLine> _came = [];
    readonly List<PanelCell> _cells = [];
    readonly Dictionary<Template, LineKind> _kinds = [];
    readonly Dictionary<(Template, string, int), int> _alike = [];

    Action<CheatPanel>? _page;
    LineId? _pressed;
    (LineId Id, string Text)? _typed;
    string? _failure;
    Vector2 _shownIn,
        _shownAt;
    float _y,
        _rowHeight;
    int _count,
        _columns = 1,
        _column,
        _edition;
    bool _isWriting,
        _isStale;

    Box View => scroll.Object.Need<Box>();

    /// <summary>Writes the page, and again whenever something was pressed there.</summary>
    public void Show(Action<CheatPanel> page)
    {
        if (_page != page)
        {
            scroll.content.Shift = Vector2.Zero;
            _failure = null;
        }
        _page = page;
        Refresh();
    }

    /// <summary>Something on the page may have changed.</summary>
    public void Refresh()
    {
        if (_isWriting)
            _isStale = true;
        else if (_page is not null && IsActive)
            Write(_page);
    }

    /// <summary>Just far enough that what is chosen there is seen whole.</summary>
    public void ScrollToChosen()
    {
        // Whoever presses a line has it in sight. Until all is written anew, the one before it still counts as chosen.
        if (!IsActive || _isWriting)
            return;
        PanelLine chosen = _lines.Take(_count).First(static line => line.IsSet);
        float at = scroll.content.Shift.Y,
            most = chosen.Place.Y,
            least = chosen.Place.Y + chosen.Size.Y - _shownIn.Y;
        if (at > most || at < least)
            scroll.MoveTo(new(0, Math.Clamp(at, least, most)));
    }

    /// <summary>After all that scrolls.</summary>
    protected override void LateUpdate()
    {
        if (View.Size != _shownIn || Game.Of<Texts>().Edition != _edition)
            Refresh();
        else if (scroll.content.Shift != _shownAt)
            ShowInSight();
    }

    void Write(Action<CheatPanel> page)
    {
        View.LayoutNow();
        _shownIn = View.Size;
        _edition = Game.Of<Texts>().Edition;
        // What a press has changed is seen at once. A page that always changes is written again soon enough.
        for (int writings = 0; writings < 2; writings++)
        {
            bool wasUsed = _pressed is not null || _typed is not null;
            _isWriting = true;
            _isStale = false;
            IsLocked = false;
            _y = 0;
            _rowHeight = 0;
            _count = 0;
            _columns = 1;
            _column = 0;
            _alike.Clear();
            try
            {
                page(this);
                _failure = null;
            }
            catch (Exception problem)
            {
                TellFailure(problem, wasUsed);
            }
            EndRow();
            _isWriting = false;
            _pressed = null;
            _typed = null;
            // A press may have closed the panel, or turned to another page.
            if (!IsActive || _page != page)
            {
                Refresh();
                return;
            }
            if (!wasUsed && !_isStale)
                break;
        }
        scroll.content.size.Y = _y;
        scroll.content.LayoutNow();
        if (scroll.content.Shift.Y > scroll.Range.Y)
            scroll.MoveTo(scroll.content.Shift);
        ShowInSight();
    }

    /// <summary>
    /// Each time that something was pressed, but only once of a page that goes on failing some times a second.
    /// </summary>
    void TellFailure(Exception problem, bool wasUsed)
    {
        if (!wasUsed && _failure == problem.Message)
            return;
        _failure = problem.Message;
        Log.Error("[Cheat] the page failed", problem);
        CheatManager.SetMetaCheatStatus(problem.Message);
    }

    /// <summary>Ends what stands side by side so far.</summary>
    void EndRow()
    {
        if (_rowHeight > 0)
            _y += _rowHeight + Gap;
        (_column, _rowHeight) = (0, 0);
    }

    /// <summary>Over the whole width, with nothing beside it from now on.</summary>
    void Alone(Template template, string text, object?[] values)
    {
        Across(1);
        Put(template, text, values);
        EndRow();
    }

    PanelLine Put(Template template, string text, object?[] values)
    {
        LineKind kind = KindOf(template);
        float width = (View.Size.X - (_columns - 1) * Gap) / _columns;
        if (_y > 0 && _column == 0)
            _y += kind.Above;
        PanelLine made = Make(template, text, values);
        made.Place = new(_column * (width + Gap), _y);
        made.Size = new(width, kind.HeightOf(made, width, _edition));
        _rowHeight = Math.Max(_rowHeight, made.Size.Y);
        if (++_column == _columns)
            EndRow();
        return made;
    }

    PanelLine Make(Template template, string text, object?[] values)
    {
        if (_count == _lines.Count)
            _lines.Add(new());
        PanelLine made = _lines[_count++];
        var hash = new HashCode();
        foreach (object? value in values)
            hash.Add(value);
        int all = hash.ToHashCode();
        ref int alike = ref CollectionsMarshal.GetValueRefOrAddDefault(_alike, (template, text, all), out _);
        made.Id = new(template, text, all, alike++);
        made.Values = values;
        made.IsLocked = IsLocked;
        made.IsSet = false;
        made.More = null;
        made.Picture = null;
        made.Written = "";
        return made;
    }

    bool IsPressed(PanelLine line) => _pressed == line.Id && !line.IsLocked;

    LineKind KindOf(Template template)
    {
        if (!_kinds.TryGetValue(template, out LineKind? kind))
        {
            kind = new(MakeCell(template));
            _kinds[template] = kind;
        }
        return kind;
    }

    /// <summary>
    /// Lines that were there before keep their cells; those that have come take the ones that were left.
    /// </summary>
    void ShowInSight()
    {
        _shownAt = scroll.content.Shift;
        float from = _shownAt.Y,
            to = from + _shownIn.Y;
        // A field that is being written in keeps its cell when it is scrolled away.
        LineId? written = _cells.Find(static cell => cell.Field is { IsBeingWritten: true })?.Shows;
        _came.Clear();
        foreach (PanelCell cell in _cells)
            cell.IsNeeded = false;
        for (int i = 0; i < _count; i++)
        {
            PanelLine line = _lines[i];
            if ((line.Place.Y >= to || line.Place.Y + line.Size.Y <= from) && line.Id != written)
                continue;
            if (CellOf(line.Id) is { } cell)
                cell.Show(line);
            else
                _came.Add(line);
        }
        foreach (PanelCell cell in _cells)
            if (!cell.IsNeeded)
                cell.Show(null);
        foreach (PanelLine line in _came)
            (_cells.Find(cell => cell.Shows is null && cell.Kind == line.Id.Kind) ?? AddCell(line.Id.Kind)).Show(line);
    }

    PanelCell? CellOf(LineId line)
    {
        foreach (PanelCell cell in _cells)
            if (cell.Shows == line)
                return cell;
        return null;
    }

    PanelCell AddCell(Template template)
    {
        PanelCell made = MakeCell(template);
        made.Pressed += cell =>
        {
            _pressed = cell.Shows;
            Refresh();
        };
        made.Typed += (cell, text) =>
        {
            if (cell.Shows is { } id)
                _typed = (id, text);
            Refresh();
        };
        _cells.Add(made);
        return made;
    }

    PanelCell MakeCell(Template template)
    {
        PanelCell made = template.Copy(scroll.content.Object).Need<PanelCell>();
        made.Kind = template;
        return made;
    }
}
