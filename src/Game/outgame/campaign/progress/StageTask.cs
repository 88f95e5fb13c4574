/// <summary>What the player has to do as long as no lesson says something else: to clear his stage.</summary>
static class StageTask
{
    /// <summary>The key of the text; empty where there is nothing to clear.</summary>
    public static string Key
    {
        get
        {
            SaveLoadDataManager save = SaveLoadDataManager.Instance;
            if (
                save.CurrentGameMode is not (GameModeType.Normal or GameModeType.Tutorial)
                || GameManager.Instance.CurrentState == GameManager.GameState.Tutorial
            )
                return "";
            StageManager stages = StageManager.Instance;
            bool isAtHome =
                stages.IsInCampMode || save.CurrentStage is StageType.None or StageType.Tutorial or StageType.Camp;
            StageType place = NextStage.OnMap?.Place
                ?? (isAtHome ? stages.GetUpcomingRunStartStage() : save.CurrentStage);
            return StageNames.Of(place).Task;
        }
    }
}
