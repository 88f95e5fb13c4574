/// <summary>
/// Chooses another picture and another frame. A part that stays isn't sent at all, so there is a request for each case.
/// </summary>
public sealed class ProfileUpdateAvatarBothRequest
{
    public string avatarId = "";
    public string frameId = "";
}

public sealed class ProfileUpdateAvatarOnlyRequest
{
    public string avatarId = "";
}

public sealed class ProfileUpdateAvatarFrameOnlyRequest
{
    public string frameId = "";
}

public sealed class ProfileUpdateAvatarResponse
{
    public bool ok;

    /// <summary>Null when the answer doesn't say.</summary>
    public ProfileMineDto? profile;
    public bool changed;
    public bool leaderboardSnapshotPatched;
}
