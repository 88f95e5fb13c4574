/// <summary>What the player did with a limited offer.</summary>
public sealed class IapLimitedOfferEventRequest
{
    public string packageId = "";
    public string eventType = "";
    public string sessionId = "";
    public string campEventId = "";
    public string eventId = "";
    public string closeReason = "";
    public string metadata = "";
}

public sealed class IapLimitedOfferEventResponse
{
    public bool Recorded;
}
