/// <summary>Asks which special modes pay more at the moment.</summary>
public sealed class SpecialDungeonRewardBoostStatusRequest
{
    public string appVersion = "";
}

public sealed class SpecialDungeonRewardBoostStatusResponse
{
    public string ServerTimeUtc = "";
    public List<SpecialDungeonRewardBoostStatusEntry> Boosts = [];
}

/// <summary>
/// One mode's boost with its time span. The answer's ServerTimeUtc is there to compare the span
/// with, so that a wrong device clock doesn't matter.
/// </summary>
public sealed class SpecialDungeonRewardBoostStatusEntry
{
    public string EventId = "";
    public string Mode = "";
    /// <summary>
    /// 0 when left out, not the neutral 1.
    /// </summary>
    public int RewardMultiplier;
    public string EffectiveFromUtc = "";
    public string EffectiveUntilUtc = "";
}
