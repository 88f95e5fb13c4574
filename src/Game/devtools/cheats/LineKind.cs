/*
 * Lines of a template whose box doesn't fit its height to the text share one height; others are
 * measured once per line, width and edition, then remembered.
 */
using Engine;

/// <summary>Knows how high lines of one template are. Texts that wrap are measured on a hidden cell.</summary>
sealed class LineKind
{
    readonly PanelCell _sample;
    readonly bool _wraps;
    readonly Dictionary<(LineId, float, int), float> _heights = [];

    public LineKind(PanelCell sample)
    {
        Box box = sample.Object.Need<Box>();
        _sample = sample;
        Height = box.size.Y;
        _wraps = box.fitHeight;
        sample.Object.IsOn = false;
    }

    public float Height { get; }
    public float Above => _sample.above;

    public float HeightOf(PanelLine line, float width, int edition)
    {
        if (!_wraps)
            return Height;
        if (_heights.TryGetValue((line.Id, width, edition), out float known))
            return known;
        // Enum names get the same break points as in PanelCell.Show, or the measured text could
        // wrap differently from the shown one.
        _sample.label.Show(line.Id.Text, Array.ConvertAll(line.Values, PanelCell.Breakable));
        return _heights[(line.Id, width, edition)] = _sample.label.Preferred(width).Y;
    }
}
