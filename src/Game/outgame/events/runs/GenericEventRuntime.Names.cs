using System.Diagnostics.CodeAnalysis;
using Engine;

/// <content>
/// Names that others use. Most lead to the <see cref="GenericEventCoin"/>, for which the game itself asks
/// <see cref="IEventLoot"/>.
/// </content>
public static partial class GenericEventRuntime
{
    public static bool IsEventCurrency([NotNullWhen(true)] Item? item) => GenericEventCoin.Of(item) is not null;

    /// <summary>True for whatever belongs to no event.</summary>
    public static bool AllowLootEntry(Item item, bool isMonsterDrop) =>
        GenericEventCoin.Of(item)?.MayFall(isMonsterDrop) != false;

    public static bool HasActiveMonsterDrop(LootTable? table) =>
        table?.dropList.Exists(static entry => GenericEventCoin.Of(entry.item)?.MayFall(isMonsterDrop: true) == true)
        == true;

    public static int ResolveGuaranteedMonsterDropAmount(Item item) => GenericEventCoin.Of(item)?.FromEachFoe ?? 0;

    public static bool TryGetMonsterDropWeights(Item item, out float dropWeight, out float emptyWeight)
    {
        DropWeights? given = GenericEventCoin.Of(item)?.Weights;
        (dropWeight, emptyWeight) = given ?? default;
        return given is not null;
    }

    public static int ResolveRandomMonsterDropCount(Item item, int multiplier) =>
        GenericEventCoin.Of(item)?.CountOfDrop(multiplier) ?? 0;

    public static int ClampMonsterDropCount(Item item, int requested) =>
        GenericEventCoin.Of(item)?.Limit(requested) ?? 0;

    /// <summary>How many coins may still fall. <see cref="GenericEventDropReservation.Clamp"/> does it here.</summary>
    public static int ClampVisibleDropCount(int requested, int cap, int collected, int unsettled, int visible) =>
        (int)Math.Max(0, Math.Min(requested, (long)cap - collected - unsettled - visible));

    public static void TrackMonsterDrop(Item item, SceneObject instance) => GenericEventCoin.Of(item)?.Track(instance);

    public static bool TryRecordPickup(Item item, int multiplier, long spawnSeq, string lootObjectKey) =>
        GenericEventCoin.Of(item)?.TryTake(multiplier, spawnSeq, lootObjectKey) == true;
}
