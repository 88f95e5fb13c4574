using System.Numerics;

/// <summary>What one stage has of its own in the campaign. Most stages need none.</summary>
public sealed class CampaignStageNodeDefinition
{
    public required int stageIndex;
    public string displayNameOverride = "";

    /// <summary>On the world map.</summary>
    public Vector2 worldMapAnchor;
    public bool hasWorldMapAnchor;
    public int recommendedCombatPowerOverride;

    /// <summary>Counts when above 0.</summary>
    public float sweepCombatPowerRatioOverride;
    public List<CampaignStageObjectiveDefinition> objectives = [];
}
