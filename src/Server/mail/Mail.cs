namespace Server;

/// <summary>One that has arrived. What it says and holds stands in the content.</summary>
sealed class Mail
{
    public string id = "";
    /// <summary>In milliseconds since 1970, as the next.</summary>
    public long receivedAt;
    /// <summary>0 for never.</summary>
    public long expiresAt;
    public bool isClaimed;
    /// <summary>It is still remembered, or it would come again.</summary>
    public bool isDeleted;

    public bool IsThere(Account account) => !isDeleted && (expiresAt == 0 || account.NowMs < expiresAt);
}
