using System.Collections.Frozen;
using Engine;

/// <summary>
/// Writes the names and amounts of what stones give. Stones keep defence in points, while equipment keeps a fraction.
/// </summary>
public static class StoneWords
{
    /// <summary>The key of each stat's name, and whether it has another one for percents.</summary>
    static readonly FrozenDictionary<StatType, (string Key, bool HasPercent)> _stats = new Dictionary<
        StatType,
        (string, bool)
    >
    {
        [StatType.Hp] = ("UI_Stat_MaxHP", true),
        [StatType.DefenceRate] = ("UI_Stat_BlockChance", true),
        [StatType.Attack] = ("UI_Stat_AttackPower", true),
        [StatType.MoveSpeed] = ("UI_Stat_ActionSpeed", true),
        [StatType.AttackSpeed] = ("UI_Stat_ActionSpeed", true),
        [StatType.CriticalRate] = ("UI_Stat_Critical", true),
        [StatType.CriticalDamage] = ("UI_Stat_CriticalDamage", true),
        [StatType.Cooldown] = ("UI_Stat_CooldownSec", false),
        [StatType.ChargeTime] = ("UI_Stat_ChargeSpeed", true),
        [StatType.AllDamage] = ("UI_Stat_DamageP", false),
        [StatType.BossDamage] = ("UI_Stat_BossMonsterDamage", true),
        [StatType.NormalMonsterDamage] = ("UI_Stat_NormalMonsterDamage", true),
        [StatType.SkillDamage] = ("UI_Stat_SkillDamage", true),
        [StatType.NormalAttackDamage] = ("UI_Stat_BasicAttackDamage", true),
    }.ToFrozenDictionary();

    public static string Of(StoneItem item) => UiLocalizationHelper.Read(item.localizedName) ?? item.Name;

    public static string NameOf(StatType stat, ModifierType modifier) =>
        _stats.TryGetValue(stat, out (string Key, bool HasPercent) known)
            ? Game.Of<Texts>().Get(known.Key + (known.HasPercent && modifier == ModifierType.Percent ? "P" : ""))
            : $"{stat}";

    /// <summary>The name of some options is a whole sentence.</summary>
    public static string NameOf(StoneSubOption option) =>
        StoneSubOptionPool.EffectOf(option.optionKey) is { } effect
            ? Game.Of<Texts>().Format(effect.Text, (int)MathF.Round(Math.Max(0, option.value) * 100))
            : NameOf(option.statType, option.modifierType);

    /// <summary>What a stone gives by itself: "+5.5%".</summary>
    public static string AmountOf(EquipmentStat stat) =>
        Write(Shown(stat.statType, stat.modifierType, stat.value), IsPercent(stat.statType, stat.modifierType));

    /// <summary>
    /// The amount of a rolled option. Charge time is shown as charge speed, so what it takes off reads as a plus.
    /// </summary>
    public static string AmountOf(StoneSubOption option)
    {
        float shown = Shown(option.statType, option.modifierType, option.value);
        if (
            option
            is { statType: StatType.DefenceRate, modifierType: ModifierType.Const }
                or { statType: StatType.ChargeTime, modifierType: ModifierType.Percent }
        )
            shown = MathF.Abs(shown);
        return Write(shown, IsPercent(option.statType, option.modifierType));
    }

    static float Shown(StatType stat, ModifierType modifier, float value) =>
        (stat, modifier) == (StatType.DefenceRate, ModifierType.Const)
            ? value
            : EquipmentSlotStatPreviewUtil.GetDisplayValue(value, stat, modifier);

    static bool IsPercent(StatType stat, ModifierType modifier) =>
        EquipmentSlotStatPreviewUtil.IsPercentStyleStat(stat, modifier)
        || stat is StatType.ChargeTime or StatType.Cooldown;

    static string Write(float shown, bool isPercent) =>
        (shown < 0 ? "" : "+") + shown.ToString("0.#", Texts.Writing) + (isPercent ? Texts.Percent : "");
}
