/// <summary>Up to which floor the rewards of one level of the classic challenge were taken.</summary>
public sealed class ClassicCheckpointClaimSave
{
    public int challengeLevel;
    public int claimedThroughFloor;
}
