using Engine;
using OutGame.Backend;
using static EquipmentMutationRecovery;

/// <summary>
/// The changes of one account's equipment that the server hasn't decided yet. What stands here is also on the disk.
/// </summary>
sealed class EquipmentJournals
{
    const string Equips = "equipment-equip",
        Merges = "equipment-merge";

    EquipmentJournals(ItemMutationJournal.Scope scope, EquipJournal equip, MergeOperation? merge)
    {
        Scope = scope;
        Equip = equip;
        Merge = merge;
    }

    public ItemMutationJournal.Scope Scope { get; }

    /// <summary>The changes are sent one after the other.</summary>
    public RequestTurns Turns { get; } = new();
    public EquipJournal Equip { get; private set; }
    public MergeOperation? Merge { get; private set; }

    /// <summary>The sending of all that waits; null until there was one.</summary>
    public Task? Recovery { get; set; }

    /// <summary>Whether more is to be sent once <see cref="Recovery"/> is through.</summary>
    public bool IsWanted { get; set; }

    /// <summary>Null while the disk can't be read, or nobody is signed in.</summary>
    public static EquipmentJournals? Of(ItemMutationJournal.Scope scope)
    {
        Dictionary<ItemMutationJournal.Scope, EquipmentJournals> all = Game.Own<Read>().All;
        if (all.TryGetValue(scope, out EquipmentJournals? known))
            return known;
        if (
            !ItemMutationJournal.TryRead(scope, Equips, out EquipJournal? equips, IsWhole)
            || !ItemMutationJournal.TryRead(scope, Merges, out MergeOperation? merge, IsWhole)
        )
            return null;
        known = new(scope, equips ?? new(), merge);
        all[scope] = known;
        return known;
    }

    /// <summary>They are read from the disk again when somebody needs them.</summary>
    public static void Forget() => Game.Own<Read>().All.Clear();

    /// <summary>False when the disk refuses; then nothing has changed.</summary>
    public bool TryKeep(EquipJournal waiting)
    {
        if (!ItemMutationJournal.TryWrite(Scope, Equips, waiting.operations.Count > 0 ? waiting : null))
            return false;
        Equip = waiting;
        return true;
    }

    /// <inheritdoc cref="TryKeep(EquipJournal)"/>
    public bool TryKeep(MergeOperation? waiting)
    {
        if (!ItemMutationJournal.TryWrite(Scope, Merges, waiting))
            return false;
        Merge = waiting;
        return true;
    }

    static bool IsWhole(EquipJournal journal) =>
        journal.operations.TrueForAll(static change => change is { instanceId.Length: > 0, key.Length: > 0 });

    static bool IsWhole(MergeOperation merge) =>
        !string.IsNullOrEmpty(merge.identity)
        && !string.IsNullOrEmpty(merge.isBatch ? merge.batch?.idempotencyKey : merge.single?.idempotencyKey);

    /// <summary>The journals that were read so far.</summary>
    sealed class Read
    {
        public Dictionary<ItemMutationJournal.Scope, EquipmentJournals> All { get; } = [];
    }
}
