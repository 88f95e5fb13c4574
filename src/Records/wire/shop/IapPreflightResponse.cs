/// <summary>Whether this account may pay at all.</summary>
public sealed class IapPreflightResponse
{
    public string uid = "";

    /// <summary>What a guest buys is lost with his device, so he is asked first.</summary>
    public bool requiresGuestWarning;

    /// <summary>One of <see cref="AccountStatusValues"/>.</summary>
    public string accountStatus = "";
    public string accountStatusReason = "";
    public string suspendedUntil = "";
    public string bannedAt = "";
    public string deletionScheduledAt = "";
}
