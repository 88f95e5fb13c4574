/// <summary>What the server owns, as it last confirmed it.</summary>
public sealed class ServerAuthorityData
{
    public int starGem;
    public int crystalStones;
    public int satiety;
    public float satietyRegenTimer;
    public long lastSaveTimeTicks;
    /// <summary>
    /// Null in a new object, as is lastReviveAdDate, while the other dates in this class start as
    /// non-null strings. Code that compares these two has to allow for null.
    /// </summary>
    public string? lastSatietyChargeDate;
    public int dailyAdChargeCount;
    public int dailyGemChargeCount;
    public string? lastReviveAdDate;
    public int dailyReviveAdCount;
    public int crystalFragments;
    public int preservedFood;
    public int chocolate;
    public int universalFragment;
    public int eventCoin;
    public int equipmentFragmentNormal;
    public int equipmentFragmentAdvanced;
    public int equipmentFragmentRare;
    public int equipmentFragmentEpic;
    public int equipmentFragmentLegend;
    public int equipmentGachaPityCount;
    /// <summary>
    /// 90 is only what a new object starts with. The target is held for each account beside its
    /// count, so compare the count with this field and not with a constant. The pickup event has
    /// its own pair, which starts at 0 and 180.
    /// </summary>
    public int equipmentGachaPityTarget = 90;
    public int equipmentPickupEventCount;
    public int equipmentPickupEventTarget = 180;
    public int equipmentPaidRollLifetimeCount;
    public List<PermLevelKarmaValue> permanentLevels = [];
    public List<int> unlockedBlessingItemIds = [];
    public List<int> discoveredBlessingItemIds = [];
    public List<OneRunGrantSave> pendingGrants = [];

    public int fragmentBronik;
    public int fragmentBelfa;
    public int fragmentLuen;
    public int fragmentBrogan;
    public int fragmentMukhyeon;
    public int fragmentE100;
    public int fragmentKaen;
    public int fragmentKaron;
    public int fragmentTsubaki;
    public int fragmentSilvia;
    public int fragmentShaman;
    public int fragmentShinobi;
    public int fragmentChatri;
    public int fragmentNiv;
    public int fragmentLyncia;
    public int fragmentZin;
    public int fragmentRumey;

    public int equipmentTicketNormal;
    public int equipmentTicketAdvanced;
    public int equipmentTicketRare;
    public int equipmentTicketEpic;
    public int skinTicket;
    public int stoneShard;
    public int accelerationTicket;
    public int pickupCatalystStone;
    public int ticketSunnyBeachBelpa;
    public int unknownEquipmentNormal;
    public int unknownEquipmentAdvanced;
    public int unknownEquipmentRare;
    public int unknownEquipmentEpic;
    public int unknownEquipmentLegend;

    public List<CharacterProgressSave> characterProgress = [];
    /// <summary>
    /// Worn pieces stay in this list and are marked by isEquipped. The enhancementLevel of an entry
    /// goes with that piece, apart from the equipmentSlotLevels below.
    /// </summary>
    public List<EquipmentSaveData> equipment = [];
    public EquipmentSlotLevelsFb equipmentSlotLevels = new();
    /// <summary>
    /// Worn stones stay in this list too, so its length is what counts against StoneBag.room.
    /// Wearing or taking off a stone concerns both isEquipped and equipSlotIndex of its entry,
    /// which must agree.
    /// </summary>
    public List<StoneSaveData> stones = [];
    public List<DailyGiftSeasonSave> dailyGiftSeasons = [];
    public List<BattlePassListEntrySave> battlePassList = [];

    public string dailyQuestLastRefreshDate = "";
    public List<string> dailyQuestSelectedIds = [];
    /// <summary>
    /// Each entry carries its own questId, so match it with dailyQuestSelectedIds by that id and
    /// not by its place in the list.
    /// </summary>
    public List<DailyQuestProgressEntry> dailyQuestProgressList = [];
    public List<string> dailyQuestClaimedIds = [];
    public bool dailyQuestMilestoneClaimed;

    public string achievementCatalogId = "default";
    public List<AchievementDefinitionEntry> achievementDefinitionEntries = [];
    public List<AchievementProgressEntry> achievementProgressEntries = [];
    public List<AchievementTierStateEntry> achievementTierStates = [];
    public List<AchievementClaimStateEntry> achievementClaimStates = [];
    public long achievementLastSyncedAtTicks;
    public int achievementScore;
    public int achievementNameplateTier;
    public int achievementLifetimeSatietySpent;

    public int goldenKey;
    public int dimensionKey;
    public int rootKey;
    public int starSeed;
    public int grindstone;
    public int phantasmStone;
    public int astraAttackLevel;
    public int astraHpLevel;
    public int astraAcknowledgedMilestoneTotalLevel;
    public long adminProgressRollbackVersion;
    public string lastKeyRefillDate = "";
    public int dailyEventModeAdGoldenKeyCount;
    public int dailyEventModeAdDimensionKeyCount;
    public int dailyEventModeAdRootKeyCount;
    public string lastEventModeAdEntryDate = "";

    /// <summary>Call <see cref="RefreshEventModeUnlocks"/> after each change.</summary>
    public int highestNormalStageCleared = -1;
    public CampaignProgressData campaignProgress = new();
    public int chapterClearCount;
    /// <summary>
    /// -1 means that nothing is cleared yet, which leaves 0 free for a real chapter.
    /// </summary>
    public int highestChapterCleared = -1;
    public int goldenGhoulRewardLevel = 1;
    /// <summary>
    /// The levels of this mode start at 1, so here 0 already means that none is cleared, unlike the
    /// -1 of the stage and chapter fields.
    /// </summary>
    public int highestGoldenGhoulCleared;
    public int classicChallengeLevel = 1;
    public int highestClassicChallengeCleared;
    public int stardustLevel = 1;
    public int highestStardustCleared;
    /// <summary>
    /// Derived from highestNormalStageCleared, as is classicModeUnlocked. A value set by hand lasts
    /// only until the next RefreshEventModeUnlocks.
    /// </summary>
    public bool goldenGhoulModeUnlocked;
    public bool classicModeUnlocked;
    /// <summary>
    /// To find an entry, compare linearStageKey only if hasLinearStageKey is set. Without the flag
    /// the key is 0 by default, which would look like a real key 0.
    /// </summary>
    public List<StageBestSurviveFloorSave> bestSurviveFloorsByStage = [];
    public List<ChallengeBestFloorSave> challengeBestFloors = [];
    public List<ClassicCheckpointClaimSave> classicCheckpointClaimedThrough = [];

    public bool tutorialDone;
    public bool campTutorialDone;
    public bool deathTutorialStarted;
    public bool deathTutorialDone;
    public bool campWakeUpTutorialDone;
    public bool heroPickUpTutorialDone;
    public bool astraContentUnlockTutorialDone;
    public bool karmaTutorialDone;

    public bool epicEquipLimitedPackageEligible;
    public int deathCount;
    public int clearCount;
    public long shineCrystalFirstPurchaseStateLastSyncUtcTicks;
    public bool shineCrystalFirstPurchaseGranted20;
    public bool shineCrystalFirstPurchaseGranted120;
    public bool shineCrystalFirstPurchaseGranted600;
    public bool shineCrystalFirstPurchaseGranted1200;
    public bool shineCrystalFirstPurchaseGranted2000;
    public bool shineCrystalFirstPurchaseGranted5000;

    /// <summary>
    /// Overwrites both flags from highestNormalStageCleared alone, so calling it again changes
    /// nothing. It also locks a mode again if that number has been lowered.
    /// </summary>
    public void RefreshEventModeUnlocks()
    {
        // The stages that open them, counted from 0. They stand in content/modes/levels, too, as `fromStage`.
        const int ForGoldenGhoul = 2,
            ForClassic = 9;
        // At -1, 0 or 1 the mode stays shut; at 2, the third stage, it opens.
        goldenGhoulModeUnlocked = highestNormalStageCleared >= ForGoldenGhoul;
        // With 5 as the highest stage, the line above gives true and this one false; 9, the tenth
        // stage, opens both.
        classicModeUnlocked = highestNormalStageCleared >= ForClassic;
    }
}
