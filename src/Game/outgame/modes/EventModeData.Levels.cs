using Engine;

/// <summary>The levels of the modes: how many there are, which are open, and which one is played.</summary>
public static partial class EventModeData
{
    public static bool SupportsLevelData(GameModeType mode) => SpecialMode.Of(mode) is { Levels: not null };

    /// <summary>The level above the highest one that was cleared.</summary>
    public static int GetGoldenGhoulMaxChallengeLevelFromClears(ServerAuthorityData? server) =>
        NextLevel(server?.highestGoldenGhoulCleared ?? 0, LastOf(GameModeType.GoldenGhoul));

    public static int GetClassicMaxChallengeLevelFromClears(ServerAuthorityData? server) =>
        NextLevel(server?.highestClassicChallengeCleared ?? 0, LastOf(GameModeType.Classic));

    public static int GetMaxLevelForMode(GameModeType mode) => SpecialMode.Of(mode)?.LastLevel ?? int.MaxValue;

    public static int GetUnlockedModeLevel(GameModeType mode) => SpecialMode.Of(mode)?.OpenLevel ?? 1;

    /// <summary>The level that was chosen for the run, or else the highest one that is open.</summary>
    public static int GetModeLevel(GameModeType mode) =>
        SaveLoadDataManager.Instance.ActiveRun.progress is { selectedEventModeLevel: > 0 } progress
        && progress.gameMode == mode
            ? Math.Min(progress.selectedEventModeLevel, GetMaxLevelForMode(mode))
            : GetUnlockedModeLevel(mode);

    /// <summary>The highest level in the table of a mode, which the server reads too.</summary>
    internal static int LastOf(GameModeType mode) =>
        Game.Of<Content>()
            .All<EventModeLevelTableAsset>()
            .First(table => table.mode == mode)
            .rows.Max(row => row.level);

    internal static int NextLevel(int cleared, int most) => Math.Clamp(cleared, 0, most - 1) + 1;
}
