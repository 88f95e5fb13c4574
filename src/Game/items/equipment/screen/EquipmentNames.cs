/*
 * Turns rarities, items and stats into the words and colours that equipment screens show. Nothing
 * is cached here: each call looks its text up anew, and the only field is a fixed colour table.
 * RarityOf builds on OfRarity, while OfStat first tries the key from KeyOf and then one made from
 * the stat's enum name.
 */
using System.Collections.Immutable;
using Engine;

/// <summary>The names and colours by which screens show equipment.</summary>
public static class EquipmentNames
{
    /// <summary>By rarity, from common on.</summary>
    static readonly ImmutableArray<Color> _rarityColors =
    [
        new(1, 1, 1),
        new(0, 1, 0),
        new(0, 0, 1),
        new(0.8f, 0.4f, 1),
        new(1, 0.6f, 0),
        new(1, 0.2f, 0.2f),
    ];

    /// <summary>
    /// The enum's number is the index, so a rarity outside 0 to 5 throws.
    /// </summary>
    public static Color ColorOf(ItemRarity rarity) => _rarityColors[(int)rarity];

    /// <summary>
    /// The member's name is part of the key, so renaming Rare would also change "rarity.Rare".
    /// </summary>
    public static string OfRarity(ItemRarity rarity) =>
        UiLocalizationHelper.LocOrFallback($"rarity.{rarity}", $"{rarity}");

    /// <summary>
    /// "Legendary +2", or "Epic, S-rank". Nothing is added for a piece that was never enhanced: a "+0" would seem to
    /// deny the level of its slot.
    /// </summary>
    public static string RarityOf(EquipmentInstance piece)
    {
        string rarity = OfRarity(piece.CurrentRarity);
        // Wrapped before the level is added, so the level stands after the S-rank wording.
        if (piece.Data.isSRank)
            rarity = Game.Of<Texts>().Format("rarity.s_rank", rarity);
        return piece.EnhancementLevel > 0 ? $"{rarity} +{piece.EnhancementLevel}" : rarity;
    }

    public static string Of(Item item) => UiLocalizationHelper.Read(item.localizedName) ?? item.Name;

    /// <summary>
    /// NormalMonsterDamage has no key in KeyOf, so it ends at "stat.NormalMonsterDamage", whatever
    /// the modifier.
    /// </summary>
    public static string OfStat(StatType stat, ModifierType modifier) =>
        UiLocalizationHelper.Find(KeyOf(stat, modifier))
        ?? UiLocalizationHelper.LocOrFallback($"stat.{stat}", $"{stat}");

    static string? KeyOf(StatType stat, ModifierType modifier)
    {
        bool isPercent = modifier == ModifierType.Percent;
        // Both speeds share one key, so their lines read alike.
        return stat switch
        {
            StatType.Hp => isPercent ? "UI_Stat_MaxHPP" : "UI_Stat_MaxHP",
            StatType.DefenceRate => isPercent ? "UI_Stat_BlockChanceP" : "UI_Stat_BlockChance",
            StatType.Attack => isPercent ? "UI_Stat_AttackPowerP" : "UI_Stat_AttackPower",
            StatType.MoveSpeed or StatType.AttackSpeed => "UI_Stat_ActionSpeed_Name",
            StatType.CriticalRate => isPercent ? "UI_Stat_CriticalP" : "UI_Stat_Critical",
            StatType.CriticalDamage => isPercent ? "UI_Stat_CriticalDamageP" : "UI_Stat_CriticalDamage",
            StatType.AllDamage => "UI_Stat_DamageP",
            StatType.BossDamage => "UI_Stat_BossMonsterDmg_Name",
            _ => null,
        };
    }
}
