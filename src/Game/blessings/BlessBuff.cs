using System.Globalization;
using System.Reflection;

/// <summary>What a blessing does. Each kind has a subclass; this base class does nothing.</summary>
public class BlessBuff : IChecked
{
    const int Grades = BlessInstance.HighestGrade + 1;

    /// <summary>
    /// What the blessing gives, listed by tag. A new blessing is active under one of these tags, and lines on the board
    /// raise the values of that tag.
    /// </summary>
    public List<ConditionData> possibleConditions = [];

    /// <summary>What players read of it. Resonance stones have conditions without values.</summary>
    public IEnumerable<ConditionData> Told =>
        possibleConditions.Where(static condition =>
            condition is { displayType: ConditionDisplayType.GradeHighlighted, valuesByGrade.Length: > 0 }
        );

    /// <summary>Starts the effect for a hero. Null if there is nothing to end later.</summary>
    public virtual IActiveBuffEffect? EnterEffect(Player player, BlessInstance instance) => null;

    public bool HasTag(BlessTag tag) => possibleConditions.Exists(condition => condition.possibleTag == tag);

    public virtual void Check(ContentCheck check)
    {
        foreach (ConditionData condition in possibleConditions)
            if (condition.valuesByGrade.Length is not (0 or Grades))
                check.Mistake(
                    $"expected {Grades} values for {condition.possibleTag}, one for each grade",
                    nameof(possibleConditions)
                );
        foreach (FieldInfo field in GetType().GetFields())
        {
            object? value = field.GetValue(this);
            foreach (AttackData attack in AttacksIn(value))
                CheckAttack(check, field.Name, attack);
            if (value is AttacksByGrade byGrade)
                CheckGrades(check, field.Name, byGrade);
        }
    }

    /// <summary>Text such as "10 / 16 / 24 / 35", with the value of the current grade in the given style.</summary>
    public static string FormatGradeValues(float[] values, int currentGrade, string styleTag) =>
        string.Join(
            " / ",
            values.Select(
                (value, grade) => grade == currentGrade ? $"<{styleTag}>{Text(value)}</{styleTag}>" : Text(value)
            )
        );

    /// <summary>
    /// Blessings react to the hero's normal attacks and skills. If their own attacks counted as such, they would set
    /// themselves off for ever.
    /// </summary>
    static void CheckAttack(ContentCheck check, string field, AttackData attack)
    {
        if (attack.isNormalAttack || attack.isSkillAttack)
            check.Mistake(
                $"{attack.Name} is an attack of a blessing, so it can't be a normal or a skill attack",
                field
            );
    }

    void CheckGrades(ContentCheck check, string field, AttacksByGrade byGrade)
    {
        if (byGrade.attacks.Length != Grades)
            check.Mistake($"expected {Grades} attacks for {byGrade.tag}, one for each grade", field);
        // New blessings get their tags from the conditions alone.
        if (!HasTag(byGrade.tag))
            check.Mistake($"{byGrade.tag} picks an attack, but has no condition, so no blessing ever gets it", field);
    }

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
