/// <summary>Where an enemy came from.</summary>
public enum SpawnSource
{
    Passive = 0,

    /// <summary>It hid behind walls, and nobody aims at it before they fall.</summary>
    SecretRoom = 1,
}
