/// <summary>
/// A hall or a cell beside the room that is played. It is seen only, so nothing in it may look like a way out.
/// </summary>
public sealed class Neighbour
{
    /// <summary>
    /// From the upper row down, repeated as often as there is room: # is wall, a dot bare floor, a letter a piece of
    /// its place's furniture.
    /// </summary>
    public required string[] floor;

    /// <summary>What hangs on its far wall, in the same way.</summary>
    public string wall = ".";
}
