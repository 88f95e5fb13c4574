using System.Globalization;
using System.Reflection;

/// <summary>What a blessing does. Each has a class of its own; this one does nothing.</summary>
public class BlessBuff : IChecked
{
    /// <summary>
    /// What the blessing gives under each tag. A new blessing gets one of these tags, and what stands there grows.
    /// </summary>
    public List<ConditionData> possibleConditions = [];

    /// <summary>Begins its work for one hero. Null if nothing remains that must be ended later.</summary>
    public virtual IActiveBuffEffect? EnterEffect(Player player, BlessInstance instance) => null;

    public bool HasTag(BlessTag tag) => possibleConditions.Exists(condition => condition.possibleTag == tag);

    public void Check(ContentCheck check)
    {
        const int Grades = BlessInstance.HighestGrade + 1;
        foreach (ConditionData condition in possibleConditions)
            if (condition.valuesByGrade.Length is not (0 or Grades))
                check.Mistake(
                    $"expected {Grades} values for {condition.possibleTag}, one for each grade",
                    nameof(possibleConditions)
                );
        foreach (FieldInfo field in GetType().GetFields())
        {
            object? value = field.GetValue(this);
            // Blessings answer to the hero's own blows, and would answer to themselves for ever.
            foreach (AttackData attack in AttacksIn(value))
                if (attack.isNormalAttack || attack.isSkillAttack)
                    check.Mistake(
                        $"{attack.Name} is an attack of a blessing, so it can't be a normal or a skill attack",
                        field.Name
                    );
            if (value is not AttacksByGrade { tag: var tag, attacks: var attacks })
                continue;
            if (attacks.Length != Grades)
                check.Mistake($"expected {Grades} attacks for {tag}, one for each grade", field.Name);
            // New blessings get their tags from the conditions alone.
            if (!HasTag(tag))
                check.Mistake($"{tag} picks an attack, but has no condition, so no blessing ever gets it", field.Name);
        }
    }

    /// <summary>"10 / 16 / 24 / 35", with the value of that grade in the style.</summary>
    public static string FormatGradeValues(float[] values, int currentGrade, string styleTag) =>
        string.Join(
            " / ",
            values.Select(
                (value, grade) => grade == currentGrade ? $"<{styleTag}>{Text(value)}</{styleTag}>" : Text(value)
            )
        );

    static AttackData[] AttacksIn(object? field) =>
        field switch
        {
            AttackData attack => [attack],
            AttackData[] attacks => attacks,
            AttacksByGrade { attacks: var attacks } => attacks,
            _ => [],
        };

    static string Text(float value) => value.ToString(CultureInfo.InvariantCulture);
}
