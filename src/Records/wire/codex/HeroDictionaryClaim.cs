/// <summary>Takes a reward of the hero codex.</summary>
public sealed class HeroDictionaryClaimRequest
{
    public string achievementId = "";
    public string idempotencyKey = "";
}

public sealed class HeroDictionaryClaimResponse : HeroDictionaryStateResponse
{
    public string achievementId = "";
    public int rewardAmount;

    /// <summary>-1 when the answer doesn't say.</summary>
    public long starGemBalance = -1;
    public bool idempotent;
}
