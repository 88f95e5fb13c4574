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

    /// <summary>A piece that is only tried on.</summary>
    EquipmentInstance? _tried;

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
                given.Add(SourceOf(piece));
                Add(stats, slot, piece);
            }
            stats.RemoveAllModifiersFromSource(SlotResonanceSource, emitDirty: false);
            int lowest = equipment.GetMinEquipmentSlotLevel();
            AddBonuses(stats, level => level <= lowest, SlotResonanceSource);
        }
        finally
        {
            stats.EndBatchUpdate();
        }
    }

    /// <summary>By how much a hero's power would change with another piece, in place of the one he wears.</summary>
    public int GainOf(AttributeSystem stats, EquipmentInstance piece)
    {
        EquipmentType slot = piece.Data.equipmentType;
        EquipmentInstance? worn = equipment.EquippedItems.GetValueOrDefault(slot);
        int gain = CombatPowerSnapshots.GainOf(stats, SourceOf(piece), () =>
        {
            _tried = piece;
            if (worn is not null)
                stats.RemoveAllModifiersFromSource(SourceOf(worn), emitDirty: false);
            Add(stats, slot, piece);
        });
        _tried = null;
        if (worn is not null)
            Add(stats, slot, worn);
        return gain;
    }

    /// <summary>By how much a hero's power would rise if a slot had one more level.</summary>
    public int GainOfLevel(AttributeSystem stats, EquipmentType slot)
    {
        const string Source = Start + "next level";
        int lowest = equipment.GetMinEquipmentSlotLevel(),
            next = Enum.GetValues<EquipmentType>()
                .Min(one => equipment.GetEquipmentSlotLevel(one) + (one == slot ? 1 : 0));
        return CombatPowerSnapshots.GainOf(stats, Source, () =>
        {
            if (equipment.EquippedItems.GetValueOrDefault(slot) is { } piece)
                foreach (EquipmentStat line in piece.Data.baseStats)
                {
                    float more = equipment.SlotStatBonusPerLevel * piece.FinalValue(line.value);
                    Add(stats, line.statType, line.modifierType, more, Source);
                }
            AddBonuses(stats, level => level > lowest && level <= next, Source);
        });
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
        IEnumerable<EquipmentInstance> worn = equipment.EquippedItems.Values;
        if (_tried is { } tried)
            worn = worn.Where(piece => piece.Data.equipmentType != tried.Data.equipmentType).Append(tried);
        foreach (EquipmentInstance piece in worn)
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

    /// <summary>Adds what all slots give together at those levels.</summary>
    void AddBonuses(AttributeSystem stats, Predicate<int> levels, object source)
    {
        foreach (EquipmentSlotSetBonusRow row in equipment.slotSetBonusConfig.rows)
            if (levels(row.minLevelAllSlots))
                foreach (EquipmentSlotSetBonusEffect effect in row.effects)
                    Add(stats, effect.statType, effect.modifierType, effect.value, source);
    }

    void Add(AttributeSystem stats, EquipmentType slot, EquipmentInstance piece)
    {
        foreach ((StatType stat, ModifierType modifier, float value) in StatsOf(slot, piece))
            Add(stats, stat, modifier, value, SourceOf(piece));
    }

    static string SourceOf(EquipmentInstance piece) => Start + piece.InstanceID;

    static void Add(AttributeSystem stats, StatType stat, ModifierType type, float value, object source) =>
        stats.AddActionModifier(stat, new(value, type, source, StatModifierLayer.Meta));
}
