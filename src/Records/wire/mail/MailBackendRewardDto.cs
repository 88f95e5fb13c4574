/// <summary>Something that a mail holds.</summary>
public sealed class MailBackendRewardDto
{
    public string type = "";
    public string id = "";
    public int count;
}
