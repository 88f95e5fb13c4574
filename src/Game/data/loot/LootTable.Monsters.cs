/*
 * Rolls the loot of a killed enemy in two stages. GetMonsterDrops splits dropList: event
 * currencies go to Gather, which merges them by item id, and other weights into an array for
 * RollRegular. The regular draw comes first, then one for each currency with a weight, in list
 * order.
 */
using Engine;

/// <summary>What a killed enemy leaves: one thing of the table at most, and beside it one of each event currency.</summary>
public sealed partial class LootTable
{
    public List<Item> GetMonsterDrops(IChance? generator = null)
    {
        List<Item> drops = [];
        if (dropList.Count == 0) return drops;
        (float empty, float? coin) = RollWeights();
        IEventLoot? events = Game.Find<IEventLoot>();
        // Runs parallel to dropList: skipped entries and currencies stay at 0, and RollRegular
        // finds the item by its index.
        var regular = new float[dropList.Count];
        List<Currency> currencies = [];
        for (int i = 0; i < regular.Length; i++)
        {
            if (dropList[i].item is not { } item || IsCoinForbidden(item)) continue;
            float weight = Math.Max(0, WeightOf(dropList[i], coin, isWorldDrop: false, isMonsterDrop: true));
            if (events?.IsEventCurrency(item) == true) Gather(currencies, events, item, weight);
            else regular[i] = weight;
        }
        if (RollRegular(regular, Math.Max(0, empty), generator) is { } found) drops.Add(found);
        // With weight 30 and empty weight 70, a draw above 0.7 drops the currency. At weight 0 no
        // number is drawn.
        foreach (Currency currency in currencies)
            if (currency.Weight > 0 && currency.Empty <= (currency.Weight + currency.Empty) * Draw(generator)) drops.Add(currency.Item);
        return drops;
    }

    /// <summary>A currency that stands there twice is rolled once, with both weights. Those of its event replace them.</summary>
    void Gather(List<Currency> currencies, IEventLoot events, Item item, float weight)
    {
        Currency? known = currencies.Find(one => one.Item.itemID == item.itemID);
        bool isGiven = events.TryGetMonsterDropWeights(item, out float given, out float givenEmpty);
        if (known is null)
        {
            if (isGiven || weight > 0) currencies.Add(new(item) { Weight = isGiven ? given : weight, Empty = Math.Max(0, isGiven ? givenEmpty : emptyWeight) });
        }
        else if (!isGiven) known.Weight += weight;
    }

    Item? RollRegular(float[] weights, float empty, IChance? generator)
    {
        float total = empty;
        foreach (float weight in weights) total += weight;
        if (total <= 0) return null;
        // With empty 100 and weights 50 and 50, a draw of 0.6 leaves 20, which falls to the first
        // entry.
        double rest = total * Draw(generator) - empty;
        if (rest < 0) return null;
        for (int i = 0; i < weights.Length; i++)
            if ((rest -= weights[i]) < 0) return dropList[i].item;
        return null;
    }

    sealed class Currency(Item item)
    {
        public Item Item => item;
        public float Weight { get; set; }
        /// <summary>
        /// Set by the first entry added; later duplicates raise only Weight.
        /// </summary>
        public float Empty { get; init; }
    }
}
