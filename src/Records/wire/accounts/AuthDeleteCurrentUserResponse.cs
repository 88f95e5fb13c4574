/// <summary>What was deleted with an account.</summary>
public sealed class AuthDeleteCurrentUserResponse
{
    public bool ok;
    public string uid = "";
    public bool deletedUserDoc;
    public bool deletedAuthUser;
}
