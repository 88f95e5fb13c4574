using System.Runtime.CompilerServices;

/// <summary>Adds the worn pieces and their slots to the stats of a hero.</summary>
public sealed class WornStats(EquipmentManager equipment)
{
    const string Start = "Equipment:";

    /// <summary>The source of the bonuses that all four slots give together.</summary>
    public static readonly object SlotResonanceSource = new();

    // The sources of all that each hero was given, so that exactly this is taken away again, however many heroes there
    // are.
    readonly ConditionalWeakTable<AttributeSystem, List<string>> _given = [];

    public static bool IsSource(object? source) =>
        source == SlotResonanceSource || (source is string text && text.StartsWith(Start, StringComparison.Ordinal));

    public void GiveTo(AttributeSystem stats)
    {
        // Read first: it may load the pieces from the save, and loading them calls this method again.
        IReadOnlyDictionary<EquipmentType, EquipmentInstance> worn = equipment.EquippedItems;
        stats.BeginBatchUpdate();
        try
        {
            List<string> given = _given.GetOrCreateValue(stats);
            foreach (string source in given)
                stats.RemoveAllModifiersFromSource(source, emitDirty: false);
            given.Clear();
            foreach ((EquipmentType slot, EquipmentInstance piece) in worn)
            {
                string source = Start + piece.InstanceID;
                given.Add(source);
                foreach ((StatType stat, ModifierType modifier, float value) in StatsOf(slot, piece))
                    Add(stats, stat, modifier, value, source);
            }
            stats.RemoveAllModifiersFromSource(SlotResonanceSource, emitDirty: false);
            int lowest = equipment.GetMinEquipmentSlotLevel();
            foreach (EquipmentSlotSetBonusRow row in equipment.slotSetBonusConfig.rows)
                if (row.minLevelAllSlots <= lowest)
                    foreach (EquipmentSlotSetBonusEffect effect in row.effects)
                        Add(stats, effect.statType, effect.modifierType, effect.value, SlotResonanceSource);
        }
        finally
        {
            stats.EndBatchUpdate();
        }
    }

    /// <summary>
    /// Adds up the stats that the worn pieces change by plain amounts, or those that they change by percentages.
    /// </summary>
    public void AddTo(Dictionary<StatType, float> totals, ModifierType modifier)
    {
        foreach ((EquipmentType slot, EquipmentInstance piece) in equipment.EquippedItems)
        foreach ((StatType stat, ModifierType type, float value) in StatsOf(slot, piece))
            if (type == modifier)
                totals[stat] = totals.GetValueOrDefault(stat) + value;
    }

    /// <summary>The sum over all unlocked options of the worn pieces.</summary>
    public float Sum(Func<EquipmentSubOption, float> amount)
    {
        float sum = 0;
        foreach (EquipmentInstance piece in equipment.EquippedItems.Values)
        foreach (EquipmentSubOption option in piece.Data.subOptions)
            if (piece.IsSubOptionUnlocked(option))
                sum += amount(option);
        return sum;
    }

    /// <summary>What a piece gives in its slot: its own stats, raised by the slot, and its unlocked options.</summary>
    IEnumerable<(StatType Stat, ModifierType Modifier, float Value)> StatsOf(
        EquipmentType slot,
        EquipmentInstance piece
    )
    {
        float factor = equipment.GetSlotStatMultiplierForLevel(equipment.GetEquipmentSlotLevel(slot));
        foreach (EquipmentStat line in piece.Data.baseStats)
            yield return (line.statType, line.modifierType, factor * piece.FinalValue(line.value));
        foreach (EquipmentSubOption option in piece.Data.subOptions)
            if (option.applyStatModifier && piece.IsSubOptionUnlocked(option))
                yield return (option.statType, option.modifierType, option.value);
    }

    static void Add(AttributeSystem stats, StatType stat, ModifierType type, float value, object source) =>
        stats.AddActionModifier(stat, new(value, type, source, StatModifierLayer.Meta));
}
