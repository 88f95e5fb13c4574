/// <summary>The player's own profile.</summary>
public sealed class ProfileGetMineResponse
{
    public bool ok;

    /// <summary>Null when it isn't told.</summary>
    public ProfileMineDto? profile;
}
