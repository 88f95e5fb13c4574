/*
 * Lists the equipment in the item database and gives the pressed piece to the account. Load sorts
 * the items once and prepares the texts of their cards; Write then narrows that list by search,
 * slot and rarity on each pass. The two filters are chosen before the list is drawn, so a new
 * choice already counts in the same pass. They and the search text stay in fields between passes.
 */
using System.Globalization;

/// <summary>Gives any piece of equipment there is, without a draw. The best of each slot come first.</summary>
public sealed class EquipmentPage : CheatPage
{
    const int ChipsInARow = 4;

    IReadOnlyList<Known> _all = [];
    string _search = "";
    EquipmentType? _slot;
    ItemRarity? _rarity;

    public override CheatCategory Category => CheatCategory.Equipment;

    /// <summary>
    /// Within a slot, rarity decides first, then tier, then the summed power of the sub-options;
    /// the item number settles ties, so the order is the same at each load. The effect text comes
    /// from the last sub-option that has a special effect and is unlocked at the item's base
    /// rarity, and is empty if there is none.
    /// </summary>
    public override void Load() =>
        _all = [
            .. DataManager
                .Instance.ItemDB.GetItemsByCategory(ItemCategory.Equipment)
                .OfType<EquipmentItem>()
                .OrderBy(static item => item.equipmentType)
                .ThenByDescending(static item => item.baseRarity)
                .ThenByDescending(static item => item.tier)
                .ThenByDescending(static item =>
                    item.subOptions.Sum(static option => option.combatPowerAllDamageEquivalent)
                )
                .ThenBy(static item => item.itemID)
                .Select(static item => new Known(
                    item,
                    EquipmentNames.Of(item),
                    WhatItDoes(item),
                    item.itemID.ToString(CultureInfo.InvariantCulture)
                )),
        ];

    public override void Write(CheatPanel panel)
    {
        panel.Note("cheat.equipment.about");
        _search = panel.Search(_search);
        if (_all.Count == 0)
        {
            panel.Note("cheat.equipment.none");
            return;
        }
        // The options come from the whole list, not from what the filters leave, so choosing one
        // slot doesn't make the other slots or rarities disappear.
        _slot = Choose(panel, "cheat.equipment.slot", _all.Select(static one => one.Item.equipmentType), _slot);
        _rarity = Choose(panel, "cheat.equipment.rarity", _all.Select(static one => one.Item.baseRarity), _rarity);
        panel.Across(1);
        bool hasAny = false;
        foreach (Known one in _all)
        {
            if (!IsWanted(one))
                continue;
            hasAny = true;
            if (
                panel.Card(
                    one.Item.itemIcon,
                    "cheat.equipment.piece",
                    one.Name,
                    one.Does,
                    one.Item.equipmentType,
                    one.Item.baseRarity,
                    one.Item.tier,
                    one.Number
                )
            )
                AcquireEquipmentForCheat(one);
        }
        if (!hasAny)
            panel.Note("cheat.nothing_found");
    }

    /// <summary>
    /// A null filter lets everything through. The set filters and the search must all agree; the
    /// search looks at the name, the item number and the name of the slot.
    /// </summary>
    bool IsWanted(Known one) =>
        (_slot is null || _slot == one.Item.equipmentType)
        && (_rarity is null || _rarity == one.Item.baseRarity)
        && CheatManager.CheatSearchMatches(_search, one.Name, one.Number, $"{one.Item.equipmentType}");

    /// <summary>Lets one option be chosen, or all. A second press on the chosen one leads back to all.</summary>
    static T? Choose<T>(CheatPanel panel, string title, IEnumerable<T> options, T? chosen)
        where T : struct, Enum
    {
        panel.Group(title);
        panel.Across(ChipsInARow);
        // The result is kept apart from chosen, so that all chips of this pass are marked by the
        // same old choice.
        T? next = chosen;
        if (panel.Choice("cheat.all", chosen is null))
            next = null;
        // Distinct keeps the order of first appearance. Slots thus follow their sorting, while
        // rarities follow the list: if the first slot has rarities 3 and 1 and the second has 2,
        // the chips read 3, 1, 2.
        foreach (T option in options.Distinct())
        {
            bool isChosen = chosen?.Equals(option) == true;
            if (panel.Choice("cheat.name", isChosen, more: null, option))
                next = isChosen ? null : option;
        }
        return next;
    }

    /// <summary>What sets it apart from others of its rarity.</summary>
    static string WhatItDoes(EquipmentItem item) =>
        item.subOptions.LastOrDefault(option =>
            option.unlockRarity <= item.baseRarity && option.specialEffectType != EquipmentSpecialEffectType.None
        )
            is { } effect
            ? EquipmentSubOptionLocalizationUtil.GetDisplayText(effect)
            : "";

    static void AcquireEquipmentForCheat(Known one)
    {
        // The grant is handed over as a function, so Give receives the work itself along with the
        // name and count to report.
        CheatGifts.Give(one.Name, 1, async () =>
            CheatGifts.Of(await EquipmentManager.Instance.AddEquipmentAsync(one.Item))
        );
    }

    sealed record Known(EquipmentItem Item, string Name, string Does, string Number);
}
