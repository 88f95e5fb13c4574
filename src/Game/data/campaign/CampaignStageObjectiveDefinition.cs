/// <summary>What a stage asks for. Each objective that is met gives a star.</summary>
public sealed class CampaignStageObjectiveDefinition
{
    public CampaignStageObjectiveType type;

    /// <summary>Seconds or hits, as the type says.</summary>
    public int intValue;

    /// <summary>Shown when none of the texts below exists.</summary>
    public string customObjectiveId = "";

    /// <summary>The text that says what to do; by default the text of the type.</summary>
    public string localizedDescriptionKey = "";

    /// <summary>Shown as it is where no such text exists.</summary>
    public string displayTextOverride = "";
}
