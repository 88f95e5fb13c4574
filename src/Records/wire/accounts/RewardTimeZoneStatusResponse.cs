/// <summary>In which time zone daily rewards come, and whether it can be changed.</summary>
public sealed class RewardTimeZoneStatusResponse
{
    public bool ok;
    public string current = "";
    public string pending = "";

    /// <summary>In milliseconds since 1970, as are the times below.</summary>
    public long effectiveAt;
    public long cooldownUntil;
    public bool canRequestChange;
    public string fcmTopic = "";
    public long serverNow;
}
