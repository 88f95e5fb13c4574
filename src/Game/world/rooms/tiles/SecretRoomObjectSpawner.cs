using System.Diagnostics.CodeAnalysis;
using Engine;

/// <summary>
/// Something may be hidden here: a thing, or an enemy by its spawner. Of several in a room only one holds anything at
/// all.
/// </summary>
public sealed class SecretRoomObjectSpawner : Component, ITileMark
{
    public List<SpawnEntry> spawnEntries = [];

    /// <summary>The weight of nothing at all.</summary>
    public float emptyWeight;

    /// <summary>Nothing yet: chance decides once all places are known.</summary>
    public void Place(Grid cell, RoomController room) => room.Hide(this, cell);

    /// <param name="rng">Left out, the roll is free and repeats nowhere.</param>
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
