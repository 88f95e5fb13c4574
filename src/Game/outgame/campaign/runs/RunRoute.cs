/// <summary>The stage of the campaign where the run in progress takes place.</summary>
static class RunRoute
{
    static ActiveRunData Run => SaveLoadDataManager.Instance.ActiveRun;

    /// <summary>Null when the run isn't on the campaign.</summary>
    public static CampaignStageRoute? Now => Run.campaignRoute is { IsValid: true } route ? route : null;

    /// <summary>Forgets where the last run took place, once that stage is cleared. The caller saves it.</summary>
    public static bool ForgetCleared()
    {
        if (
            Now is not { } route
            || !CampaignProgressService.TryGetTrack(route.chapterId, route.difficulty, out CampaignTrackProgress? track)
            || track.highestClearedStageIndex < route.stageIndex
        )
            return false;
        Run.campaignRoute = null;
        Run.normalStageIndex = -1;
        return true;
    }

    /// <summary>The stage that telemetry names for a run; null for one that isn't on the campaign.</summary>
    public static CampaignStageRoute? ToTell(GameModeType mode, bool isInRun, ActiveRunData run)
    {
        if (
            mode != GameModeType.Normal
            || !isInRun
            || run is not { runInProgress: true }
            || string.IsNullOrWhiteSpace(run.runId)
        )
            return null;
        if (run.campaignRoute is { } own)
            return own.IsValid && own.stageIndex == run.normalStageIndex ? own.Copy() : null;
        // A run that began at the gate has only a number, which counts the first chapter's stages.
        return run.normalStageIndex is >= 0 and <= CampaignProgressService.LegacyChapterOneNormalLastStageIndex
            ? new() { chapterId = CampaignProgressService.Chapter1Id, stageIndex = run.normalStageIndex }
            : null;
    }
}
