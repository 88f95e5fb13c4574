/// <summary>The account moved on to the next release channel.</summary>
public sealed class OpsSetMyReleaseChannelResponse
{
    public bool ok;
    public string uid = "";
    public string releaseChannel = "";
    public string previous = "";
}
