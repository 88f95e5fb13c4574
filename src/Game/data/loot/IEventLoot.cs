using Engine;

/// <summary>
/// How the coins of events fall and count. Loot, items and the gauge ask here and know no single event. Tests of tables
/// bring their own.
/// </summary>
public interface IEventLoot
{
    /// <summary>Whether the item is a coin of any event, also of one that doesn't run now.</summary>
    bool IsEventCurrency(Item item);

    /// <summary>
    /// Whether the coin takes its chance among the other things of a table, so that a foe leaves one of them. Any other
    /// coin has a draw of its own.
    /// </summary>
    bool SharesRoll(Item item);

    /// <summary>Coins fall only while their event counts them. True for whatever belongs to no event.</summary>
    bool AllowLootEntry(Item item, bool isMonsterDrop);

    /// <summary>
    /// How many pieces every monster leaves for sure. Above 0, the item isn't rolled by chance as well.
    /// </summary>
    int ResolveGuaranteedMonsterDropAmount(Item item);

    /// <summary>The weights that the event gives to its coin; null when those of the table count.</summary>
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
