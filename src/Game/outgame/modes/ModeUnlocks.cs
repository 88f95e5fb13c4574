using Engine;

/// <summary>
/// What the campaign has opened: special modes, stage by stage of its first chapter, and the later chapters of modes
/// that have some. What opens a mode, its <see cref="SpecialMode"/> says.
/// </summary>
public static class ModeUnlocks
{
    /// <summary>How many stages of the first chapter are cleared.</summary>
    public static int Cleared => SaveLoadDataManager.Instance.Server.highestNormalStageCleared + 1;

    /// <inheritdoc cref="SpecialMode.FromStage"/>
    public static int StageFor(GameModeType mode) => SpecialMode.Of(mode)?.FromStage ?? 0;

    public static bool IsOpen(GameModeType mode) => SpecialMode.Of(mode) is { IsOpen: true };

    /// <summary>What opens a mode that isn't open yet, as the player reads it.</summary>
    public static string Condition(GameModeType mode)
    {
        int stage = StageFor(mode);
        return Cleared >= stage && SpecialMode.Of(mode)?.Lock is { } closed
            ? closed
            : Game.Of<Texts>().Format("UI_UnlockCondition_Info", stage);
    }

    /// <summary>Whether a chapter of a mode is open. One without a condition never is.</summary>
    public static bool IsMet(ChallengeChapterUnlockDefinition? condition) =>
        condition is { CampaignChapterId: var chapter }
        && ClearedStages.Now.CountIn(chapter) >= condition.RequiredNormalStageNumber
        && !ClearedStages.Now.IsLocked(chapter);
}
