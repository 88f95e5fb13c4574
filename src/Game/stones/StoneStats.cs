using System.Runtime.CompilerServices;

/// <summary>What the stones that are set add to the stats of a hero.</summary>
public sealed class StoneStats(OwnedStones stones)
{
    const string Start = "Stone:";

    // Each hero's stats lose exactly what they were given, however many heroes there are.
    readonly ConditionalWeakTable<AttributeSystem, List<object>> _given = [];
    readonly List<StatType> _stats = [];
    readonly List<StatModifier> _modifiers = [];

    public static bool IsSource(object? source) =>
        source is string text && text.StartsWith(Start, StringComparison.Ordinal);

    public void GiveTo(AttributeSystem? stats)
    {
        if (stats is null)
            return;
        // Asked first, because it may load the stones from the save, and loading them comes here again.
        StoneInstance?[] worn = stones.Worn;
        stats.BeginBatchUpdate();
        try
        {
            List<object> given = _given.GetOrCreateValue(stats);
            foreach (object source in given)
                stats.RemoveAllModifiersFromSource(source, emitDirty: false);
            given.Clear();
            foreach (StoneInstance stone in worn.OfType<StoneInstance>())
            {
                given.Add(SourceOf(stone));
                Add(stats, stone);
            }
        }
        finally
        {
            stats.EndBatchUpdate();
        }
    }

    /// <summary>
    /// By how much a hero's power would change with another stone. That is tried out on his stats, which are then put
    /// back.
    /// </summary>
    /// <param name="instead">The stone that would have to leave its socket; null for an empty one.</param>
    public int GainOf(AttributeSystem stats, StoneInstance stone, StoneInstance? instead)
    {
        int gain = CombatPowerSnapshots.GainOf(stats, SourceOf(stone), () =>
        {
            if (instead is not null)
                stats.RemoveAllModifiersFromSource(SourceOf(instead), emitDirty: false);
            Add(stats, stone);
        });
        if (instead is not null)
            Add(stats, instead);
        return gain;
    }

    static object SourceOf(StoneInstance stone) => Start + stone.InstanceID;

    void Add(AttributeSystem stats, StoneInstance stone)
    {
        object source = SourceOf(stone);
        foreach (EquipmentStat line in stone.Data.baseStats)
            stats.AddModifier(line.statType, new(line.value, line.modifierType, source, StatModifierLayer.Meta));
        stone.CollectSubOptionStatModifiers(_stats, _modifiers, source);
        for (int i = 0; i < _stats.Count; i++)
            stats.AddModifier(_stats[i], _modifiers[i]);
    }
}
