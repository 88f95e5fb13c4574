using Engine;

/// <summary>How a stage looks: what its rooms are made of, and their light.</summary>
[Folder("places")]
public sealed class PlaceLook : ContentRecord
{
    /// <summary>None for a room that belongs to no stage, such as the karma shop.</summary>
    public required StageType stage;

    /// <summary>The whole place as a little world of its own. Only one look of a stage has it.</summary>
    public Picture? onMap;

    /// <summary>The shadow of the boss who waits at the end of the stage.</summary>
    public Picture? bossOnMap;

    /// <summary>The first is the plainest and the most frequent.</summary>
    public required Picture[] floors;
    public required Picture wall,
        doorClosed,
        doorOpen,
        lamp;

    /// <summary>Left out where breakable walls are of the common stone.</summary>
    public Picture? breakableWall;

    /// <summary>
    /// The solid mass that rooms are cut out of, and the upper side of its walls: rims beside, below and above a room.
    /// </summary>
    public required Picture[] mass;
    public required Picture rim,
        rimNear,
        rimFar,
        cornerNear,
        cornerFar;
    public Color massDye = Color.White;

    /// <summary>
    /// Stands around the room in place of walls, so close that nobody gets through. The first is the tallest.
    /// </summary>
    public Picture[] thicket = [];

    /// <summary>Leads to the way out, over and over from the door down, with an end of its own if it has one.</summary>
    public Picture[] path = [];
    public Picture? pathEnd;

    /// <summary>Hangs on both sides of a door.</summary>
    public Picture? banner;

    /// <summary>Stands on the ground and gives light; left out, a brazier does.</summary>
    public Picture? standingLamp;

    /// <summary>The halls and cells beside the room. Without any, the mass around it is solid.</summary>
    public Neighbour[] neighbours = [];

    /// <summary>The pieces that stand in the neighbours, by their letters there.</summary>
    public Dictionary<string, Picture> furniture = [];

    /// <summary>The letters of those who live there: who sits and breathes, and who darts along his row.</summary>
    public string sitting = "",
        scurrying = "";

    /// <summary>Dyes all that lies outside the room.</summary>
    public Color dim = Color.Parse("#8a82b4");

    /// <summary>Falls into neighbours, one colour after the other: cold, since warm light is the room's own.</summary>
    public Color[] moonlight = [Color.Parse("#4a9cb0"), Color.Parse("#8f6ad8")];

    /// <summary>Obstacles fill their cell; decorations lie flat and are walked over.</summary>
    public required Picture[] obstacles,
        decorations;

    /// <summary>The colour of the air, of the lamps, and of what the hero sees by.</summary>
    public required Color dark,
        torch,
        hero;

    /// <summary>The air of a camp that was made here: whoever lives in it keeps it warm.</summary>
    public Color camp = Color.Parse("#a88c98");

    /// <summary>
    /// Over a door; on the wall to both sides of it, drawn for the left one; flat in the middle of the floor.
    /// </summary>
    public Template? crest,
        beside,
        emblem;

    /// <summary>
    /// How the place changes from the first floors of its stage to the last. Without any, all floors look alike.
    /// </summary>
    public PlaceStretch[] stretches = [];
    public required ParticleEffect motes;

    /// <summary>
    /// Those whom the gallery of places shows there. Whom a hero meets, the files of the enemies themselves say.
    /// </summary>
    public required Picture[] foes;

    /// <param name="floor">The first is 0.</param>
    public PlaceLook OnFloor(int floor, int floors) =>
        stretches.Length == 0
            ? this
            : stretches[Math.Min(floor * stretches.Length / floors, stretches.Length - 1)]
                .Change((PlaceLook)MemberwiseClone());

    public PlaceLook AsCamp()
    {
        var warm = (PlaceLook)MemberwiseClone();
        warm.dark = camp;
        return warm;
    }

    /// <summary>Mostly the first one, and the same for the same cell each time.</summary>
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
    /// Without a chance of its own, a piece that varies may have another one next time. Null for what looks as
    /// everywhere, or is drawn with the room.
    /// </summary>
    public Picture? PictureOf(ThemedObjectType piece, IChance? chance = null) =>
        piece switch
        {
            ThemedObjectType.PillarFire => standingLamp,
            ThemedObjectType.FenceHor => breakableWall,
            ThemedObjectType.PillarFall or ThemedObjectType.FenceVir => (chance ?? Game.Of<IChance>()).Pick(obstacles),
            _ => null,
        };

    /// <summary>How that stage lies on the map; null for one that has no place there.</summary>
    public static PlaceLook? FindOnMap(StageType stage) =>
        Game.Of<Content>().All<PlaceLook>().FirstOrDefault(look => look.stage == stage && look.onMap is not null);
}
