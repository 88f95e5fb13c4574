using Engine;

/// <summary>
/// Knows the coins of events, so that loot and items know no single event. Tests of tables bring their own.
/// </summary>
public interface IEventLoot
{
    /// <summary>Null for whatever belongs to no event. A coin stays one while its event doesn't run.</summary>
    IEventCoin? CoinOf(Item item);
}

/// <summary>How the coin of an event falls and counts.</summary>
public interface IEventCoin
{
    /// <summary>
    /// Whether the coin takes its chance among the other things of a table, so that a foe leaves one of them. Any other
    /// coin has a draw of its own.
    /// </summary>
    bool SharesRoll { get; }

    /// <summary>
    /// How many pieces every foe leaves for sure. Above 0, the coin isn't rolled by chance as well.
    /// </summary>
    int FromEachFoe { get; }

    /// <summary>The weights that the event gives to its coin; null when those of the table count.</summary>
    DropWeights? Weights { get; }

    /// <summary>Coins fall only while their event counts them.</summary>
    bool MayFall(bool isMonsterDrop);

    /// <summary>How many pieces a rolled drop consists of; 0 when the player can't get more today.</summary>
    /// <param name="times">How many times the run pays its rewards.</param>
    int CountOfDrop(int times);

    /// <summary>The requested pieces, or as many as the player can still get today.</summary>
    int Limit(int requested);

    /// <param name="piece">It lies in the room from now on.</param>
    void Track(SceneObject piece);

    /// <summary>
    /// Called when somebody picks a piece up. False when it doesn't count, and then nothing is shown.
    /// </summary>
    /// <inheritdoc cref="CountOfDrop"/>
    bool TryTake(int times, long spawnSeq, string lootObjectKey);
}

/// <summary>How likely an item is to fall, against how likely nothing is.</summary>
public readonly record struct DropWeights(float Drop, float Nothing);
