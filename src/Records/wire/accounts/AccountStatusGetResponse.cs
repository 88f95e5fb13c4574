/// <summary>Whether the account may play; one of <see cref="AccountStatusValues"/>.</summary>
public sealed class AccountStatusGetResponse
{
    public string uid = "";
    public string status = "";
    public string reason = "";
    public string suspendedUntil = "";
    public string bannedAt = "";
    public string deletionScheduledAt = "";

    /// <summary>Where a player who may not play can ask why; empty for nowhere.</summary>
    public string contact = "";
}
