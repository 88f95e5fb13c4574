/// <summary>The memberships that the player has paid for.</summary>
public sealed class MembershipStatusResponse
{
    public bool ok;
    public List<MembershipStatusEntryDto> entries = [];
}

public sealed class MembershipStatusEntryDto
{
    public string entitlementId = "";
    public bool active;
    public long expiresAtMs;
}
