using System.Globalization;
using static CampaignProgressService;

namespace OutGame.Analytics;

/// <summary>What events tell of the run, read from the game at the moment in which it is asked for.</summary>
static class RunReading
{
    static ActiveRunData Run => SaveLoadDataManager.Instance.ActiveRun;

    /// <summary>The id of the run that is played; null in the camp.</summary>
    public static string? CurrentId => Run is { runInProgress: true, runId: { Length: > 0 } id } ? id : null;

    /// <summary>The id of the run that is played or has just ended.</summary>
    public static string? NewestId => Run.runId is { Length: > 0 } id ? id : null;

    public static long Floor => SaveLoadDataManager.Instance.CurrentFloorInStage;

    /// <summary>Null in the camp.</summary>
    public static string? StageKey
    {
        get
        {
            if (Run is not { runInProgress: true } run)
                return null;
            if (run.progress.gameMode != GameModeType.Normal)
                return Key(
                    NameOf(run.progress.gameMode),
                    run.progress.selectedEventModeLevel,
                    run.progress.currentStageIndex
                );
            if (run.campaignRoute is { IsValid: true } route)
                return Key(route.chapterId, NameOf(route.difficulty), route.stageIndex);
            return Key(
                Chapter1Id,
                AnalyticsStageEventCatalog.NormalDifficulty,
                run.normalStageIndex >= 0 ? run.normalStageIndex : run.progress.currentStageIndex
            );
        }
    }

    /// <summary>How much health the boss in this room has left, in percent; null without a boss.</summary>
    public static long? BossRemainingPct
    {
        get
        {
            foreach (Enemy enemy in GameManager.Instance.CurrentRoom?.SpawnedEnemies ?? [])
                if (enemy is EnemyBoss { IsAlive: true, IsDie: false, HealthSystem: var health })
                    return (long)Math.Round(Math.Clamp(health.HealthRatio, 0, 1) * 100);
            return null;
        }
    }

    /// <summary>The form in which events name a stage, such as "main_001:normal:3".</summary>
    public static string Key(string first, object second, int third) =>
        string.Create(CultureInfo.InvariantCulture, $"{first}:{second}:{third}");

    /// <summary>The value of an enumeration as events write it.</summary>
    public static string NameOf<T>(T value)
        where T : struct, Enum => value.ToString().ToLowerInvariant();
}
