/// <summary>What belongs to this device: settings, counters, notices and records.</summary>
public sealed class LocalData
{
    public bool initialCharacterSelected;
    public PlayerType selectedPlayerType;
    public bool campBonfireInteractCompleted;
    public CampaignStageRoute? lastEnteredCampaignRoute;
    public float bgmVolume = 1;
    public float sfxVolume = 1;
    public bool isBgmOn = true;
    public bool isSfxOn = true;
    public bool isVibrationOn = true;
    public bool isNoticeOn;
    public bool isNightEventNoticeOn;
    public string preferredLocaleCode = "";

    public int runCount;
    public int deathCount;
    public int totalPlaySeconds;
    public long analyticsCumulativePlayTimeMs;
    public bool analyticsCumulativePlayTimeInitialized;
    public string lastLaunchCounterResetDate = "";
    public int launchCountToday;
    public int launchCountTotal;
    public List<string> viewedNoticeIds = [];
    public List<string> dontShowNoticeIds = [];
    public string noticePopupSuppressDate = "";

    public List<CharacterSkinSelectionLocalSave> characterSkinSelections = [];
    public List<CharacterSupportLoadoutLocalSave> characterSupportLoadouts = [];
    public List<string> completedHeroDictionaryIds = [];
    public List<string> readHeroDictionaryStoryIds = [];
    public List<int> unlockedBossBlessingItemIds = [];
    public List<int> discoveredBossBlessingItemIds = [];
    public List<int> bossBlessingRewardsCarriedIntoRun = [];
    public long actionSpeedBoostExpireUtcTicks;
    public string actionSpeedBoostLastResetDate = "";
    public int dailyActionSpeedBoostAdCount;
    public int dailyActionSpeedBoostGemCount;

    public List<StageBestSurviveFloorSave> bestSurviveFloorsByStage = [];
    public List<BorderBlockadeBestScoreSave> borderBlockadeBestScores = [];
    public List<BorderBlockadeLeaderboardBestScoreCacheSave> borderBlockadeLeaderboardBestScoreCache = [];
    public int lastRecordedCombatPower;
    public string lastLeaderboardSyncDate = "";
    public bool dailyAttendanceCampIconUnlocked;

    /// <summary>The account that this save belongs to; empty while nobody knows.</summary>
    public string lastKnownFirebaseUid = "";

    /// <summary>Older saves keep these choices here; loading moves them out.</summary>
    public List<LimitedPackageAutoPopupSuppressSave> limitedPackageAutoPopupSuppressToday = [];
    public bool limitedPackagePendingNormalRunEnd;
    public bool limitedPackagePendingNormalRunEndedInDeath;
    public int limitedPackagePendingNormalRunEndStageNumber;
    public string limitedPackagePendingNormalRunEndEventId = "";
    public bool limitedPackageStepUpIntroShown;

    public int hiddenMineFloorProgress;
    public int hiddenMineGoldenPickaxe = MineRules.MostPickaxes;
    public float hiddenMinePickaxeRegenTimer;
    public long hiddenMinePickaxeLastTicks;
    public string hiddenMineRockSaveJson = "";
    public int hiddenMineVisitGrindstone;
    public int hiddenMineVisitStoneShard;
    public string hiddenMineVisitStonesJson = "";

    public string limitedPackageStepUpIntroShownUid = "";
    public bool limitedPackageStepUpUnlocked;
    public string limitedPackageStepUpUnlockedUid = "";
    public string limitedPackageStepUpUsageSeenUid = "";
    public string limitedPackageStepUpUsageRunId = "";
    public bool limitedPackageStepUpUsageRunCompleted;
    public bool inAppReviewPromptShown;
    public string inAppReviewPromptShownUid = "";
    public bool inAppReviewTutorialSkipUsed;
    public string inAppReviewTutorialSkipUsedUid = "";
    public List<StageGuideRecordSave> stageGuideRecords = [];
    public SaveCopyMark serverCopy = new();
    public MineLayouts hiddenMineLayouts = new();

    /// <summary>
    /// By the keys of special maps and the kinds of other rooms: the saved names of those that have come since all had,
    /// with blanks between them, the last one at the end.
    /// </summary>
    public Dictionary<string, string> lastSpecialRooms = [];

    /// <summary>Runs through the gate, without lessons and other modes.</summary>
    public int normalRunCount;

    /// <summary>
    /// What the player was told, and how far: the number of times for a hint, of panels for a novelty of the camp, and
    /// whether he has opened a door. <c>FeatureIntroductions.Further</c> says which device's number counts.
    /// </summary>
    public Dictionary<string, int> shownIntroductions = [];

    /// <summary>The news that the player knew of when he hid the notice board for that day.</summary>
    public List<string> noticePopupSuppressIds = [];

    /// <summary>By the names of their files in `content/people/talk`.</summary>
    public Dictionary<string, MetPersonSave> metPeople = [];
    public LastRunSave lastRun = new();
}
