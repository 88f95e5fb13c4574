using Engine;

/// <summary>Tells loot what foes drop for events: for the shells, and for all events that the server runs.</summary>
sealed class EventLoot : IEventLoot
{
    public EventLoot() =>
        CurrencyPickupMagnetGate.Register(CurrencyPickupMagnetGate.GateIds.ShellEventMonsterDrop, static () =>
            ShellCollectEventService.Instance.IsMonsterDropActive()
        );

    public bool AllowsEventCoin => ShellCollectEventService.Instance.IsMonsterDropActive();

    public bool TryGetActiveDropRollWeights(out float emptyWeight, out float eventCoinWeight)
    {
        emptyWeight = 0;
        eventCoinWeight = 0;
        if (
            ShellCollectEventService.Instance is not { CachedStatus: { } status } shells
            || !shells.IsMonsterDropActive()
        )
            return false;
        emptyWeight = status.MonsterEmptyWeight;
        eventCoinWeight = status.MonsterDropWeight;
        return emptyWeight > 0 || eventCoinWeight > 0;
    }

    public bool IsEventCurrency(Item item) => GenericEventRuntime.IsEventCurrency(item);

    public bool AllowLootEntry(Item item, bool isMonsterDrop) =>
        GenericEventRuntime.AllowLootEntry(item, isMonsterDrop);

    public int ResolveGuaranteedMonsterDropAmount(Item item) =>
        GenericEventRuntime.ResolveGuaranteedMonsterDropAmount(item);

    public bool TryGetMonsterDropWeights(Item item, out float dropWeight, out float emptyWeight) =>
        GenericEventRuntime.TryGetMonsterDropWeights(item, out dropWeight, out emptyWeight);

    public int ResolveRandomMonsterDropCount(Item item, int multiplier) =>
        GenericEventRuntime.ResolveRandomMonsterDropCount(item, multiplier);

    public int ClampMonsterDropCount(Item item, int requested) =>
        GenericEventRuntime.ClampMonsterDropCount(item, requested);

    public void TrackMonsterDrop(Item item, SceneObject instance) =>
        GenericEventRuntime.TrackMonsterDrop(item, instance);

    public bool TryRecordPickup(Item item, int multiplier, long spawnSeq, string lootObjectKey) =>
        GenericEventRuntime.TryRecordPickup(item, multiplier, spawnSeq, lootObjectKey);
}
