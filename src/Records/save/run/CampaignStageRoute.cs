/// <summary>The address of one stage of the campaign.</summary>
public sealed class CampaignStageRoute
{
    public string chapterId = "";
    public CampaignDifficulty difficulty;
    public int stageIndex;

    public bool IsValid => !string.IsNullOrWhiteSpace(chapterId) && stageIndex >= 0;

    /// <summary>Each owner keeps a copy of its own, since a route can be changed.</summary>
    public CampaignStageRoute Copy() =>
        new()
        {
            chapterId = chapterId,
            difficulty = difficulty,
            stageIndex = stageIndex,
        };

    public bool IsSame(CampaignStageRoute? other) =>
        other is not null
        && chapterId == other.chapterId
        && difficulty == other.difficulty
        && stageIndex == other.stageIndex;
}
