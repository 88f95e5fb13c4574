namespace Server;

/// <summary>The stored progress in the special modes.</summary>
sealed class SpecialModes
{
    /// <summary>This and the next two fields are only reported by devices. No reward depends on them.</summary>
    public int astraAcknowledgedMilestoneTotalLevel;
    public bool epicEquipLimitedPackageEligible;
    public List<SaveSnapshotChallengeBestFloorEntry> challengeBestFloors = [];

    /// <summary>The highest levels won; 0 for none.</summary>
    public int highestClassic,
        highestGoldenGhoul,
        highestStardust;
    public List<SaveSnapshotClassicCheckpointClaimEntry> classicCheckpoints = [];

    /// <summary>The last floor of the classic challenge that was paid on this level; 0 for none.</summary>
    public int PaidFloor(int level) =>
        classicCheckpoints.Find(one => one.challengeLevel == level)?.claimedThroughFloor ?? 0;
}
