using System.Numerics;
using Engine;

/// <summary>What a page has written in one place. Those in sight are shown by a <see cref="PanelCell"/>.</summary>
sealed class PanelLine
{
    public LineId Id { get; set; }
    public object?[] Values { get; set; } = [];
    public string? More { get; set; }
    public Picture? Picture { get; set; }
    public string Written { get; set; } = "";
    public bool IsSet { get; set; }
    public bool IsLocked { get; set; }

    /// <summary>The line's upper left corner, y downwards.</summary>
    public Vector2 Place { get; set; }
    public Vector2 Size { get; set; }
}

/// <summary>
/// Knows a line again from one writing to the next: by its kind, text and values, and by how many like it stand above.
/// </summary>
readonly record struct LineId(Template Kind, string Text, int Values, int Number);
