/// <summary>How far the device thinks that the player came.</summary>
public sealed class MergeHighestNormalStageClearedRequest
{
    public int highestNormalStageCleared;

    /// <summary>For developers: it counts as told, also when it is lower.</summary>
    public bool devCheatSetAuthority;
}

public sealed class MergeHighestNormalStageClearedResponse
{
    public bool ok;
    public int highestNormalStageCleared;
    public string etag = "";
    public CampaignProgressData? campaignProgress;
}
