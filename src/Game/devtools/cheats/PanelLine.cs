using System.Numerics;
using Engine;

/// <summary>A line that a page has written. If it is in sight, a <see cref="PanelCell"/> shows it.</summary>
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
/// Recognises a line from one writing to the next: by its kind, its text, the hash of its values, and by how many equal
/// lines stand above it.
/// </summary>
readonly record struct LineId(Template Kind, string Text, int Values, int Number);
