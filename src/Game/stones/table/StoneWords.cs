using Engine;
using System.Collections.Frozen;

/// <summary>How the table names and writes what stones give. Defence is kept in points here, and as a fraction on equipment.</summary>
public static class StoneWords
{
    const float RelativeTolerance = 0.000001f;

    /// <summary>The key, whether a part of the whole has one of its own, and what stands in for a missing text.</summary>
    static readonly FrozenDictionary<StatType, (string Key, bool HasPercent, string Fallback)> _stats = new Dictionary<StatType, (string, bool, string)>
    {
        [StatType.Hp] = ("UI_Stat_MaxHP", true, "최대 체력"), [StatType.DefenceRate] = ("UI_Stat_BlockChance", true, "방어율"), [StatType.Attack] = ("UI_Stat_AttackPower", true, "공격력"),
        [StatType.MoveSpeed] = ("UI_Stat_ActionSpeed", true, "행동 속도"), [StatType.AttackSpeed] = ("UI_Stat_ActionSpeed", true, "행동 속도"),
        [StatType.CriticalRate] = ("UI_Stat_Critical", true, "치명타 확률"), [StatType.CriticalDamage] = ("UI_Stat_CriticalDamage", true, "치명타 피해"),
        [StatType.Cooldown] = ("UI_Stat_CooldownSec", false, "쿨타임"), [StatType.ChargeTime] = ("UI_Stat_ChargeSpeed", true, "충전 속도"), [StatType.AllDamage] = ("UI_Stat_DamageP", false, "피해"),
        [StatType.BossDamage] = ("UI_Stat_BossMonsterDamage", true, "보스 몬스터 피해"), [StatType.NormalMonsterDamage] = ("UI_Stat_NormalMonsterDamage", true, "일반 몬스터 피해"),
        [StatType.SkillDamage] = ("UI_Stat_SkillDamage", true, "스킬 피해"), [StatType.NormalAttackDamage] = ("UI_Stat_BasicAttackDamage", true, "기본 공격 피해"),
    }.ToFrozenDictionary();

    public static string Of(StoneItem? item) => item is null ? "" : UiLocalizationHelper.Read(item.localizedName) ?? item.Name;

    public static string NameOf(StatType stat, ModifierType modifier) =>
        _stats.TryGetValue(stat, out (string Key, bool HasPercent, string Fallback) known) ? UiLocalizationHelper.LocOrFallback(known.Key + (known.HasPercent && modifier == ModifierType.Percent ? "P" : ""), known.Fallback) : $"{stat}";

    /// <summary>Of some options it is a whole sentence.</summary>
    public static string NameOf(StoneSubOption option)
    {
        if (StoneSubOptionPool.IsInvincibilityOnHitChanceOption(option.optionKey)) return Chance("UI_Stat_InvincibilityOnHit_Chance_Info", "{0}% 확률로 피격 시 무적 시간 +1초");
        if (StoneSubOptionPool.IsExtraGoldOnGainChanceOption(option.optionKey)) return Chance("UI_Stat_ExtraGoldOnGain_Chance_Info", "{0}% 확률로 골드 획득 시 추가 골드 +1");
        return StoneSubOptionPool.IsKarmaGainPercentOption(option.optionKey) ? UiLocalizationHelper.LocOrFallback("UI_Stat_KarmaGainP", "카르마 획득량(%)") : NameOf(option.statType, option.modifierType);

        string Chance(string key, string fallback) => UiLocalizationHelper.OxLocFormatOrFallback(key, fallback, (int)MathF.Round(Math.Max(0, option.value) * 100));
    }

    /// <summary>What a stone gives by itself: "+5.5%".</summary>
    public static string AmountOf(EquipmentStat stat)
    {
        float shown = Shown(stat.statType, stat.modifierType, stat.value);
        return (shown < 0 ? "-" : "+") + Plain(MathF.Abs(shown)) + (IsPercent(stat.statType, stat.modifierType) ? "%" : "");
    }

    /// <summary>What it has rolled. Time that is saved in charging reads as speed that is won.</summary>
    public static string AmountOf(StoneSubOption option)
    {
        float shown = Shown(option.statType, option.modifierType, option.value);
        if (option is { statType: StatType.DefenceRate, modifierType: ModifierType.Const } or { statType: StatType.ChargeTime, modifierType: ModifierType.Percent }) shown = MathF.Abs(shown);
        return (shown < 0 ? "" : "+") + Plain(shown) + (IsPercent(option.statType, option.modifierType) ? "%" : "");
    }

    static float Shown(StatType stat, ModifierType modifier, float value) =>
        (stat, modifier) == (StatType.DefenceRate, ModifierType.Const) ? value : EquipmentSlotStatPreviewUtil.GetDisplayValue(value, stat, modifier);

    static bool IsPercent(StatType stat, ModifierType modifier) => EquipmentSlotStatPreviewUtil.IsPercentStyleStat(stat, modifier) || stat is StatType.ChargeTime or StatType.Cooldown;

    static string Plain(float value)
    {
        float whole = MathF.Round(value);
        return (MathF.Abs(value - whole) <= RelativeTolerance * MathF.Abs(value) ? whole : value).ToString("0.#", Texts.Writing);
    }
}
