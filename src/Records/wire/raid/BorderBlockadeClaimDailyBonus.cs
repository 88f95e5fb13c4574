/// <summary>Takes the coins that a raid gives each day.</summary>
public sealed class BorderBlockadeClaimDailyBonusRequest : BorderBlockadeBonusRequest;

public sealed class BorderBlockadeClaimDailyBonusResponse : BorderBlockadeBonusResponse
{
    public bool dailyBonusClaimable;
}
