/// <summary>What a blessing does.</summary>
public partial class BlessBuff
{
    /// <summary>One for each tag under which it counts.</summary>
    public List<ConditionData> possibleConditions = [];
}
