/// <summary>Where an enemy came from.</summary>
public enum SpawnSource
{
    Passive = 0,

    /// <summary>The enemy stands in a secret room. Nobody can target it until that is open.</summary>
    SecretRoom = 1,
}
