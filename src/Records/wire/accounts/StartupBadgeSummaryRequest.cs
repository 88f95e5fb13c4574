/// <summary>Which mails are meant for this device.</summary>
public sealed class StartupBadgeSummaryRequest
{
    /// <summary>Push topics of the device that mails are sent to.</summary>
    public List<string> topics = [];
    public string appVersion = "";
}
