using Engine;

/// <summary>What running events change about loot. Tests of tables bring their own.</summary>
public interface IEventLoot
{
    /// <summary>The shells of the shell event drop only while it runs.</summary>
    bool AllowsEventCoin { get; }

    /// <summary>The weights of a shell while shells drop; null when those of the table count.</summary>
    DropWeights? WeightsOfShell { get; }

    bool IsEventCurrency(Item item);

    /// <summary>Event currencies drop from monsters only, and only in a run that belongs to their event.</summary>
    bool AllowLootEntry(Item item, bool isMonsterDrop);

    /// <summary>How many pieces each monster surely leaves; such an item isn't rolled as well.</summary>
    int ResolveGuaranteedMonsterDropAmount(Item item);

    /// <summary>The weights that the event gives to its currency; null when those of the table count.</summary>
    DropWeights? WeightsOf(Item item);

    /// <summary>How many pieces one rolled drop is; 0 when the day allows no more.</summary>
    /// <param name="multiplier">How many times over the run pays its rewards.</param>
    int ResolveRandomMonsterDropCount(Item item, int multiplier);

    /// <summary>The requested pieces, or as many as the day still allows.</summary>
    int ClampMonsterDropCount(Item item, int requested);

    /// <param name="instance">The item as it lies in the room.</param>
    void TrackMonsterDrop(Item item, SceneObject instance);

    /// <summary>
    /// Called when somebody picks the item up. False when it doesn't count, and then nothing is shown.
    /// </summary>
    bool TryRecordPickup(Item item, int multiplier, long spawnSeq, string lootObjectKey);
}

/// <summary>How likely an item is to fall, against how likely nothing is.</summary>
public readonly record struct DropWeights(float Drop, float Nothing);
