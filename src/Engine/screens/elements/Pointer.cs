using System.Numerics;

namespace Engine;

/// <summary>The mouse or one finger, from its press to its release.</summary>
public sealed class Pointer(int number)
{
    public int Number => number;
    public Vector2 Position { get; internal set; }
    public Vector2 PressedAt { get; internal set; }

    /// <summary>Since the last event.</summary>
    public Vector2 Moved { get; internal set; }

    public double PressedTime { get; internal set; }
    public bool IsDown { get; internal set; }
    public bool IsDragging { get; internal set; }

    internal Touchable? Pressed { get; set; }
    internal Touchable? Dragged { get; set; }
    internal bool HoldTold { get; set; }
}
