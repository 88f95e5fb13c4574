/*
 * Expands each equipment record into a chain of items, one for each growth step from the record's
 * first rarity upwards. `All` orders the records by slot and then line, and hands each to `Make`
 * with the shared growth steps and options. `Make` links every item to the next step through
 * `nextTierItem`, which `EquipmentMergeManager` follows to find what a merge yields. The sequence
 * is lazy, so going through it again runs `Make` again.
 */
using Engine;

/// <summary>A piece of equipment in all its steps: how it looks, and what it gives at the first step.</summary>
[Folder(Folder, Many = true)]
public sealed class EquipmentPieces : EquipmentLine
{
    public required TextRecord localizedName;
    public required Picture itemIcon;
    /// <summary>
    /// Values before scaling: `Make` multiplies them by the factor of each step, so 10 becomes 15
    /// at a factor of 1.5. It writes them to new objects, because scaling these in place would
    /// carry one step's factor into the next.
    /// </summary>
    public required List<EquipmentStat> baseStats;

    /// <summary>The effect that only this piece has.</summary>
    public required EquipmentSubOption effect;

    /// <summary>One item for each step of each piece.</summary>
    public static IEnumerable<Item> All(Content content) =>
        content
            .All<EquipmentPieces>()
            .OrderBy(static piece => piece.slot)
            .ThenBy(static piece => piece.line)
            .SelectMany(piece =>
                piece.Make(
                    content.Get<EquipmentGrowth>(EquipmentGrowth.ResourceName),
                    content.Get<EquipmentOptions>(EquipmentOptions.ResourceName)
                )
            );

    /// <summary>
    /// Relies on `growth.steps` running from lowest to highest, as it doesn't sort them. The result
    /// has the same order, and is empty if no step reaches `firstRarity`.
    /// </summary>
    List<EquipmentItem> Make(EquipmentGrowth growth, EquipmentOptions options)
    {
        // The sort is stable, so the piece's own effect comes after shared options that unlock at
        // the same rarity.
        List<EquipmentSubOption> all =
        [
            .. options.subOptions.Append(effect).OrderBy(static option => option.unlockRarity),
        ];
        // Inserting at the front keeps the step made just before in first place, where
        // `FirstOrDefault` finds it. With steps A, B and C, C gets null and so can't be merged, B
        // gets C, and A gets B.
        List<EquipmentItem> made = [];
        // Each item names the next one, so the last is made first.
        foreach (EquipmentStep step in growth.steps.Where(step => step.rarity >= firstRarity).Reverse())
            made.Insert(
                0,
                EquipmentItem.Named(
                    $"{step.rarity}{Name}{new string('+', step.tier)}",
                    new()
                    {
                        itemID = new EquipmentKind(step.rarity, slot, step.tier, line).ItemId,
                        itemCategory = ItemCategory.Equipment,
                        localizedName = localizedName,
                        itemIcon = itemIcon,
                        displayRarity = step.rarity,
                        baseRarity = step.rarity,
                        equipmentType = slot,
                        tier = step.tier,
                        isSRank = IsSRank,
                        subOptions = all,
                        effect = effect,
                        nextTierItem = made.FirstOrDefault(),
                        baseStats =
                        [
                            .. baseStats.Select(stat => new EquipmentStat
                            {
                                statType = stat.statType,
                                modifierType = stat.modifierType,
                                value = stat.value * step.factor,
                            }),
                        ],
                    }
                )
            );
        return made;
    }
}
