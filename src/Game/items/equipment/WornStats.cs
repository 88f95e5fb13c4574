using System.Runtime.CompilerServices;

/// <summary>Adds the worn pieces and their slots to the stats of a hero.</summary>
public sealed class WornStats(EquipmentManager equipment)
{
    const string Start = "Equipment:";

    /// <summary>The source of the bonuses that all four slots give together.</summary>
    public static readonly object SlotResonanceSource = new();

    // Each hero's stats lose exactly what they were given, however many heroes there are.
    readonly ConditionalWeakTable<AttributeSystem, List<string>> _given = [];

    public static bool IsSource(object? source) =>
        source == SlotResonanceSource || (source is string text && text.StartsWith(Start, StringComparison.Ordinal));

    public void GiveTo(AttributeSystem stats)
    {
        // Asked first, because it may load the pieces from the save, and loading them comes here again.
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
                float more = equipment.GetSlotStatMultiplierForLevel(equipment.GetEquipmentSlotLevel(slot));
                foreach (EquipmentStat line in piece.Data.baseStats)
                    Add(stats, line.statType, line.modifierType, more * piece.FinalValue(line.value), source);
                foreach (EquipmentSubOption option in piece.Data.subOptions)
                    if (option.applyStatModifier && piece.IsSubOptionUnlocked(option))
                        Add(stats, option.statType, option.modifierType, option.value, source);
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

    /// <summary>Adds all stats that change in the same way: by plain amounts, or by percents.</summary>
    public void AddTo(Dictionary<StatType, float> totals, ModifierType modifier)
    {
        foreach ((EquipmentType slot, EquipmentInstance piece) in equipment.EquippedItems)
        {
            float more = equipment.GetSlotStatMultiplierForLevel(equipment.GetEquipmentSlotLevel(slot));
            foreach (EquipmentStat line in piece.Data.baseStats)
                if (line.modifierType == modifier)
                    Add(line.statType, more * piece.FinalValue(line.value));
            foreach (EquipmentSubOption option in piece.Data.subOptions)
                if (option.applyStatModifier && option.modifierType == modifier && piece.IsSubOptionUnlocked(option))
                    Add(option.statType, option.value);
        }

        void Add(StatType stat, float amount) => totals[stat] = totals.GetValueOrDefault(stat) + amount;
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

    static void Add(AttributeSystem stats, StatType stat, ModifierType type, float value, object source) =>
        stats.AddActionModifier(stat, new(value, type, source, StatModifierLayer.Meta));
}
