/// <summary>The levels of the modes: how many there are, which are open, and which one is played.</summary>
public static partial class EventModeData
{
    public static bool SupportsLevelData(GameModeType mode) =>
        mode
            is GameModeType.Classic
                or GameModeType.GoldenGhoul
                or GameModeType.Stardust
                or GameModeType.BorderBlockade;

    /// <summary>The level above the highest one that was cleared.</summary>
    public static int GetGoldenGhoulMaxChallengeLevelFromClears(ServerAuthorityData? server) =>
        NextLevel(server?.highestGoldenGhoulCleared ?? 0, GoldenGhoulMaxLevel);

    /// <summary>
    /// Without server data the clears count as 0, which gives level 1.
    /// </summary>
    public static int GetClassicMaxChallengeLevelFromClears(ServerAuthorityData? server) =>
        NextLevel(server?.highestClassicChallengeCleared ?? 0, ClassicMaxLevel);

    /// <summary>
    /// Modes without a cap get int.MaxValue, so the Math.Min in GetModeLevel leaves their chosen
    /// level as it is. For the border, the pending run's own limit goes before the constant.
    /// </summary>
    public static int GetMaxLevelForMode(GameModeType mode) =>
        mode switch
        {
            GameModeType.Classic => ClassicMaxLevel,
            GameModeType.GoldenGhoul => GoldenGhoulMaxLevel,
            GameModeType.BorderBlockade => BorderBlockadeService.Instance.PendingRun?.config?.MaxDifficulty
                ?? BorderBlockadeMaxLevel,
            _ => int.MaxValue,
        };

    /// <summary>
    /// Classic and Golden Ghoul follow from the clears alone, not from the levels that are stored
    /// beside them. Stardust takes the higher of the account's level and Astra's, and at least 1.
    /// </summary>
    public static int GetUnlockedModeLevel(GameModeType mode)
    {
        ServerAuthorityData server = SaveLoadDataManager.Instance.Server;
        return mode switch
        {
            GameModeType.Classic => GetClassicMaxChallengeLevelFromClears(server),
            GameModeType.GoldenGhoul => GetGoldenGhoulMaxChallengeLevelFromClears(server),
            GameModeType.Stardust => Math.Max(
                1,
                Math.Max(server.stardustLevel, AstraManager.Instance.GetUnlockedStardustLevel())
            ),
            GameModeType.BorderBlockade => (int)BorderBlockadeDifficulty.Normal,
            _ => 1,
        };
    }

    /// <summary>The level that was chosen for the run, or else the highest one that is open.</summary>
    public static int GetModeLevel(GameModeType mode) =>
        SaveLoadDataManager.Instance.ActiveRun.progress is { selectedEventModeLevel: > 0 } progress
        && progress.gameMode == mode
            ? Math.Min(progress.selectedEventModeLevel, GetMaxLevelForMode(mode))
            : GetUnlockedModeLevel(mode);

    /// <summary>
    /// Limiting to most - 1 before adding 1 keeps the result between 1 and most. With most at 10,
    /// clears of 0 give 1, 4 give 5, and 10 stay at 10. A most below 1 would make Math.Clamp throw.
    /// </summary>
    static int NextLevel(int cleared, int most) => Math.Clamp(cleared, 0, most - 1) + 1;
}
