using Engine;

/// <summary>
/// The lines of a page that are in sight, each shown by a <see cref="PanelCell"/>. A line that was there before keeps
/// its cell, and so a press or a text is never cut short.
/// </summary>
/// <param name="press">Called with a line that was pressed.</param>
/// <param name="type">Called with a line and what is written in its field now.</param>
sealed class PanelCells(SceneObject parent, Action<LineId> press, Action<LineId, string> type)
{
    readonly List<PanelCell> _cells = [];
    readonly List<PanelLine> _came = [];

    /// <param name="lines">The whole page.</param>
    /// <param name="from">The part in sight, measured from the top of the page.</param>
    public void Show(IEnumerable<PanelLine> lines, float from, float to)
    {
        // A field that is being written in keeps its cell when it is scrolled away.
        LineId? written = _cells.Find(static cell => cell.Field is { IsBeingWritten: true })?.Shows;
        _came.Clear();
        foreach (PanelCell cell in _cells)
            cell.IsNeeded = false;
        foreach (PanelLine line in lines)
        {
            bool isInSight = line.Place.Y < to && line.Place.Y + line.Size.Y > from;
            if (!isInSight && line.Id != written)
                continue;
            if (CellOf(line.Id) is { } cell)
                cell.Show(line);
            else
                _came.Add(line);
        }
        foreach (PanelCell cell in _cells)
            if (!cell.IsNeeded)
                cell.Show(null);
        // New lines take cells that are no longer needed.
        foreach (PanelLine line in _came)
            (_cells.Find(cell => cell.Shows is null && cell.Kind == line.Id.Kind) ?? Add(line.Id.Kind)).Show(line);
    }

    /// <summary>Makes a cell that shows none of the lines, to measure texts on it.</summary>
    public PanelCell Make(Template template)
    {
        PanelCell made = template.Copy(parent).Need<PanelCell>();
        made.Kind = template;
        return made;
    }

    PanelCell? CellOf(LineId line)
    {
        foreach (PanelCell cell in _cells)
            if (cell.Shows == line)
                return cell;
        return null;
    }

    PanelCell Add(Template template)
    {
        PanelCell made = Make(template);
        made.Pressed += press;
        made.Typed += type;
        _cells.Add(made);
        return made;
    }
}
