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
        if (!save.ActiveRun.runInProgress)
            return true;
        ended.RunId = save.ActiveRun.runId is { Length: > 0 } id ? id : null;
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
