/// <summary>The account, made if it was not there.</summary>
public sealed class BootstrapUserResponse
{
    public string uid = "";
    public bool created;
    public BootstrapUserProfile profile = new();
}
