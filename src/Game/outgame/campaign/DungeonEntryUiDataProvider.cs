/// <summary>What the entry to the next stage tells.</summary>
public static class DungeonEntryUiDataProvider
{
    /// <summary>In the camp, where the next run begins.</summary>
    public static StageType GetUpcomingStage() =>
        SaveLoadDataManager.Instance?.CurrentStage is { } stage and not (StageType.None or StageType.Tutorial or StageType.Camp) ? stage : StageType.Prison;

    /// <summary>Empty for stages that nobody has to clear.</summary>
    public static string ResolveStageClearQuestLocalizationKey(StageType stage) => stage switch
    {
        StageType.Prison => "Quest_Prison_Title_1",
        StageType.Sewer => "Quest_Sewer_Title_1",
        StageType.Library => "Quest_Library_Title_1",
        StageType.Kitchen => "Quest_Kitchen_Title_1",
        StageType.Training => "Quest_TrainingGround_Title_1",
        StageType.Harbor => "Quest_Harbor_Title_1",
        StageType.ClockTower => "Quest_ClockTower_Title_1",
        StageType.Garden => "Quest_Garden_Title_1",
        StageType.ForbiddenForest => "Quest_ForbiddenForest_Title_1",
        StageType.Cethedral => "Quest_Cathedral_Title_1",
        StageType.DesolateMausoleum => "Quest_DesolateMausoleum_Title_1",
        StageType.WhiteNightSnowfield => "Quest_WhiteNightSnowfield_Title_1",
        StageType.RedCanyon => "Quest_RedCanyon_Title_1",
        StageType.FadedRoyalCapital => "Quest_FadedRoyalCapital_Title_1",
        StageType.Gate => "Quest_Gate_Title_1",
        _ => "",
    };

    public static string ResolveCurrentStageClearQuestLocalizationKey() =>
        SaveLoadDataManager.Instance?.CurrentGameMode is GameModeType.Normal or GameModeType.Tutorial && GameManager.Instance?.CurrentState != GameManager.GameState.Tutorial
            ? ResolveStageClearQuestLocalizationKey(GetUpcomingStage()) : "";
}
