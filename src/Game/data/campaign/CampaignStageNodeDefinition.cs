/// <summary>What one stage does differently from the rest of its chapter. Most stages need no such record.</summary>
public sealed class CampaignStageNodeDefinition
{
    public required int stageIndex;
    public string displayNameOverride = "";

    /// <summary>Replaces the value of the chapter when it is above 0.</summary>
    public float sweepCombatPowerRatioOverride;
    public List<CampaignStageObjectiveDefinition> objectives = [];
}
