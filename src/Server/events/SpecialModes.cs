namespace Server;

/// <summary>The special modes, as they were won here and as a device tells of them.</summary>
sealed class SpecialModes
{
    public int astraAcknowledgedMilestoneTotalLevel;
    public bool epicEquipLimitedPackageEligible;
    public List<SaveSnapshotChallengeBestFloorEntry> challengeBestFloors = [];

    /// <summary>Levels that were won; 0 for none.</summary>
    public int highestClassic,
        highestGoldenGhoul,
        highestStardust;
    public List<SaveSnapshotClassicCheckpointClaimEntry> classicCheckpoints = [];
}
