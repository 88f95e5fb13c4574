/// <summary>What one stage has of its own in the campaign. Most stages need none.</summary>
public sealed class CampaignStageNodeDefinition
{
    public required int stageIndex;
    public string displayNameOverride = "";

    /// <summary>Counts when above 0.</summary>
    public float sweepCombatPowerRatioOverride;
    public List<CampaignStageObjectiveDefinition> objectives = [];
}
