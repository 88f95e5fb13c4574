using Engine;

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

    // Special modes.

    public static bool IsSpecialDungeonHudMode(GameModeType mode) => SpecialMode.Of(mode) is { Title: not null };

    public static bool TryGetCurrentSpecialDungeonHudMode(out GameModeType mode) =>
        IsSpecialDungeonHudMode(mode = Save.CurrentGameMode);

    public static string GetLocalizedSpecialDungeonTitle(GameModeType mode) =>
        SpecialMode.Of(mode)?.Title is { } title ? Game.Of<Texts>().Get(title) : $"{mode}";

    /// <summary>Empty for the campaign, which has no levels.</summary>
    public static string GetLocalizedSpecialDungeonLevelLine(GameModeType mode) =>
        SpecialMode.Of(mode)?.LevelLine ?? "";

    // What a run costs.

    public static int BaseSatietyCost => RunEntry.Price;

    public static int GetSatietyCost(int multiplier) => RunEntry.PriceOf(multiplier);

    public static bool IsNormalStage3ClearedForEntryMultiplier() => Stakes.HasReachedStage(Stakes.For(2));

    public static bool IsX2Unlocked() => Stakes.IsOpen(Stakes.For(2));

    public static bool IsX4Unlocked() => Stakes.IsOpen(Stakes.For(4));

    /// <summary>The task of the campaign's next stage, in the player's language.</summary>
    public static bool TryGetCurrentCampaignStageClearQuestText(out string text)
    {
        text = TryGetUpcomingCampaignStageContext(out _, out _, out StageSetting? setting)
            ? UiLocalizationHelper.Find(StageNames.Of(setting.stageType).Task) ?? ""
            : "";
        return text.Length > 0;
    }
}
