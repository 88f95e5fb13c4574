using Engine;

/// <summary>
/// Things that can drop, each with its weight, and the weight for dropping nothing. Saved runs depend on how many
/// random numbers a roll takes and in which order, so that must not change.
/// </summary>
public sealed class LootTable
{
    public float emptyWeight = 100;

    /// <summary>How often the table is rolled; once if this is empty.</summary>
    public List<DropCountEntry> dropCountTable = [];
    public List<LootTableEntry> dropList = [];

    static IEventLoot Events => Game.Of<IEventLoot>();

    /// <summary>The tutorial gives its pickaxe itself.</summary>
    public static bool ShouldSuppressTutorialPickaxeDrop(Item? item) =>
        item?.itemID == (int)ItemIDType.PickAxe && SaveLoadDataManager.Instance.CurrentStage == StageType.Tutorial;

    /// <param name="generator">Left out, the roll takes its numbers from the game's common chance.</param>
    public Item? GetDrop(IChance? generator = null, bool isWorldDrop = false, bool isMonsterDrop = false)
    {
        if (dropList.Count == 0)
            return null;
        float[] weights = [.. dropList.Select(entry => WeightOf(entry, isWorldDrop, isMonsterDrop))];
        return
            Roll(weights, EmptyWeight(), generator) is { } drawn
            && Events.CoinOf(drawn)?.MayFall(isMonsterDrop) != false
            ? drawn
            : null;
    }

    public List<Item> GetMultipleDrops(int count, IChance? generator = null, bool isWorldDrop = false)
    {
        List<Item> drops = [];
        for (int i = 0; i < count; i++)
            if (GetDrop(generator, isWorldDrop) is { } item)
                drops.Add(item);
        return drops;
    }

    public List<Item> RollAndGetDrops(IChance? generator = null, bool isWorldDrop = false) =>
        GetMultipleDrops(GetRandomDropCount(generator), generator, isWorldDrop);

    public int GetRandomDropCount(IChance? generator = null)
    {
        if (dropCountTable.Count == 0)
            return 1;
        int total = 0;
        foreach (DropCountEntry entry in dropCountTable)
            total += entry.weight;
        if (total < 1)
            return 0;
        int rest = (generator ?? Game.Of<IChance>()).Next(0, total);
        int drawn = 0;
        for (; rest >= dropCountTable[drawn].weight; drawn++)
            rest -= dropCountTable[drawn].weight;
        return dropCountTable[drawn].dropCount;
    }

    /// <summary>
    /// What a killed enemy leaves: one thing of the table at most, and beside it one of each coin with a draw of its
    /// own.
    /// </summary>
    public List<Item> GetMonsterDrops(IChance? generator = null)
    {
        List<Item> drops = [];
        if (dropList.Count == 0)
            return drops;
        var regular = new float[dropList.Count];
        List<Currency> currencies = [];
        for (int i = 0; i < regular.Length; i++)
        {
            // In GetDrop an entry without an item is one more chance for nothing. Here it has no weight at all.
            if (dropList[i].item is not { } item)
                continue;
            IEventCoin? coin = Events.CoinOf(item);
            if (coin?.MayFall(isMonsterDrop: true) == false)
                continue;
            float weight = Math.Max(0, WeightOf(dropList[i], isWorldDrop: false, isMonsterDrop: true));
            if (coin is { SharesRoll: false })
                Gather(currencies, item, coin.Weights, weight);
            else
                regular[i] = weight;
        }
        if (Roll(regular, Math.Max(0, EmptyWeight()), generator) is { } found)
            drops.Add(found);
        // Each currency has a draw of its own, in which the part up to its empty weight gives nothing.
        foreach (Currency currency in currencies)
            if (currency.Weight > 0 && currency.Empty <= (currency.Weight + currency.Empty) * Draw(generator))
                drops.Add(currency.Item);
        return drops;
    }

    /// <summary>The weight for nothing. The event of a coin that shares the roll may replace it.</summary>
    float EmptyWeight()
    {
        foreach (LootTableEntry entry in dropList)
            if (entry.item is { } item && Events.CoinOf(item) is { SharesRoll: true, Weights: { } given })
                return given.Nothing;
        return emptyWeight;
    }

    static float WeightOf(LootTableEntry entry, bool isWorldDrop, bool isMonsterDrop)
    {
        if (entry.item is not { } item)
            return entry.weight;
        IEventCoin? coin = Events.CoinOf(item);
        // A coin that shares the roll keeps its part of it while it may not fall, and then nothing falls.
        if (coin is { SharesRoll: false } && !coin.MayFall(isMonsterDrop))
            return 0;
        if (isMonsterDrop && coin is { FromEachFoe: > 0 })
            return 0;
        if (isWorldDrop && ShouldSuppressTutorialPickaxeDrop(item))
            return 0;
        return coin is { SharesRoll: true, Weights: { } given } ? given.Drop : entry.weight;
    }

    /// <summary>From 0 to 1. Only the common chance can reach 1 itself.</summary>
    static double Draw(IChance? generator) => generator?.NextDouble() ?? Game.Of<IChance>().Part();

    /// <summary>
    /// Adds a coin with a draw of its own to the list. One that the table holds twice is rolled once, with the sum of
    /// both weights, but weights that its event gives replace those of the table.
    /// </summary>
    void Gather(List<Currency> currencies, Item item, DropWeights? given, float weight)
    {
        Currency? known = currencies.Find(one => one.Item.itemID == item.itemID);
        if (known is null)
        {
            if (given is not null || weight > 0)
                currencies.Add(
                    new(item) { Weight = given?.Drop ?? weight, Empty = Math.Max(0, given?.Nothing ?? emptyWeight) }
                );
        }
        else if (given is null)
            known.Weight += weight;
    }

    Item? Roll(float[] weights, float empty, IChance? generator)
    {
        float total = empty;
        foreach (float weight in weights)
            total += weight;
        if (total <= 0)
            return null;
        double rest = total * Draw(generator) - empty;
        if (rest < 0)
            return null;
        for (int i = 0; i < weights.Length; i++)
        {
            rest -= weights[i];
            if (rest < 0)
                return dropList[i].item;
        }
        return null;
    }

    sealed class Currency(Item item)
    {
        public Item Item => item;
        public float Weight { get; set; }
        public float Empty { get; init; }
    }
}

public sealed class LootTableEntry
{
    public Item? item;
    public float weight = 100;
}

public sealed class DropCountEntry
{
    public int dropCount = 1;
    public int weight = 100;
}
