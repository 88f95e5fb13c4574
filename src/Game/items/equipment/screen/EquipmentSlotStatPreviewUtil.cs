using System.Globalization;
using Engine;

/// <summary>Writes what a piece, a slot or a stone adds to a stat, in the same way on all screens.</summary>
public static class EquipmentSlotStatPreviewUtil
{
    /// <summary>
    /// A value in single precision may lie a hair below a whole number, but 106 must not read as 105.
    /// </summary>
    const double Tolerance = 0.001,
        RelativeTolerance = 0.0000002;

    /// <summary>A smaller raise may not show in a single decimal.</summary>
    const float LeastTenth = 0.0999f;

    public static bool IsPercentStyleStat(StatType statType, ModifierType modifierType) =>
        modifierType == ModifierType.Percent
        || statType == StatType.CriticalRate
        || ShouldMultiplyConstPercentDisplay(statType, modifierType);

    /// <summary>Whether the stat is kept as a fraction. The critical rate isn't: it counts from 0 to 100.</summary>
    public static bool ShouldMultiplyConstPercentDisplay(StatType statType, ModifierType modifierType) =>
        modifierType == ModifierType.Const
        && statType
            is StatType.DefenceRate
                or StatType.CriticalDamage
                or StatType.AllDamage
                or StatType.BossDamage
                or StatType.NormalMonsterDamage
                or StatType.SkillDamage
                or StatType.NormalAttackDamage
                or StatType.MoveSpeed
                or StatType.AttackSpeed;

    public static float GetDisplayValue(float value, StatType statType, ModifierType modifierType) =>
        modifierType == ModifierType.Percent || ShouldMultiplyConstPercentDisplay(statType, modifierType)
            ? value * 100
            : value;

    /// <param name="baseAfterRarityEnhance">The value of the piece by itself, without its slot.</param>
    public static string FormatAmplifiedValue(
        float baseAfterRarityEnhance,
        int slotLevel,
        float slotBonusPerLevel,
        StatType statType,
        ModifierType modifierType
    )
    {
        float value = GetDisplayValue(
            (slotLevel * slotBonusPerLevel + 1) * baseAfterRarityEnhance,
            statType,
            modifierType
        );
        return IsPercentStyleStat(statType, modifierType) ? Percent(value) : Whole(value);
    }

    /// <summary>
    /// The values before and after a raise of the slot: "+102" and "+104". Where whole numbers could hide the
    /// difference, all levels of the line have a decimal more: "+14.8" and "+15.1".
    /// </summary>
    public static (string Now, string Next) FormatRaise(
        float baseAfterRarityEnhance,
        int level,
        int next,
        float slotBonusPerLevel,
        StatType statType,
        ModifierType modifierType
    )
    {
        bool isPercent = IsPercentStyleStat(statType, modifierType);
        float step = Math.Abs(GetDisplayValue(baseAfterRarityEnhance * slotBonusPerLevel, statType, modifierType));
        // Percentages have one decimal anyway, other values none.
        bool isSeenAsUsual = step >= (isPercent ? LeastTenth : 1);
        int decimals = step < LeastTenth ? 2 : 1;
        return (Write(level), Write(next));

        string Write(int at)
        {
            if (isSeenAsUsual)
                return FormatSignedPreview(
                    FormatAmplifiedValue(baseAfterRarityEnhance, at, slotBonusPerLevel, statType, modifierType)
                );
            float value = GetDisplayValue(
                (at * slotBonusPerLevel + 1) * baseAfterRarityEnhance,
                statType,
                modifierType
            );
            // Cut like whole numbers, or a piece of +11 would have +12.0 here.
            double shown = isPercent ? value : Cut(value * Math.Pow(10, decimals)) / Math.Pow(10, decimals);
            return FormatSignedPreview(
                shown.ToString($"F{decimals}", Texts.Writing) + (isPercent ? Texts.Percent : "")
            );
        }
    }

    public static string FormatSignedPreview(string formatted) =>
        formatted is "" or "-" ? "-"
        : formatted[0] is '+' or '-' ? formatted
        : "+" + formatted;

    /// <summary>Writes a stored value: "+106", "-5.0%".</summary>
    public static string FormatSigned(float value, StatType statType, ModifierType modifierType) =>
        (value < 0 ? "-" : "+") + FormatSize(value, statType, modifierType);

    /// <summary>
    /// The difference between two lines as they are written, so that 3 beside 1 is always 2 more. Empty when both read
    /// the same.
    /// </summary>
    public static string FormatDifference(float value, float other, StatType statType, ModifierType modifierType)
    {
        bool isPercent = IsPercentStyleStat(statType, modifierType);
        double difference = Math.Abs(Read(value) - Read(other));
        return difference < Tolerance ? ""
            : isPercent ? Percent((float)difference)
            : Whole(difference);

        double Read(float one)
        {
            float shown = GetDisplayValue(one, statType, modifierType);
            return isPercent ? Math.Round(shown, 1, MidpointRounding.AwayFromZero) : Cut(shown);
        }
    }

    static string FormatSize(float value, StatType statType, ModifierType modifierType)
    {
        float shown = Math.Abs(GetDisplayValue(value, statType, modifierType));
        return IsPercentStyleStat(statType, modifierType) ? Percent(shown) : Whole(shown);
    }

    static string Percent(float value) => string.Create(Texts.Writing, $"{value:F1}{Texts.Percent}");

    static string Whole(double value) => Cut(value).ToString("0", CultureInfo.InvariantCulture);

    static double Cut(double value) => Math.Floor(value + Tolerance + Math.Abs(value) * RelativeTolerance);
}
