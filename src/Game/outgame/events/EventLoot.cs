using Engine;

/// <summary>
/// Answers what the loot of foes has to ask about events: about the shells (<see cref="ShellCollectEventService"/>),
/// and about the coins of all events that the server runs (<see cref="GenericEventRuntime"/>).
/// </summary>
sealed class EventLoot : IEventLoot
{
    public EventLoot() =>
        CurrencyPickupMagnetGate.Register(CurrencyPickupMagnetGate.GateIds.ShellEventMonsterDrop, static () =>
            ShellCollectEventService.Instance.IsMonsterDropActive()
        );

    public bool AllowsEventCoin => ShellCollectEventService.Instance.IsMonsterDropActive();

    public DropWeights? WeightsOfShell =>
        ShellCollectEventService.Instance.Dropping is { } status
        && (status.MonsterDropWeight > 0 || status.MonsterEmptyWeight > 0)
            ? new(status.MonsterDropWeight, status.MonsterEmptyWeight)
            : null;

    public bool IsEventCurrency(Item item) => GenericEventRuntime.IsEventCurrency(item);

    public bool AllowLootEntry(Item item, bool isMonsterDrop) =>
        GenericEventRuntime.AllowLootEntry(item, isMonsterDrop);

    public int ResolveGuaranteedMonsterDropAmount(Item item) =>
        GenericEventRuntime.ResolveGuaranteedMonsterDropAmount(item);

    public DropWeights? WeightsOf(Item item) =>
        GenericEventRuntime.TryGetMonsterDropWeights(item, out float drop, out float empty) ? new(drop, empty) : null;

    public int ResolveRandomMonsterDropCount(Item item, int multiplier) =>
        GenericEventRuntime.ResolveRandomMonsterDropCount(item, multiplier);

    public int ClampMonsterDropCount(Item item, int requested) =>
        GenericEventRuntime.ClampMonsterDropCount(item, requested);

    public void TrackMonsterDrop(Item item, SceneObject instance) =>
        GenericEventRuntime.TrackMonsterDrop(item, instance);

    public bool TryRecordPickup(Item item, int multiplier, long spawnSeq, string lootObjectKey) =>
        GenericEventRuntime.TryRecordPickup(item, multiplier, spawnSeq, lootObjectKey);
}
