using System.Globalization;

/// <summary>What a blessing does. Each has a class of its own; this one does nothing.</summary>
public class BlessBuff
{
    /// <summary>Each counts under its tag. A new blessing gets one of these tags, and with it grows what stands there.</summary>
    public List<ConditionData> possibleConditions = [];

    /// <summary>Begins its work for one hero. Null if nothing remains that must be ended later.</summary>
    public virtual IActiveBuffEffect? EnterEffect(Player player, BlessInstance instance) => null;

    public bool HasTag(BlessTag tag) => possibleConditions.Exists(condition => condition.possibleTag == tag);

    /// <summary>"10 / 16 / 24 / 35", with the value of that grade in the style.</summary>
    public static string FormatGradeValues(float[] values, int currentGrade, string styleTag) =>
        string.Join(" / ", values.Select((value, grade) => grade == currentGrade ? $"<{styleTag}>{Text(value)}</{styleTag}>" : Text(value)));

    static string Text(float value) => value.ToString(CultureInfo.InvariantCulture);
}
