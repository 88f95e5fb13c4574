/// <summary>Takes the coins for having taken part in a raid.</summary>
public sealed class BorderBlockadeClaimParticipationBonusRequest : BorderBlockadeBonusRequest;

public sealed class BorderBlockadeClaimParticipationBonusResponse : BorderBlockadeBonusResponse
{
    public bool participationBonusClaimable;
    public bool participationBonusClaimed;
}
