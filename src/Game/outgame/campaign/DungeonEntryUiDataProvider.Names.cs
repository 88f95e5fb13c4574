/// <summary>Members that only others call.</summary>
public static partial class DungeonEntryUiDataProvider
{
    public static string GetStageDisplayName(StageType stageType) => StageNames.Of(stageType).English;

    /// <summary>Empty for stages that needn't be cleared.</summary>
    public static string ResolveStageClearQuestLocalizationKey(StageType stage) => StageNames.Of(stage).Task;

    public const string OxStringTableName = "OxStringTable";

    public static List<int> GetSelectableNormalStageIndices() => Stages.GetSelectableNormalStageIndices();

    /// <summary>-1 when the choice is left to the game.</summary>
    public static int GetSelectedNormalStageIndexRaw() => Save.Progress.selectedNormalStageIndex;

    public static int GetDisplayFloorNumber(StageType stageType) => GetDisplayRepeatCycleOneBased(stageType);

    /// <summary>The task of the campaign's next stage, in the player's language.</summary>
    public static bool TryGetCurrentCampaignStageClearQuestText(out string text)
    {
        text = TryGetUpcomingCampaignStageContext(out _, out _, out StageSetting? setting)
            ? UiLocalizationHelper.Find(StageNames.Of(setting.stageType).Task) ?? ""
            : "";
        return text.Length > 0;
    }
}
