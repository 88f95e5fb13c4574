/// <summary>What the server keeps of the player's progress.</summary>
public sealed class SaveSnapshotResponse
{
    /// <summary>The newest save of another device; empty when this one has all that is in it.</summary>
    public string json = "";
    public string etag = "";

    /// <summary>Identifies that save: no two of them have the same.</summary>
    public string updatedAtUtc = "";
    public bool initialized;
    /// <summary>
    /// Null when the answer has no such block; then none of the flags in it can be asked.
    /// </summary>
    public SaveSnapshotServerFields? serverFields;
    public bool hasRestorableState;
}

/// <summary>A value counts only when the flag beside it says that it was sent.</summary>
public sealed class SaveSnapshotServerFields
{
    /// <summary>
    /// Has no flag beside it: null itself says that it wasn't sent. The same goes for runStats.
    /// </summary>
    public SaveSnapshotTutorialFlags? tutorialFlags;
    /// <summary>
    /// Never null by default, so the list alone can't tell "no records" from "not sent". Empty with
    /// the flag set means that the server has none; empty without it means that the answer says
    /// nothing.
    /// </summary>
    public List<SaveSnapshotBestSurviveFloorEntry> bestSurviveFloorsByStage = [];
    public bool hasBestSurviveFloorsByStage;
    public int astraAttackLevel;
    public int astraHpLevel;
    /// <summary>
    /// One flag for both levels above: they count together or not at all.
    /// </summary>
    public bool hasAstraLevels;
    public SaveSnapshotRunStats? runStats;
    public int highestNormalStageCleared;
    /// <summary>
    /// Needed because 0 is also what the number holds when nothing was sent. With 0 and true the
    /// server says 0; with 0 and false the device must not take the 0 over its own progress.
    /// </summary>
    public bool hasHighestNormalStageCleared;
    public CampaignProgressData? campaignProgress;
    public bool hasCampaignProgress;
    /// <summary>
    /// Stands for no single field, unlike its neighbours: the values below still have flags of
    /// their own.
    /// </summary>
    public bool hasServerProgress;
    public int goldenGhoulRewardLevel;
    public bool hasGoldenGhoulRewardLevel;
    public int highestGoldenGhoulCleared;
    public bool hasHighestGoldenGhoulCleared;
    public int classicChallengeLevel;
    public bool hasClassicChallengeLevel;
    public int highestClassicChallengeCleared;
    public bool hasHighestClassicChallengeCleared;
    public int stardustLevel;
    public bool hasStardustLevel;
    public int highestStardustCleared;
    public bool hasHighestStardustCleared;
    public int astraAcknowledgedMilestoneTotalLevel;
    public bool hasAstraAcknowledgedMilestoneTotalLevel;
    public bool epicEquipLimitedPackageEligible;
    public bool hasEpicEquipLimitedPackageEligible;
    public List<SaveSnapshotChallengeBestFloorEntry> challengeBestFloors = [];
    public bool hasChallengeBestFloors;
    public List<SaveSnapshotClassicCheckpointClaimEntry> classicCheckpointClaimedThrough = [];
    public bool hasClassicCheckpointClaimedThrough;
    public long adminProgressRollbackVersion;
    public bool hasAdminProgressRollbackVersion;
}

public sealed class SaveSnapshotTutorialFlags
{
    /// <summary>
    /// A flag that is missing from the answer reads as false, just like a lesson not yet done.
    /// </summary>
    public bool dungeonTutorialDone;
    public bool campTutorialDone;
    public bool deathTutorialStarted;
    public bool deathTutorialDone;
    public bool campWakeUpTutorialDone;
    public bool heroPickUpTutorialDone;
    public bool astraContentUnlockTutorialDone;
    public bool karmaTutorialDone;
}

public sealed class SaveSnapshotRunStats
{
    /// <summary>
    /// These counts have no flags, so a 0 in here can't be told from a count that was left out.
    /// </summary>
    public int deathCount;
    public int clearCount;
    public int chapterClearCount;
    public int highestChapterCleared;
}

public sealed class SaveSnapshotBestSurviveFloorEntry
{
    /// <summary>A value of <see cref="StageType"/>.</summary>
    public int stageType;
    /// <summary>
    /// Counted from 1: the first floor is 1, and 0 means that no floor was given.
    /// </summary>
    public int bestFloor1Based;
}
