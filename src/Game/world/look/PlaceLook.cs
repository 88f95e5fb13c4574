using Engine;

/// <summary>How a stage looks: what its rooms are made of, and their light.</summary>
[Folder("places")]
public sealed class PlaceLook : ContentRecord
{
    /// <summary>"None" for a room that belongs to no stage, such as the karma shop.</summary>
    public required StageType stage;

    /// <summary>The picture of the stage on the map.</summary>
    public Picture? onMap;

    /// <summary>The shadow of the boss who waits at the end of the stage.</summary>
    public Picture? bossOnMap;

    /// <summary>The first is the plainest and the most frequent.</summary>
    public required Picture[] floors;
    public required Picture wall,
        doorClosed,
        doorOpen,
        lamp;

    /// <summary>Without it, breakable walls are of the usual stone.</summary>
    public Picture? breakableWall;

    /// <summary>
    /// The solid mass out of which rooms are cut, and the edges of its walls: beside, below and above a room.
    /// </summary>
    public required Picture[] mass;
    public required Picture rim,
        rimNear,
        rimFar,
        cornerNear,
        cornerFar;
    public Color massDye = Color.White;

    /// <summary>
    /// The trees that stand around the room in place of walls. The first is the tallest, the last the lowest.
    /// </summary>
    public Picture[] thicket = [];

    /// <summary>
    /// The path to the way out, repeated from the door down. If it has an end piece, that one is the last.
    /// </summary>
    public Picture[] path = [];
    public Picture? pathEnd;

    /// <summary>Hangs on both sides of a door.</summary>
    public Picture? banner;

    /// <summary>A lamp that stands on the ground. Without it there is a brazier.</summary>
    public Picture? standingLamp;

    /// <summary>The halls and cells beside the room. Without any, the mass around it is solid.</summary>
    public Neighbour[] neighbours = [];

    /// <summary>The furniture of the neighbours, by the letters that stand for it there.</summary>
    public Dictionary<string, Picture> furniture = [];

    /// <summary>
    /// Which of these letters are creatures that sit and breathe, and which are ones that dart along their row.
    /// </summary>
    public string sitting = "",
        scurrying = "";

    /// <summary>Colours everything outside the room.</summary>
    public Color dim = Color.Parse("#8a82b4");

    /// <summary>
    /// The light that falls into the neighbours, in turn. It is cold, since warm light belongs to the played room.
    /// </summary>
    public Color[] moonlight = [Color.Parse("#4a9cb0"), Color.Parse("#8f6ad8")];

    /// <summary>Obstacles fill their cell; decorations lie flat and are walked over.</summary>
    public required Picture[] obstacles,
        decorations;

    /// <summary>The colour of the air, of the lamps, and of what the hero sees by.</summary>
    public required Color dark,
        torch,
        hero;

    /// <summary>The colour of the air when the camp looks like this place: warmer, since people live there.</summary>
    public Color camp = Color.Parse("#a88c98");

    /// <summary>
    /// Decorations: above a door, on the wall on both sides of it (drawn for the left side), and flat on the floor in
    /// the middle of the room.
    /// </summary>
    public Template? crest,
        beside,
        emblem;

    /// <summary>
    /// How the look changes from the first floors of the stage to the last. Without any, all floors look alike.
    /// </summary>
    public PlaceStretch[] stretches = [];
    public required ParticleEffect motes;

    /// <summary>
    /// The enemies that the gallery of places shows. Where a hero meets them is said in their own files.
    /// </summary>
    public required Picture[] foes;

    /// <param name="floor">The first is 0.</param>
    public PlaceLook OnFloor(int floor, int floors)
    {
        if (stretches.Length == 0)
            return this;
        int stretch = StretchOf(floor);
        PlaceLook look = stretches[stretch].Change((PlaceLook)MemberwiseClone());
        // Only the first floor of a stretch shows it. On each floor it would make all rooms look alike.
        if (floor > 0 && StretchOf(floor - 1) == stretch)
            look.emblem = null;
        return look;

        int StretchOf(int one) => Math.Min(one * stretches.Length / floors, stretches.Length - 1);
    }

    public PlaceLook AsCamp()
    {
        var warm = (PlaceLook)MemberwiseClone();
        warm.dark = camp;
        return warm;
    }

    /// <summary>Mostly the first picture, and for the same cell always the same one.</summary>
    public static Picture Pick(Picture[] from, int x, int y)
    {
        uint mixed = (uint)(x * 73856093 ^ y * 19349663) * 2654435761;
        int kind = ((mixed >> 16) % 20) switch
        {
            < 10 => 0,
            < 16 => 1,
            < 18 => 2,
            _ => 3,
        };
        return from[kind % from.Length];
    }

    /// <summary>
    /// The picture that this place has for a piece of a room. Null if the piece looks the same everywhere, or is drawn
    /// with the room.
    /// </summary>
    /// <param name="chance">
    /// Chooses among several pictures. If it is null, the choice differs from time to time.
    /// </param>
    public Picture? PictureOf(ThemedObjectType piece, IChance? chance) =>
        piece switch
        {
            ThemedObjectType.PillarFire => standingLamp,
            ThemedObjectType.FenceHor => breakableWall,
            ThemedObjectType.PillarFall or ThemedObjectType.FenceVir => (chance ?? Game.Of<IChance>()).Pick(obstacles),
            _ => null,
        };

    /// <summary>The look of the stage; null if it has none.</summary>
    public static PlaceLook? Find(StageType stage) =>
        Game.Of<Content>().All<PlaceLook>().FirstOrDefault(look => look.stage == stage);
}
