/// <summary>What the device knows of the special modes.</summary>
public sealed class MergeServerProgressRequest
{
    /// <summary>
    /// The plain numbers here start at 0 and have no flag beside them, so a field left unset can't
    /// be told from a real 0: fill each before sending.
    /// </summary>
    public int goldenGhoulRewardLevel;
    public int highestGoldenGhoulCleared;
    public int classicChallengeLevel;
    public int highestClassicChallengeCleared;
    public int stardustLevel;
    public int astraAcknowledgedMilestoneTotalLevel;
    public bool epicEquipLimitedPackageEligible;
    public List<SaveSnapshotChallengeBestFloorEntry> challengeBestFloors = [];
}

public sealed class MergeServerProgressResponse
{
    public bool ok;
    public string etag = "";
}
