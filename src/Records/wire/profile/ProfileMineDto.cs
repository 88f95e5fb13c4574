/// <summary>The player as others see him.</summary>
public sealed class ProfileMineDto
{
    public string uid = "";
    public string displayName = "";
    public string displayNameNormalized = "";
    public string avatarId = "";
    public string frameId = "";
    public long profileUpdatedAt;
    public int displayNameChangeCount;
    /// <summary>
    /// Starts as an empty list, so a new profile can be searched for a frame without a check for
    /// null.
    /// </summary>
    public List<string> ownedProfileFrameIds = [];
}
