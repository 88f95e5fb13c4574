/// <summary>When the next star gems are due that everybody gets each day.</summary>
public sealed class MembershipDailyStarGemStatusResponse
{
    public bool ok;
    public bool canClaim;
    public long lastClaimTimeTicks;
    public long nextAvailableUtcTicks;
    public double remainingSeconds;
}
