namespace Engine;

/// <summary>
/// A piece of an atlas page, and where it lies in the picture: units to the right of and below its origin.
/// </summary>
public readonly record struct PagePiece(
    byte Page,
    ushort Left,
    ushort Top,
    ushort Right,
    ushort Bottom,
    float X,
    float Y,
    float Width,
    float Height
);
