/// <summary>
/// A hall or a cell beside the played room. Nobody can go there, so nothing in it may look like a way out.
/// </summary>
public sealed class Neighbour
{
    /// <summary>
    /// One text for each row, from the top down, repeated over the whole width. # is wall, a dot is bare floor, and a
    /// letter is a piece of furniture, as its place names them.
    /// </summary>
    public required string[] floor;

    /// <summary>What hangs on its upper wall, written in the same way.</summary>
    public string wall = ".";
}
