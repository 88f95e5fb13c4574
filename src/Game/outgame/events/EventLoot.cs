using Engine;

/// <summary>
/// Leads each coin to whoever counts it: shells to the <see cref="ShellCollectEventService"/>, and the coins of all
/// events that the server runs to the <see cref="GenericEventRuntime"/>. Nobody else tells them apart.
/// </summary>
sealed class EventLoot : IEventLoot
{
    public EventLoot() =>
        CurrencyPickupMagnetGate.Register(CurrencyPickupMagnetGate.GateIds.ShellEventMonsterDrop, static () =>
            Shells.IsMonsterDropActive()
        );

    static ShellCollectEventService Shells => ShellCollectEventService.Instance;

    public bool IsEventCurrency(Item item) => IsShell(item) || GenericEventRuntime.IsEventCurrency(item);

    public bool SharesRoll(Item item) => IsShell(item);

    public bool AllowLootEntry(Item item, bool isMonsterDrop) =>
        IsShell(item) ? Shells.IsMonsterDropActive() : GenericEventRuntime.AllowLootEntry(item, isMonsterDrop);

    public int ResolveGuaranteedMonsterDropAmount(Item item) =>
        IsShell(item) ? 0 : GenericEventRuntime.ResolveGuaranteedMonsterDropAmount(item);

    public DropWeights? WeightsOf(Item item) =>
        IsShell(item) ? Shells.DropWeights
        : GenericEventRuntime.TryGetMonsterDropWeights(item, out float drop, out float empty) ? new(drop, empty)
        : null;

    public int ResolveRandomMonsterDropCount(Item item, int multiplier) =>
        IsShell(item)
            ? Shells.ClampDrops(multiplier)
            : GenericEventRuntime.ResolveRandomMonsterDropCount(item, multiplier);

    public int ClampMonsterDropCount(Item item, int requested) =>
        IsShell(item) ? Shells.ClampDrops(requested) : GenericEventRuntime.ClampMonsterDropCount(item, requested);

    public void TrackMonsterDrop(Item item, SceneObject instance)
    {
        if (IsShell(item))
            ShellCollectEventService.TrackDrop(instance);
        else
            GenericEventRuntime.TrackMonsterDrop(item, instance);
    }

    public bool TryRecordPickup(Item item, int multiplier, long spawnSeq, string lootObjectKey) =>
        IsShell(item)
            ? Shells.TryTake(multiplier, spawnSeq, lootObjectKey)
            : GenericEventRuntime.TryRecordPickup(item, multiplier, spawnSeq, lootObjectKey);

    static bool IsShell(Item item) => item.itemID == (int)ItemIDType.EventCoin;
}
