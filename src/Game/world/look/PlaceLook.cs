using Engine;

/// <summary>How a stage looks: what its rooms are made of, and their light.</summary>
[Folder("places")]
public sealed class PlaceLook : ContentRecord
{
    /// <summary>None for a room that belongs to no stage, such as the karma shop.</summary>
    public required StageType stage;

    /// <summary>The first is the plainest and the most frequent.</summary>
    public required Picture[] floors;
    public required Picture wall, edge, edgeNear, corner, doorClosed, doorOpen, elevator, lamp;

    /// <summary>Obstacles fill their cell; decorations lie flat and are walked over.</summary>
    public required Picture[] obstacles, decorations;

    /// <summary>The colour of the air, of the lamps, and of what the hero sees by.</summary>
    public required Color dark, torch, hero;
    /// <summary>Dyes the floor that goes on outside the walls: about as dark as their outer side.</summary>
    public Color beyond = Color.Parse("#78638a");
    public required ParticleEffect motes;

    /// <summary>Who lives here.</summary>
    public required Picture[] foes;

    /// <summary>Mostly plain.</summary>
    /// <param name="mixed">From 0 to 19.</param>
    public Picture Floor(int mixed) => floors[(mixed switch { < 10 => 0, < 16 => 1, < 18 => 2, _ => 3 }) % floors.Length];

    /// <summary>Pieces that vary may have another one next time.</summary>
    public Picture PictureOf(ThemedObjectType piece) => piece switch
    {
        ThemedObjectType.Floor => Floor(Game.Of<IChance>().Next(0, 20)),
        ThemedObjectType.WallHorA => wall,
        ThemedObjectType.WallHorB => edgeNear,
        ThemedObjectType.WallVirA or ThemedObjectType.WallVirB => edge,
        ThemedObjectType.Pillar or ThemedObjectType.PillarPoint => corner,
        ThemedObjectType.PillarFire => lamp,
        _ => Game.Of<IChance>().Pick(obstacles),
    };
}
