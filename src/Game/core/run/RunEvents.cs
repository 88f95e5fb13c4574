using OutGame.Analytics;

/// <summary>Tells telemetry where a run began, and what ended it.</summary>
public static class RunEvents
{
    static string ModeName => $"{SaveLoadDataManager.Instance.CurrentGameMode}";

    /// <summary>Invalid where no stage of the campaign is played.</summary>
    static AnalyticsStageIdentity CurrentStage =>
        CampaignProgressService.TryResolveAnalyticsStageRoute(
            SaveLoadDataManager.Instance.CurrentGameMode,
            GameManager.Instance.CurrentState == GameManager.GameState.InRun,
            SaveLoadDataManager.Instance.ActiveRun,
            out CampaignStageRoute? route
        )
            ? new(route.chapterId, $"{route.difficulty}", route.stageIndex)
            : default;

    /// <summary>Called when a run begins, and again with each further stage.</summary>
    public static void TellStart(StageType stage)
    {
        AnalyticsEventManager.Instance.LogLevelStart($"{stage}", ModeName, CurrentStage);
        RetentionTelemetry.OnRunStageBegin();
    }

    /// <summary>
    /// Called while the last room still stands, since the event tells how much health its boss had left.
    /// </summary>
    /// <param name="isGivenUp">The player has let the hero fall.</param>
    public static void TellEnd(bool isVictory, bool isGivenUp)
    {
        AnalyticsEventManager.Instance.LogLevelEnd(
            $"{SaveLoadDataManager.Instance.CurrentStage}",
            isVictory,
            ModeName,
            isVictory ? null : "combat_defeat",
            CurrentStage
        );
        RetentionTelemetry.OnRunEnded(
            isVictory ? RtRunPhase.Clear
                : isGivenUp ? RtRunPhase.Abandon
                : RtRunPhase.Death,
            captureBossHp: !isVictory && !isGivenUp
        );
    }
}
