/// <summary>The pieces of a room that look different in each theme.</summary>
public enum ThemedObjectType
{
    Floor = 0,
    Pillar = 1,
    WallHorA = 2,
    WallHorB = 3,
    WallVirA = 4,
    WallVirB = 5,

    /// <summary>A cracked wall across a way.</summary>
    FenceHor = 6,
    FenceVir = 7,
    PillarFall = 8,
    PillarFire = 9,
    PillarPoint = 10,
}
