using Engine;

/// <summary>The shortest way into a stage of any mode, without a camp, a gate or a price.</summary>
public static class StageEntry
{
    /// <summary>A new run on its first floor.</summary>
    public static void Begin(CampaignStageRoute route) => Begin(GameModeType.Normal, route);

    /// <param name="route">Only a normal run has one.</param>
    /// <param name="level">Of a special mode; 0 for the highest that is open.</param>
    /// <param name="challenge">Left out, the first one.</param>
    public static void Begin(
        GameModeType mode,
        CampaignStageRoute? route = null,
        int level = 0,
        ChallengeChapterDefinition? challenge = null
    )
    {
        if (!GameManager.Instance.onTransition)
            Build(mode, route, level, challenge);
    }

    /// <summary>Begins at once, also while a cover lies over the game.</summary>
    public static void Build(
        GameModeType mode,
        CampaignStageRoute? route = null,
        int level = 0,
        ChallengeChapterDefinition? challenge = null
    )
    {
        GameManager game = GameManager.Instance;
        SaveLoadDataManager save = SaveLoadDataManager.Instance;
        StageManager stages = StageManager.Instance;
        if (!save.IsInitialized)
        {
            save.InitializeFromLocal();
            game.SyncPlayerTypeFromSave();
        }
        game.RunStart.Begin(() =>
        {
            save.ResetRunProgress(saveNow: false, startFloor: 0, keepKarma: false, karmaShopHubZeroRunCurrency: false);
            stages.SetSelectedGameMode(mode, saveImmediately: false);
            // Only the trial needs a level to begin.
            if (level > 0 || mode == GameModeType.TrialOfBlasphemer)
                save.Progress.selectedEventModeLevel = Math.Max(1, level);
            if (challenge is not null)
                stages.Segments.Prepare(challenge, forceReset: true);
            ChooseFirst(mode);
            WaveModeManager.Instance.SetState(WaveModeManager.WaveState.Waiting);
            if (game.Mode is not null)
            {
                game.ModeEntry.Prepare();
                return;
            }
            save.ActiveRun.campaignRoute = route;
            save.ActiveRun.normalStageIndex = route?.stageIndex ?? -1;
            save.EnsureClientRunSessionForNormalRun((int)game.currentPlayerType, "stage_entry");
        });
    }

    /// <summary>The first chapter of the trial, or the first season of the border.</summary>
    internal static void ChooseFirst(GameModeType mode)
    {
        Content content = Game.Of<Content>();
        if (mode == GameModeType.TrialOfBlasphemer)
            SaveLoadDataManager.Instance.Progress.selectedWaveModeChapterId = content
                .All<WaveModeChapterDefinition>()
                .First()
                .ChapterId;
        BorderBlockadeService.Instance.PendingRun =
            mode == GameModeType.BorderBlockade
                ? new() { config = content.All<BorderBlockadeSeasonConfig>().First() }
                : null;
    }
}
