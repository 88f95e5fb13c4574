/// <summary>Up to which floor the checkpoints of a level were paid out.</summary>
public sealed class SaveSnapshotClassicCheckpointClaimEntry
{
    public int challengeLevel;
    public int claimedThroughFloor;
}
