namespace Server;

/// <summary>The special modes, as they were won here, and what only devices know.</summary>
sealed class SpecialModes
{
    /// <summary>Told by devices, as the next two. Nothing is paid for them.</summary>
    public int astraAcknowledgedMilestoneTotalLevel;
    public bool epicEquipLimitedPackageEligible;
    public List<SaveSnapshotChallengeBestFloorEntry> challengeBestFloors = [];

    /// <summary>Levels that were won; 0 for none.</summary>
    public int highestClassic,
        highestGoldenGhoul,
        highestStardust;
    public List<SaveSnapshotClassicCheckpointClaimEntry> classicCheckpoints = [];
}
