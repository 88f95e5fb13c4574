/// <summary>What a stage asks for. Each objective that is met gives a star.</summary>
public sealed class CampaignStageObjectiveDefinition
{
    public CampaignStageObjectiveType type;

    /// <summary>Seconds or hits, as the type says.</summary>
    public int intValue;

    /// <summary>Shown when nothing else says what to do.</summary>
    public string customObjectiveId = "";

    /// <summary>Its words in each language come first; left out, those of the type.</summary>
    public string localizedDescriptionKey = "";

    /// <summary>Shown as it is where there are no such words.</summary>
    public string displayTextOverride = "";
}
