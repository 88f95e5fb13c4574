/// <summary>Runs to save.</summary>
static class Runs
{
    /// <summary>
    /// Fixed, so that tests can compare the id and seed after loading.
    /// </summary>
    public const string Id = "run";
    public const int Seed = 4711;

    public static void Begin(
        SaveLoadDataManager save,
        StageType stage = StageType.Prison,
        GameModeType mode = GameModeType.Normal
    )
    {
        // Has to come first, because the reset clears the run's id and its progress flag. Nothing
        // is saved here; a test that needs the run on disk takes a checkpoint afterwards.
        save.ResetRunProgress(saveNow: false, startFloor: 0, keepKarma: false, karmaShopHubZeroRunCurrency: false);
        save.ActiveRun.runInProgress = true;
        save.ActiveRun.runId = Id;
        save.ActiveRun.runSeed = Seed;
        save.Progress.gameMode = mode;
        save.Progress.currentStage = stage;
        save.Progress.currentStageData = new(1, [RoomType.CombatNoSecret, RoomType.CombatNoSecret], 5);
    }
}
