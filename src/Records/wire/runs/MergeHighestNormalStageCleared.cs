/// <summary>How far the player has come, as the device knows it.</summary>
public sealed class MergeHighestNormalStageClearedRequest
{
    public int highestNormalStageCleared;

    /// <summary>For developers: the number replaces the server's, even when it is lower.</summary>
    public bool devCheatSetAuthority;
}

public sealed class MergeHighestNormalStageClearedResponse
{
    public bool ok;
    public int highestNormalStageCleared;
    public string etag = "";
    public CampaignProgressData? campaignProgress;
}
