/// <summary>
/// The drawing order of the parts of a room. Things on cells have orders of their own, far above these.
/// </summary>
static class RoomLayers
{
    public const int ThinWall = -31,
        Floor = -30,
        Path = -25,
        ShadeFar = -20,
        ShadeLeft = -19,
        ShadeRight = -18,
        Mass = -15,
        RimBeside = -14,
        Wall = -13,
        RimNear = -12,
        Edges = -11;

    /// <summary>
    /// Added to the order of walls that are drawn over others: they cover all of those, but not the shine of the lamps.
    /// </summary>
    public const int WallsAgain = Edges - Mass + 1;

    /// <summary>The furniture of the neighbours, and the dusk over it.</summary>
    public const int Neighbours = -3,
        Dusk = -2;

    /// <summary>
    /// In front of everything that stands in the room, as the effects are, whose orders stand in the content.
    /// </summary>
    public const int Motes = 10003;

    /// <summary>
    /// A hero whom a giant or a crowd would hide, or who stands in red. Effects, the numbers of foes and the corners
    /// that close in on him lie behind him, too.
    /// </summary>
    public const int SeenThrough = 10010;
}
