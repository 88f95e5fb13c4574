/// <summary>Brings a developer's account to where a product is offered.</summary>
public sealed class DevPrepareCommerceQaRequest
{
    public string productId = "";
    public string requestId = "";
}

public sealed class DevPrepareCommerceQaResponse
{
    public bool ok;
    public string productId = "";

    /// <summary>"pass" for one; empty for a package.</summary>
    public string kind = "";

    /// <summary>Says what was done to the account.</summary>
    public string message = "";

    /// <summary>In milliseconds since 1970; 0 for never.</summary>
    public long expiresAt;
    public int astraAttackLevel;
    public int astraHpLevel;
}
