using System.Numerics;

/// <summary>Who will stand where once the room is entered.</summary>
public sealed class CharacterSpawnData(int spawnID, Vector3 spawnPos, string? rngObjectKey)
{
    /// <summary>An <see cref="EnemyType"/>, or a <see cref="PlayerType"/> for heroes.</summary>
    public int SpawnID { get; } = spawnID;
    public Vector3 SpawnPos { get; } = spawnPos;

    /// <summary>The key by which the enemy's loot is drawn. Empty for heroes and for whom developers call.</summary>
    public string RngObjectKey { get; } = rngObjectKey ?? "";
}
