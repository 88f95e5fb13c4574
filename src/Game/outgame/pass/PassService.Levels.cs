/// <content>
/// How far the player is in a pass. What another part of the game counts is read from there, so that a stage cleared a
/// moment ago already shows.
/// </content>
public static partial class PassService
{
    public const int DefaultEquipmentDrawXpPerTier = 10,
        DefaultHiddenMineFloorsPerTier = 20;

    /// <summary>The stage, counted from 0, before which no player knows of the mine.</summary>
    public const int HiddenMinePassUnlockStageIndex = CampUnlocks.Stage5StoneCampUnlockStageIndex;

    // What kind of pass it is. Without a given mode, the one that the server has told last counts.

    /// <summary>
    /// An id such as "stageclear" makes it such a pass too, even if another mode is given. Only when no mode is given,
    /// and the server has told one, does that one decide alone.
    /// </summary>
    public static bool IsLegacyStageClearPass(string? progressionMode, string passId)
    {
        string? mode = ModeOf(progressionMode, passId);
        if (Is(mode, PassMode.StageClear))
            return true;
        bool isRemembered = mode is not null && string.IsNullOrEmpty(progressionMode);
        return !isRemembered && LooksLikeStageClearPassId(passId);
    }

    public static bool IsCampaignStageClearPass(string? progressionMode, string passId) =>
        Is(ModeOf(progressionMode, passId), PassMode.CampaignStageClear);

    /// <summary>
    /// Whether each cleared stage is a level. The server may hear of a stage only after the claim for it.
    /// </summary>
    public static bool IsStageClearPass(string? progressionMode, string passId) =>
        IsLegacyStageClearPass(progressionMode, passId) || IsCampaignStageClearPass(progressionMode, passId);

    public static bool IsEquipmentDrawPass(string? progressionMode, string passId) =>
        Is(ModeOf(progressionMode, passId), PassMode.EquipmentDrawCount);

    public static bool IsHiddenMineFloorPass(string progressionMode, string passId) =>
        Is(ModeOf(progressionMode, passId), PassMode.HiddenMineFloor);

    public static bool IsAstraLevelPass(string progressionMode, string passId) =>
        Is(ModeOf(progressionMode, passId), PassMode.AstraLevel);

    /// <summary>
    /// Whether the levels come from something other than points. Then claims wait for the server, which may not know
    /// the latest progress yet.
    /// </summary>
    public static bool UsesDerivedPassLevel(string progressionMode, string passId) =>
        IsStageClearPass(progressionMode, passId)
        || IsEquipmentDrawPass(progressionMode, passId)
        || IsHiddenMineFloorPass(progressionMode, passId)
        || IsAstraLevelPass(progressionMode, passId);

    /// <summary>
    /// The first kind that fits, since the id of a pass can speak of stages while its mode says something else.
    /// </summary>
    public static PassKind KindOf(BattlePassDetail pass)
    {
        string mode = pass.progressionMode;
        string id = pass.passId;
        return IsAstraLevelPass(mode, id) ? PassKind.Astra
            : IsCampaignStageClearPass(mode, id) ? PassKind.CampaignStages
            : IsLegacyStageClearPass(mode, id) ? PassKind.Stages
            : IsEquipmentDrawPass(mode, id) ? PassKind.Draws
            : IsHiddenMineFloorPass(mode, id) ? PassKind.MineFloors
            : PassKind.Points;
    }

    static bool LooksLikeStageClearPassId(string passId) =>
        passId.Contains("stageclear", StringComparison.OrdinalIgnoreCase)
        || passId.Contains(PassMode.StageClear, StringComparison.OrdinalIgnoreCase);

    static string? ModeOf(string? progressionMode, string passId) =>
        string.IsNullOrEmpty(progressionMode) ? Reads.ModeOf(passId) : progressionMode;

    static bool Is(string? mode, string wanted) => wanted.Equals(mode, StringComparison.OrdinalIgnoreCase);

    // Levels.

    public static int DeriveStageClearLevel(int highestNormalStageCleared, int maxLevel) =>
        Limit(highestNormalStageCleared + 1, maxLevel);

    public static int DeriveEquipmentDrawLevel(
        int paidRollRelativeCount,
        IReadOnlyList<BattlePassTierEntry> tiers,
        int maxLevel
    ) => Limit(LevelAt(tiers, paidRollRelativeCount, DefaultEquipmentDrawXpPerTier), maxLevel);

    public static int DeriveHiddenMineFloorLevel(
        int floorProgress,
        IReadOnlyList<BattlePassTierEntry> tiers,
        int maxLevel
    ) => Limit(LevelAt(tiers, floorProgress, DefaultHiddenMineFloorsPerTier), maxLevel);

    /// <summary>The total that a pass asks for, from its start to the end of that level.</summary>
    public static int GetCumulativeRequiredForTier(BattlePassDetail pass, int tier)
    {
        if (tier < 1)
            return 0;
        int sum = 0;
        int usual = UsualNeed(pass);
        foreach (BattlePassTierEntry entry in pass.tiers)
        {
            sum += entry.xpRequired > 0 ? entry.xpRequired : usual;
            if (entry.tier >= tier)
                break;
        }
        return sum;
    }

    /// <summary>The highest level whose rewards the player may take.</summary>
    public static int GetReachedPassLevel(BattlePassDetail? pass)
    {
        if (pass is not { tiers.Count: > 0 })
            return 0;
        int most = HighestOf(pass);
        return KindOf(pass) switch
        {
            PassKind.Astra => LastTierUpTo(pass, Limit(pass.currentLevel, pass.maxLevel)),
            PassKind.CampaignStages => Limit(pass.currentLevel, most),
            PassKind.Stages => DeriveStageClearLevel(GetLocalHighestNormalStageClearedForMerge(), most),
            PassKind.Draws => DeriveEquipmentDrawLevel(ResolveEquipmentDrawCountForDetail(pass), pass.tiers, most),
            PassKind.MineFloors => DeriveHiddenMineFloorLevel(FloorsOf(pass), pass.tiers, most),
            _ => Limit(LevelAt(pass.tiers, pass.currentPassXp, usual: 0), most),
        };
    }

    public static bool HasClaimablePassReward(BattlePassDetail? pass)
    {
        if (pass is null)
            return false;
        int reached = GetReachedPassLevel(pass);
        return pass.freeClaimedLevel < reached || pass.premiumPurchased && pass.premiumClaimedLevel < reached;
    }

    /// <summary>
    /// Updates the pass with what this device has counted. In a pass of the mine, levels are never lost.
    /// </summary>
    internal static void RefreshDerivedLevel(BattlePassDetail pass)
    {
        int most = HighestOf(pass);
        switch (KindOf(pass))
        {
            case PassKind.Stages:
                pass.currentLevel = DeriveStageClearLevel(GetLocalHighestNormalStageClearedForMerge(), most);
                break;
            case PassKind.Draws:
                pass.equipmentDrawCount = ResolveEquipmentDrawCountForDetail(pass);
                pass.currentLevel = DeriveEquipmentDrawLevel(pass.equipmentDrawCount, pass.tiers, most);
                break;
            case PassKind.MineFloors:
                pass.currentPassXp = FloorsOf(pass);
                pass.currentLevel = Math.Max(
                    pass.currentLevel,
                    DeriveHiddenMineFloorLevel(pass.currentPassXp, pass.tiers, most)
                );
                break;
        }
    }

    /// <summary>The last tier up to a level of Astra, since not every level has a reward.</summary>
    static int LastTierUpTo(BattlePassDetail pass, int level)
    {
        int reached = 0;
        foreach (BattlePassTierEntry tier in pass.tiers)
            if (tier.tier <= level)
                reached = tier.tier;
        return reached;
    }

    static int HighestOf(BattlePassDetail pass) => pass.maxLevel > 0 ? pass.maxLevel : pass.tiers.Count;

    static int FloorsOf(BattlePassDetail pass) => Math.Max(pass.currentPassXp, HiddenMineLocalState.FloorProgress);

    static int UsualNeed(BattlePassDetail pass) =>
        KindOf(pass) switch
        {
            PassKind.Draws => DefaultEquipmentDrawXpPerTier,
            PassKind.MineFloors => DefaultHiddenMineFloorsPerTier,
            _ => 0,
        };

    /// <param name="usual">
    /// What a level asks for when the server doesn't tell it. With 0, nobody gets past such a level.
    /// </param>
    static int LevelAt(IReadOnlyList<BattlePassTierEntry> tiers, int count, int usual)
    {
        int reached = 0;
        long sum = 0;
        foreach (BattlePassTierEntry tier in tiers)
        {
            int needed = tier.xpRequired > 0 ? tier.xpRequired : usual;
            sum += needed;
            if (needed < 1 || sum > count)
                break;
            reached = tier.tier;
        }
        return reached;
    }

    static int Limit(int level, int maxLevel) => Math.Clamp(level, 0, maxLevel > 0 ? maxLevel : int.MaxValue);

    // What other parts of the game count.

    /// <summary>The highest stage that was cleared, counted from 0; -1 for none.</summary>
    public static int GetLocalHighestNormalStageCleared() =>
        SaveLoadDataManager.Instance.Server.highestNormalStageCleared;

    public static int GetLocalHighestNormalStageClearedForMerge() =>
        Math.Max(
            GetLocalHighestNormalStageCleared(),
            CampaignProgressService.GetStoredChapterOneNormalHighestClearedStageIndex(
                SaveLoadDataManager.Instance.Server.campaignProgress
            )
        );

    /// <param name="baseline">How many pieces had been drawn when the pass began.</param>
    public static void ApplyEquipmentDrawPassProgressFromServer(string passId, int baseline, int drawCount)
    {
        if (!string.IsNullOrEmpty(passId) && baseline >= 0 && drawCount >= 0)
            Reads.Draws[passId] = drawCount;
    }

    public static int ResolveEquipmentDrawCountForDetail(BattlePassDetail pass) =>
        Math.Max(
            Reads.Draws.GetValueOrDefault(pass.passId),
            pass.hasEquipmentDrawBaseline ? pass.equipmentDrawCount : 0
        );
}
