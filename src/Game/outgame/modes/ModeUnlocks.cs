using Engine;

/// <summary>Which special modes are open. The first chapter of the campaign opens them, stage by stage.</summary>
public static class ModeUnlocks
{
    static ServerAuthorityData Server => SaveLoadDataManager.Instance.Server;

    /// <summary>How many stages of the first chapter are cleared.</summary>
    public static int Cleared => Server.highestNormalStageCleared + 1;

    /// <summary>The stage that opens a mode, counted from 1; 0 for a mode that is open from the beginning.</summary>
    /// <param name="otherwise">The stage for a mode without a table of levels.</param>
    public static int StageFor(GameModeType mode, int otherwise = 0) =>
        StageManager.Instance.eventModeLevelTables.Find(table => table.mode == mode)?.fromStage ?? otherwise;

    /// <param name="otherwise">The stage for a mode without a table of levels.</param>
    public static bool IsOpen(GameModeType mode, int otherwise = 0)
    {
        if (mode == GameModeType.Classic && Server.classicModeUnlocked)
            return true;
        return Cleared >= StageFor(mode, otherwise) && SpecialMode.Of(mode)?.Lock is null;
    }

    /// <summary>What opens a mode that isn't open yet, as the player reads it.</summary>
    /// <param name="otherwise">The stage for a mode without a table of levels.</param>
    public static string Condition(GameModeType mode, int otherwise = 0)
    {
        int stage = StageFor(mode, otherwise);
        return Cleared >= stage && SpecialMode.Of(mode)?.Lock is { } closed
            ? closed
            : Game.Of<Texts>().Format("UI_UnlockCondition_Info", stage);
    }
}
