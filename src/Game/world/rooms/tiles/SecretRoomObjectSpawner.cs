using System.Diagnostics.CodeAnalysis;
using Engine;

/// <summary>
/// Marks a place where a thing or an enemy may be hidden. Of several such places in a room only one is used.
/// </summary>
public sealed class SecretRoomObjectSpawner : Component, ITileMark
{
    public List<SpawnEntry> spawnEntries = [];

    /// <summary>How likely it is that nothing is hidden here, compared with the weights of the entries.</summary>
    public float emptyWeight;

    /// <summary>Only notes the place. Chance decides when the hero enters.</summary>
    public void Place(Grid cell, RoomController room) => room.Hide(this, cell);

    /// <param name="rng">Without it the result differs from time to time.</param>
    public bool TryGetRandomPrefab([NotNullWhen(true)] out Template? prefab, IChance? rng = null)
    {
        prefab = null;
        double total = emptyWeight;
        foreach (SpawnEntry entry in spawnEntries)
            total += Math.Max(0, entry.weight);
        if (total <= 0)
            return false;
        double rest = (rng?.NextDouble() ?? Game.Of<IChance>().Part()) * total - emptyWeight;
        if (rest < 0)
            return false;
        foreach (SpawnEntry entry in spawnEntries)
        {
            if (entry.weight <= 0)
                continue;
            prefab = entry.prefab;
            rest -= entry.weight;
            if (rest <= 0)
                break;
        }
        return prefab is not null;
    }

    public sealed class SpawnEntry
    {
        public required Template prefab;
        public float weight = 1;
    }
}
