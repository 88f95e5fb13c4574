using System.Runtime.CompilerServices;

/// <summary>What the stones that are set add to the stats of a hero.</summary>
public sealed class StoneStats(OwnedStones stones)
{
    const string Start = "Stone:";

    // Each hero's stats lose exactly what they were given, however many heroes there are.
    readonly ConditionalWeakTable<AttributeSystem, List<object>> _given = [];
    readonly List<StatType> _stats = new(8);
    readonly List<StatModifier> _modifiers = new(8);

    public static bool IsSource(object? source) => source is string text && text.StartsWith(Start, StringComparison.Ordinal);

    public void GiveTo(AttributeSystem? stats)
    {
        if (stats is null) return;
        // First of all: it may only now be read from the save, and then the hero is given it at once.
        StoneInstance?[] set = stones.Set;
        stats.BeginBatchUpdate();
        try
        {
            List<object> given = _given.GetOrCreateValue(stats);
            foreach (object source in given) stats.RemoveAllModifiersFromSource(source, emitDirty: false);
            given.Clear();
            foreach (StoneInstance? stone in set)
            {
                if (stone?.Data is not { } data) continue;
                object source = Start + stone.InstanceID;
                given.Add(source);
                foreach (EquipmentStat line in data.baseStats) stats.AddModifier(line.statType, new(line.value, line.modifierType, source, StatModifierLayer.Meta));
                stone.CollectSubOptionStatModifiers(_stats, _modifiers, source);
                for (int i = 0; i < _stats.Count; i++) stats.AddModifier(_stats[i], _modifiers[i]);
            }
        }
        finally { stats.EndBatchUpdate(); }
    }
}
