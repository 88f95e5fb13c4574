/// <summary>
/// A run as it stood when it ended. This is what is paid, shown and told, whatever the save holds by then.
/// </summary>
/// <param name="PaidRunId">
/// Null for a run that wasn't paid for: it brings no reward, and the server isn't told of it.
/// </param>
/// <param name="ListedIndex">Its place in the list of normal stages; null for all others.</param>
/// <param name="Route">Its place in the campaign; null for one that was chosen by its number alone.</param>
/// <param name="Measured">What its stars are given for; null without a route.</param>
/// <param name="Floors">How many were cleared.</param>
/// <param name="StageFloors">How many there are.</param>
/// <param name="Order">The place of its stage in the scale of rewards, from 1.</param>
/// <param name="WasTakenUp">Whether it was continued after a break, perhaps on another machine than before.</param>
public sealed record RunOutcome(
    string? PaidRunId,
    GameModeType Mode,
    StageType Stage,
    int? ListedIndex,
    CampaignStageRoute? Route,
    CampaignStageClearMetrics? Measured,
    int Floors,
    int StageFloors,
    int Order,
    int Multiplier,
    float Scale,
    bool IsVictory,
    bool WasTakenUp
)
{
    /// <summary>
    /// Its place in the campaign, also when it was chosen by its number: the list holds the first chapter's stages.
    /// </summary>
    public CampaignStageRoute? InCampaign =>
        Route
        ?? (ListedIndex is { } index ? new() { chapterId = StageManager.FirstChapterId, stageIndex = index } : null);

    public static RunOutcome Capture(SaveLoadDataManager save, StageManager stages, bool isVictory)
    {
        ActiveRunData run = save.ActiveRun;
        int floors = stages.GetStageSetting(save.CurrentStage)?.totalFloors ?? 1;
        CampaignStageRoute? route = run.campaignRoute is { IsValid: true } known ? known.Copy() : null;
        return new(
            PaidRunId: run.runId.Length > 0 && PaidRun.PriceOf(run) > 0 ? run.runId : null,
            Mode: save.CurrentGameMode,
            Stage: save.CurrentStage,
            ListedIndex: stages.NormalStages.IndexOfRun,
            Route: route,
            Measured: route is null ? null : CampaignRunObjectiveTracker.CreateSnapshot(route),
            Floors: isVictory ? floors : Math.Clamp(ClearedFloors(save), 0, floors),
            StageFloors: floors,
            Order: OrderOf(route, run, stages),
            Multiplier: Math.Clamp(run.runRewardMultiplier, 1, ModeBoost.HighestMultiplier),
            Scale: Math.Clamp(run.runRewardScale, StarSeedReward.LeastScale, 1),
            IsVictory: isVictory,
            WasTakenUp: Continues.Used(run) > 0
        );
    }

    static int OrderOf(CampaignStageRoute? route, ActiveRunData run, StageManager stages) =>
        route is not null && stages.CampaignCatalog.GetChapter(route.chapterId) is { } chapter
            ? chapter.GetStarSeedRewardOrder(route.difficulty, route.stageIndex)
            : Math.Max(0, run.normalStageIndex) + 1;

    /// <summary>
    /// Counts the hero's own floor, too, once its door is open. If he is in a secret room, he has come through such a
    /// door.
    /// </summary>
    static int ClearedFloors(SaveLoadDataManager save) =>
        save.CurrentFloorInStage
        + (save.Progress.inSecretRoom || GameManager.Instance.CurrentRoom is { Records.IsCleared: true } ? 1 : 0);
}
