using Engine;

/// <summary>Says what each character in the plans of rooms stands for.</summary>
[Folder("rooms/legends")]
public sealed class RoomLegend : ContentRecord
{
    /// <summary>Another legend, whose characters count here, too, unless this one has them itself.</summary>
    public RoomLegend? like;

    /// <summary>What is placed on a cell for each character, the ground first.</summary>
    public required Dictionary<string, Template[]> tiles;

    /// <summary>
    /// From which floor of the stage, counted from 1, the character counts. Before that the cell has only its ground,
    /// so that a stage begins gently.
    /// </summary>
    public Dictionary<string, int> fromFloor = [];

    /// <summary>Null for a character that means nothing.</summary>
    public Template[]? TilesOf(string letter) => tiles.GetValueOrDefault(letter) ?? like?.TilesOf(letter);

    public int FirstFloorOf(string letter) =>
        tiles.ContainsKey(letter) ? fromFloor.GetValueOrDefault(letter) : like?.FirstFloorOf(letter) ?? 0;
}
