/// <summary>Gives the player another name.</summary>
public sealed class ProfileUpdateDisplayNameRequest
{
    public string displayName = "";
}

public sealed class ProfileUpdateDisplayNameResponse
{
    public bool ok;

    /// <summary>Null when the answer doesn't say.</summary>
    public ProfileMineDto? profile;
    public bool changed;
    public bool leaderboardSnapshotPatched;
    public int starGemCharged;
}
