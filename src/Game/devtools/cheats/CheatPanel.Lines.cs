using System.Numerics;
using System.Runtime.InteropServices;
using Engine;

/// <summary>
/// A page is a method that writes all of its lines, again and again. A press is remembered, and the next writing tells
/// the page of it at the line that was pressed. Lines are cheap: only those in sight are shown.
/// </summary>
public partial class CheatPanel
{
    /// <summary>The first <see cref="_count"/> are on the page. The others are kept to be used again.</summary>
    readonly List<PanelLine> _lines = [];
    readonly PanelRows _rows = new();
    readonly Dictionary<Template, LineKind> _kinds = [];

    /// <summary>How many equal lines were written so far.</summary>
    readonly Dictionary<(Template, string, int), int> _alike = [];

    PanelCells _cells = null!; // Made in Created, before anything is written.
    Action<CheatPanel>? _page;
    LineId? _pressed;
    (LineId Id, string Text)? _typed;
    string? _failure;
    Vector2 _shownIn,
        _shownAt;
    int _count,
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

    /// <summary>Scrolls just far enough to show the whole chosen line.</summary>
    public void ScrollToChosen()
    {
        // A choice while the list is written comes from a press, so the line is in sight. Besides, the lines that are
        // written already still show the last choice.
        if (!IsActive || _isWriting)
            return;
        PanelLine chosen = _lines.Take(_count).First(static line => line.IsSet);
        float most = chosen.Place.Y,
            least = chosen.Place.Y + chosen.Size.Y - _shownIn.Y;
        scroll.MoveTo(new(0, Math.Clamp(scroll.content.Shift.Y, least, most)));
    }

    protected override void Created() => _cells = new(scroll.content.Object, Press, Type);

    /// <summary>In LateUpdate, since the list has been scrolled by then.</summary>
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
        // The second writing shows what a press has changed. A page that always changes is written again soon enough.
        if (WriteLines(page) && IsShown(page))
            WriteLines(page);
        // A press may have closed the panel, or turned to another page.
        if (!IsShown(page))
        {
            Refresh();
            return;
        }
        scroll.content.size.Y = _rows.TotalHeight;
        scroll.content.LayoutNow();
        if (scroll.content.Shift.Y > scroll.Range.Y)
            scroll.MoveTo(scroll.content.Shift);
        ShowInSight();
    }

    bool IsShown(Action<CheatPanel> page) => IsActive && _page == page;

    /// <returns>Whether something has changed meanwhile, which lines that were written before don't show yet.</returns>
    bool WriteLines(Action<CheatPanel> page)
    {
        bool wasUsed = _pressed is not null || _typed is not null;
        _isWriting = true;
        _isStale = false;
        IsLocked = false;
        _count = 0;
        _rows.Clear();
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
        _rows.EndRow();
        _isWriting = false;
        _pressed = null;
        _typed = null;
        return wasUsed || _isStale;
    }

    /// <summary>
    /// A failure is told after each press, but only once of a page that fails whenever it is written.
    /// </summary>
    void TellFailure(Exception problem, bool wasUsed)
    {
        if (!wasUsed && _failure == problem.Message)
            return;
        _failure = problem.Message;
        Log.Error("[Cheat] the page failed", problem);
        CheatManager.SetMetaCheatStatus(problem.Message);
    }

    /// <summary>Writes a line over the whole width. Those that follow stand alone, too.</summary>
    void Alone(Template template, string text, object?[] values)
    {
        Across(1);
        Put(template, text, values);
    }

    PanelLine Put(Template template, string text, object?[] values)
    {
        LineKind kind = KindOf(template);
        PanelLine made = Make(template, text, values);
        float width = _rows.ColumnWidth(View.Size.X);
        _rows.Add(made, new(width, kind.HeightOf(made, width, _edition)), kind.Above);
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
        int valuesHash = hash.ToHashCode();
        ref int alike = ref CollectionsMarshal.GetValueRefOrAddDefault(_alike, (template, text, valuesHash), out _);
        made.Id = new(template, text, valuesHash, alike++);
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
            kind = new(_cells.Make(template));
            _kinds[template] = kind;
        }
        return kind;
    }

    void ShowInSight()
    {
        _shownAt = scroll.content.Shift;
        _cells.Show(_lines.Take(_count), _shownAt.Y, _shownAt.Y + _shownIn.Y);
    }

    void Press(LineId line)
    {
        _pressed = line;
        Refresh();
    }

    void Type(LineId line, string text)
    {
        _typed = (line, text);
        Refresh();
    }
}
