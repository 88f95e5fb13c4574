/// <content>
/// Names that others use, and the game itself doesn't: each leads to a <see cref="PassKind"/>. Without a mode, the one
/// counts that the server has told last.
/// </content>
public static partial class PassService
{
    /// <summary>An id such as "stageclear" makes it one of these, whatever mode is given.</summary>
    public static bool IsLegacyStageClearPass(string? progressionMode, string passId) =>
        PassKind.Of(progressionMode, passId) is StagesPass
        || !string.IsNullOrEmpty(progressionMode) && PassMode.IsIdOfStages(passId);

    public static bool IsCampaignStageClearPass(string? progressionMode, string passId) =>
        PassKind.Of(progressionMode, passId) is ChapterPass and not StagesPass;

    public static bool IsStageClearPass(string? progressionMode, string passId) =>
        PassKind.Of(progressionMode, passId).HasStages;

    public static bool IsEquipmentDrawPass(string? progressionMode, string passId) =>
        PassKind.Of(progressionMode, passId) is DrawsPass;

    public static bool IsHiddenMineFloorPass(string progressionMode, string passId) =>
        PassKind.Of(progressionMode, passId) is MinePass;

    public static bool IsAstraLevelPass(string progressionMode, string passId) =>
        PassKind.Of(progressionMode, passId) is AstraPass;

    /// <summary>Whether the levels come from something other than points.</summary>
    public static bool UsesDerivedPassLevel(string progressionMode, string passId) =>
        !PassKind.Of(progressionMode, passId).HasPoints;

    public static int DeriveStageClearLevel(int highestNormalStageCleared, int maxLevel) =>
        PassKind.Limit(highestNormalStageCleared + 1, maxLevel);

    public static int DeriveEquipmentDrawLevel(
        int paidRollRelativeCount,
        IReadOnlyList<BattlePassTierEntry> tiers,
        int maxLevel
    ) => PassKind.LevelAt(tiers, paidRollRelativeCount, DefaultEquipmentDrawXpPerTier, maxLevel);

    public static int DeriveHiddenMineFloorLevel(
        int floorProgress,
        IReadOnlyList<BattlePassTierEntry> tiers,
        int maxLevel
    ) => PassKind.LevelAt(tiers, floorProgress, DefaultHiddenMineFloorsPerTier, maxLevel);

    public static int ResolveEquipmentDrawCountForDetail(BattlePassDetail pass) => new DrawsPass().Count(pass);
}
