/// <summary>The player has opened a limited offer, and its time begins.</summary>
public sealed class IapLimitedOfferActivateRequest
{
    public string packageId = "";
    public string source = "";
    public string campEventId = "";
}

public sealed class IapLimitedOfferActivateResponse
{
    public bool UnlimitedTime;
    public string PackageId = "";
    public string Source = "";
    public long ServerTimeMs;
    public long FirstSeenAt;
    public long ExpiresAt;
    public long RemainingMs;

    /// <summary>Whether the offer's time has begun with this request.</summary>
    public bool WindowStarted;
    public int RevivalCount;
    public string OpenSource = "";
    public string OpenTrigger = "";
}
