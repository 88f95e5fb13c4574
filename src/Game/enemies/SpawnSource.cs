/// <summary>Where an enemy came from.</summary>
public enum SpawnSource
{
    Passive = 0,

    /// <summary>The enemy hid behind walls, and nobody aims at it before they fall.</summary>
    SecretRoom = 1,
}
