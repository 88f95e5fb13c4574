/// <summary>What running events change about loot. While nobody answers, no event is running.</summary>
public interface IEventLoot
{
    /// <summary>The shells of the shell event drop only while it runs.</summary>
    bool AllowsEventCoin { get; }

    /// <summary>While shells drop, their weight and that of nothing replace those of the table.</summary>
    bool TryGetActiveDropRollWeights(out float emptyWeight, out float eventCoinWeight);

    bool IsEventCurrency(Item item);

    /// <summary>Event currencies drop from monsters only, and only in a run that belongs to their event.</summary>
    bool AllowLootEntry(Item item, bool isMonsterDrop);

    /// <summary>Paid for each monster, so it isn't rolled as well.</summary>
    int ResolveGuaranteedMonsterDropAmount(Item item);

    bool TryGetMonsterDropWeights(Item item, out float dropWeight, out float emptyWeight);
}
