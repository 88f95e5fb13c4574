using Engine;

/// <summary>What the characters in the pictures of rooms mean.</summary>
[Folder("rooms/legends")]
public sealed class RoomLegend : ContentRecord
{
    /// <summary>By one character: what stands on the cell, the ground first.</summary>
    public required Dictionary<string, Template[]> tiles;

    /// <summary>
    /// A stage begins gently: before this one of its floors, counted from 1, there is only the ground.
    /// </summary>
    public Dictionary<string, int> fromFloor = [];
}
