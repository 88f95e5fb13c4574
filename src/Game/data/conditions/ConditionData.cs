using Engine;

/// <summary>What a condition such as burning does to a character, and how blessings describe it.</summary>
public sealed class ConditionData
{
    public EffectBehaviorType behaviorType = EffectBehaviorType.ActiveAbility;

    /// <summary>In a blessing, the tag whose grade decides how strong the condition is.</summary>
    public BlessTag possibleTag;
    public StatusType statusTypeToApply;

    /// <summary>In seconds.</summary>
    public float duration;
    public Template? vfxPrefab;

    /// <summary>
    /// Whether <see cref="vfxPrefab"/> is seen for as long as the status lasts, and not just for a moment.
    /// </summary>
    public bool isLoopVfx;

    public StatType statToModify;
    public bool affectsBothActionSpeeds;
    public ModifierType modifierType;
    public float statValue;

    /// <summary>Seconds from one tick to the next.</summary>
    public float tickFrequency;

    /// <summary>Nothing reads it: a condition ticks for as long as it lasts.</summary>
    public int maxTicks;
    public AttackData? tickAttackData;

    public ConditionDisplayType displayType;
    public TextRecord? tagDisplayName;

    /// <summary>Followed by "_" and the grade, this is the key of the text that shows the value.</summary>
    public string? highlightKeyPrefix;
    public bool displayAsPercentage;

    /// <summary>What the value counts, where it is written without its name.</summary>
    public ConditionUnit unit;
    public float baseValue;

    /// <summary>One value for each grade of a blessing, the lowest first.</summary>
    public float[] valuesByGrade = [];

    /// <summary>Whether there is less of it while the blessing gets stronger, as of a wait or a loss.</summary>
    public bool IsBetterWhenLess => valuesByGrade is [var first, .., var last] && MathF.Abs(last) < MathF.Abs(first);

    /// <summary>Null for a grade without a value.</summary>
    public float? ValueAt(int grade) => grade >= 0 && grade < valuesByGrade.Length ? valuesByGrade[grade] : null;

    public float GetValueForActiveBlessingGrade(int grade)
    {
        if (valuesByGrade.Length == 0)
            return baseValue;
        int known = Math.Clamp(grade, 0, valuesByGrade.Length - 1);
        float value = valuesByGrade[known];
        // A list that begins with 0 has no value for the first grade, which then gets the base value.
        return known == 0 && value <= 0 && baseValue > 0 ? baseValue : value;
    }

    public float GetAdditiveDamageRateForBlessingGrade(int grade) =>
        valuesByGrade.Length == 0 ? 0 : valuesByGrade[Math.Clamp(grade, 0, valuesByGrade.Length - 1)];

    /// <summary>
    /// Converts a rate that would be added to the damage rate of an attack into the percent modifier with the same
    /// effect. An attack without damage of its own gains nothing.
    /// </summary>
    public static float ToPercentDamageModifierForAdditiveDamageRate(
        float attackDataDamageRate,
        float additiveDamageRate
    ) => attackDataDamageRate <= 0.000001f ? 0 : additiveDamageRate / attackDataDamageRate;
}

public enum EffectBehaviorType
{
    ModifyStat = 0,
    DamageOverTime = 1,
    HealOverTime = 2,
    ActiveAbility = 3,
}

public enum ConditionDisplayType
{
    GradeHighlighted = 0,
    StaticText = 1,
    DescriptionOnly = 2,
}

public enum ConditionUnit
{
    None = 0,
    Percent = 1,
    Seconds = 2,

    /// <summary>The side of a square, in cells.</summary>
    Square = 3,
}
