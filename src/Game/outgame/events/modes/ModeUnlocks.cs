/// <summary>Which special modes are open. The first chapter of the campaign opens them, stage by stage.</summary>
public static class ModeUnlocks
{
    static ServerAuthorityData Server => SaveLoadDataManager.Instance.Server;

    /// <summary>Stages of the first chapter.</summary>
    public static int Cleared => Server.highestNormalStageCleared + 1;

    /// <summary>Counted from 1; 0 for one that is open from the beginning.</summary>
    /// <param name="otherwise">For modes without levels of their own.</param>
    public static int StageFor(GameModeType mode, int otherwise = 0) =>
        StageManager.Instance.eventModeLevelTables.Find(table => table.mode == mode)?.fromStage ?? otherwise;

    /// <inheritdoc cref="StageFor"/>
    public static bool IsOpen(GameModeType mode, int otherwise = 0)
    {
        int needed = StageFor(mode, otherwise);
        return needed <= 0
            || mode == GameModeType.Classic && Server.classicModeUnlocked
            || Cleared >= needed && !IsOnlyGiftMissing(mode);
    }

    /// <summary>Stars open with a gift of Astra's too.</summary>
    public static bool IsOnlyGiftMissing(GameModeType mode) =>
        mode == GameModeType.Stardust
        && Cleared >= StageFor(mode)
        && AstraManager.Instance.GetUnlockedStardustLevel() < 1;
}
