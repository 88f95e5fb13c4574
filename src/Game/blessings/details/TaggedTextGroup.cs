using Engine;

/// <summary>
/// Shows what a blessing gives for one of its tags: the values of all grades, with the present one enlarged.
/// </summary>
public sealed class TaggedTextGroup : Component
{
    const string Percents = "blessing.percents_";

    public BlessTag tag;
    public required Text tagLocalizer,
        valueLocalizer;

    /// <summary>
    /// The name of the value. Without one of its own, that is the name of the stat that it raises, or of the tag.
    /// </summary>
    public static string NameOf(ConditionData condition) =>
        condition.tagDisplayName?.Name
        ?? (
            condition.behaviorType == EffectBehaviorType.ModifyStat
                ? $"stat.{condition.statToModify}"
                : BlessInfoPopup.NameOf(condition.possibleTag)
        );

    public static bool IsInPercent(ConditionData condition) => ValuesOf(condition) == Percents;

    public void Show(ConditionData condition, int grade)
    {
        tagLocalizer.Show(NameOf(condition));
        valueLocalizer.Show(ValuesOf(condition) + grade, BlessInfoPopup.FormatValuesForUI(condition));
        Object.IsOn = true;
    }

    /// <summary>The text that shows the values, without the grade at its end.</summary>
    static string ValuesOf(ConditionData condition) =>
        condition.highlightKeyPrefix is { } own ? own + "_"
        : condition.displayAsPercentage ? Percents
        : "blessing.values_";
}
