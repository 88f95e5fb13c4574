/// <summary>What the server's operators have set for an account.</summary>
public sealed class BootstrapUserOps
{
    public string releaseChannel = "";
}
