using Engine;

/// <summary>What a blessing gives under one of its tags: the values of all grades, the present one large.</summary>
public sealed class TaggedTextGroup : Component
{
    public BlessTag tag;
    public required Text tagLocalizer,
        valueLocalizer;

    /// <summary>A value without a name of its own is called after the stat that grows, or after the tag.</summary>
    public static string NameOf(ConditionData condition) =>
        condition.tagDisplayName?.Name
        ?? (
            condition.behaviorType == EffectBehaviorType.ModifyStat
                ? $"stat.{condition.statToModify}"
                : BlessInfoPopup.NameOf(condition.possibleTag)
        );

    public void Show(ConditionData condition, int grade)
    {
        tagLocalizer.Show(NameOf(condition));
        string values =
            condition.highlightKeyPrefix is { } own ? own + "_"
            : condition.displayAsPercentage ? "blessing.percents_"
            : "blessing.values_";
        valueLocalizer.Show(values + grade, BlessInfoPopup.FormatValuesForUI(condition));
        Object.IsOn = true;
    }
}
