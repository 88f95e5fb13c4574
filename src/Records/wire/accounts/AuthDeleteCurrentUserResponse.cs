/// <summary>What is gone of a deleted account.</summary>
public sealed class AuthDeleteCurrentUserResponse
{
    public bool ok;
    public string uid = "";
    public bool deletedUserDoc;
    public bool deletedAuthUser;
}
