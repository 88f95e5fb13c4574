/// <summary>Which news this device wants to hear.</summary>
public sealed class MailUpdateAudienceRequest
{
    public List<string> topics = [];
    public string appVersion = "";
}

public sealed class MailUpdateAudienceResponse
{
    public bool ok;
    public List<string> topics = [];
}
