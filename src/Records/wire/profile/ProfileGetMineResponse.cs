/// <summary>The player's own profile.</summary>
public sealed class ProfileGetMineResponse
{
    public bool ok;

    /// <summary>Null when the answer doesn't say.</summary>
    public ProfileMineDto? profile;
}
