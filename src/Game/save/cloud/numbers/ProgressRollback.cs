using Engine;

/// <summary>
/// Takes over that the server's operators have set an account back: records from before count no more, and the run in
/// progress ends.
/// </summary>
static class ProgressRollback
{
    /// <summary>False for a version that this save has taken before.</summary>
    public static bool TryTake(SaveLoadDataManager save, long version)
    {
        ServerAuthorityData server = save.Server;
        Ended ended = Game.Own<Ended>();
        // An old copy of the save may bring back the run that was ended. Only that run is ended again.
        if (ended.RunId is { } gone && save.ActiveRun.runId == gone)
            End(save);
        if (version <= server.adminProgressRollbackVersion)
            return false;
        Log.Info(
            $"[GameCloudSaveAdapter] accepted admin progress rollback version={version} "
                + $"previous={server.adminProgressRollbackVersion}"
        );
        server.adminProgressRollbackVersion = version;
        save.Local.bestSurviveFloorsByStage = [];
        save.Local.lastRecordedCombatPower = 0;
        save.Local.lastLeaderboardSyncDate = "";
        // While the player is asked whether an interrupted run goes on, the save holds the camp in its place.
        ActiveRunData? run = save.ActiveRun.runInProgress ? save.ActiveRun : save.Continues.Waiting?.activeRun;
        if (run is null)
            return true;
        ended.RunId = run.runId.Length > 0 ? run.runId : null;
        End(save);
        return true;
    }

    static void End(SaveLoadDataManager save)
    {
        EmptyRun.ForgetSession(save.ActiveRun);
        // Otherwise the next checkpoint would bring the run back.
        save.Checkpoints.Forget();
        save.Continues.Forget();
    }

    sealed class Ended
    {
        public string? RunId { get; set; }
    }
}
