/// <summary>Which mails are meant for this device.</summary>
public sealed class StartupBadgeSummaryRequest
{
    /// <summary>Push topics of the device that mails are sent to.</summary>
    public List<string> topics = [];
    public string appVersion = "";
}

/// <summary>What waits for the player in the camp.</summary>
public sealed class StartupBadgeSummaryResponse
{
    public bool ok;
    public bool mailHasClaimable;

    /// <summary>In milliseconds since 1970.</summary>
    public long generatedAt;
}
