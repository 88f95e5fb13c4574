using System.Numerics;

/// <summary>A character and the place where he will stand when the hero enters the room.</summary>
public sealed class CharacterSpawnData(int spawnID, Vector3 spawnPos, string? rngObjectKey)
{
    /// <summary>An <see cref="EnemyType"/>, or a <see cref="PlayerType"/> for heroes.</summary>
    public int SpawnID { get; } = spawnID;
    public Vector3 SpawnPos { get; } = spawnPos;

    /// <summary>
    /// The key that decides the enemy's loot. Empty for heroes, and for enemies that developers summon.
    /// </summary>
    public string RngObjectKey { get; } = rngObjectKey ?? "";
}
