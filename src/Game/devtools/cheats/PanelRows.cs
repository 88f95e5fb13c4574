using System.Numerics;

/// <summary>Finds a place for each line of the developer panel: side by side in columns, and row below row.</summary>
sealed class PanelRows
{
    public const float Gap = 12;

    float _top,
        _height;
    int _columns = 1,
        _column;

    /// <summary>Of all rows that have ended.</summary>
    public float TotalHeight => _top;

    public void Clear() => (_top, _height, _columns, _column) = (0, 0, 1, 0);

    /// <summary>Begins a new row. From now on, this many lines share one.</summary>
    public void Across(int columns)
    {
        EndRow();
        _columns = columns;
    }

    public float ColumnWidth(float rowWidth) => (rowWidth - (_columns - 1) * Gap) / _columns;

    /// <param name="above">Room left free above the line if it begins a row.</param>
    public void Add(PanelLine line, Vector2 size, float above)
    {
        if (_top > 0 && _column == 0)
            _top += above;
        line.Place = new(_column * (size.X + Gap), _top);
        line.Size = size;
        _height = Math.Max(_height, size.Y);
        if (++_column == _columns)
            EndRow();
    }

    /// <summary>Leaves a whole row to the caller.</summary>
    /// <returns>Where it begins.</returns>
    public float TakeRow(float height)
    {
        EndRow();
        float top = _top;
        _height = height;
        EndRow();
        return top;
    }

    /// <summary>Ends the row, if anything stands in it.</summary>
    public void EndRow()
    {
        if (_height > 0)
            _top += _height + Gap;
        (_column, _height) = (0, 0);
    }
}
