/// <summary>Runs to save.</summary>
static class Runs
{
    public static void Begin(
        SaveLoadDataManager save,
        StageType stage = StageType.Prison,
        GameModeType mode = GameModeType.Normal
    )
    {
        save.ResetRunProgress(saveNow: false, startFloor: 0, keepKarma: false, karmaShopHubZeroRunCurrency: false);
        save.ActiveRun.runInProgress = true;
        save.ActiveRun.runId = "run";
        save.ActiveRun.runSeed = 4711;
        save.Progress.gameMode = mode;
        save.Progress.currentStage = stage;
        save.Progress.currentStageData = new(1, [RoomType.CombatNoSecret, RoomType.CombatNoSecret], 5);
    }
}
