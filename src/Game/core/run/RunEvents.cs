using OutGame.Analytics;

/// <summary>What is told of a run: where it began, and what ended it.</summary>
public static class RunEvents
{
    /// <summary>With each of its stages.</summary>
    public static void TellStart(StageType stage)
    {
        AnalyticsEventManager.InstanceOrNone?.LogLevelStart($"{stage}", ModeName, CurrentStage);
        RetentionTelemetry.OnRunStageBegin();
    }

    /// <summary>While its last room still stands: how much the boss had left is told too.</summary>
    /// <param name="isGivenUp">The player has let the hero fall.</param>
    public static void TellEnd(bool isVictory, bool isGivenUp)
    {
        AnalyticsEventManager.InstanceOrNone?.LogLevelEnd(
            $"{SaveLoadDataManager.InstanceOrNone?.CurrentStage}",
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

    static string? ModeName => SaveLoadDataManager.InstanceOrNone is { } save ? $"{save.CurrentGameMode}" : null;

    /// <summary>Invalid where no stage of the campaign is played.</summary>
    static AnalyticsStageIdentity CurrentStage =>
        SaveLoadDataManager.InstanceOrNone is { } save
        && CampaignProgressService.TryResolveAnalyticsStageRoute(
            save.CurrentGameMode,
            GameManager.InstanceOrNone is { CurrentState: GameManager.GameState.InRun },
            save.ActiveRun,
            out CampaignStageRoute? route
        )
            ? new(route.chapterId, $"{route.difficulty}", route.stageIndex)
            : default;
}
