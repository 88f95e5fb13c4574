/// <summary>Who the server thinks the player is.</summary>
public sealed class BootstrapUserProfile
{
    public string uid = "";
    public string provider = "";
    public bool isAnonymous;
    public string email = "";
    public string displayName = "";
    public BootstrapUserOps ops = new();
}
