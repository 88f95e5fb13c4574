using Engine;

/// <summary>What running events change about loot. Tests of tables bring their own.</summary>
public interface IEventLoot
{
    /// <summary>The shells of the shell event drop only while it runs.</summary>
    bool AllowsEventCoin { get; }

    /// <summary>How likely a shell is while the shell event runs; null when the weights of the table count.</summary>
    DropWeights? WeightsOfShell { get; }

    bool IsEventCurrency(Item item);

    /// <summary>Event currencies drop from monsters only, and only in a run that belongs to their event.</summary>
    bool AllowLootEntry(Item item, bool isMonsterDrop);

    /// <summary>
    /// How many pieces every monster leaves for sure. Above 0, the item isn't rolled by chance as well.
    /// </summary>
    int ResolveGuaranteedMonsterDropAmount(Item item);

    /// <summary>The weights that the event gives to its currency; null when those of the table count.</summary>
    DropWeights? WeightsOf(Item item);

    /// <summary>How many pieces a rolled drop consists of; 0 when the player can't get more today.</summary>
    /// <param name="multiplier">How many times the run pays its rewards.</param>
    int ResolveRandomMonsterDropCount(Item item, int multiplier);

    /// <summary>The requested pieces, or as many as the player can still get today.</summary>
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
