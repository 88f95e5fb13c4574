/// <summary>What waits for the player in the camp.</summary>
public sealed class StartupBadgeSummaryResponse
{
    public bool ok;
    public bool mailHasClaimable;

    /// <summary>In milliseconds since 1970.</summary>
    public long generatedAt;
}
