using System.Numerics;

namespace Engine;

public enum InputKind : byte
{
    KeyDown,
    KeyRepeat,
    KeyUp,
    AllLost,
    Stick,
    PointerDown,
    PointerMove,
    PointerUp,
    PointerLost,
    Scroll,
    Text,
    Composition,
}

/// <summary>
/// What a device reports, with the wall-clock seconds at which it happened. Places are canvas units, y upwards.
/// </summary>
public readonly record struct InputEvent(
    double Time,
    InputKind Kind,
    Key Key = Key.None,
    int Pointer = 0,
    Vector2 Place = default,
    string Text = ""
)
{
    /// <summary>The mouse as a pointer; fingers count from 1.</summary>
    public const int Mouse = 0;
}
