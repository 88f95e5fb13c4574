/// <summary>What a stage asks for. Each objective that is met gives a star.</summary>
public sealed class CampaignStageObjectiveDefinition
{
    public CampaignStageObjectiveType type;

    /// <summary>Seconds or hits, as the type says.</summary>
    public int intValue;
    public string customObjectiveId = "";
    public string localizedDescriptionKey = "";
    public string displayTextOverride = "";
}
