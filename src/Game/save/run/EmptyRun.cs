/// <summary>Takes the parts of a run that is over out of the save.</summary>
public static class EmptyRun
{
    /// <summary>
    /// Whether the player is at the result of a normal run: that is over, but its rooms are only forgotten once he goes
    /// on to Hazel.
    /// </summary>
    public static bool IsAtResult(ActiveRunData run) =>
        run is { runInProgress: false, progress: { gameMode: GameModeType.Normal, currentStageData: not null } };

    /// <summary>Whether the player has come home from a run, and not yet gone on from Hazel's shop.</summary>
    public static bool IsAtHazel(ActiveRunData run) =>
        run
            is {
                runInProgress: false,
                progress:
                { gameMode: GameModeType.Normal, currentStage: StageType.Camp, currentFloorInStage: CampHub.KarmaShop }
            };

    /// <summary>
    /// Forgets what tells one run from another. The road, the seconds played and the hero's things stay.
    /// </summary>
    public static void ForgetIdentity(ActiveRunData run)
    {
        run.runInProgress = false;
        run.runId = "";
        run.runSeed = 0;
        run.runStartedAtTicks = 0;
        run.normalStageIndex = -1;
        run.runRewardMultiplier = 1;
        run.runRewardScale = 1;
        ForgetCounts(run);
        run.rngEventSeq = 0;
        run.karmaRng = new();
        run.karmaOfferSnapshots = [];
        run.owedKarmaChoiceLevels = [];
        run.runContentPolicy = null;
    }

    /// <summary>Forgets what has happened in the run so far.</summary>
    public static void ForgetCounts(ActiveRunData run)
    {
        run.continueUsedCount = 0;
        run.continueUsed = false;
        run.campaignObjectivePlayerHitCount = 0;
        run.stageBossDefeated = false;
        run.bossMilliseconds = 0;
        run.kills = 0;
        run.countedDrops = [];
        run.finds = [];
        run.nextPickupSpawnSeq = 0;
    }

    /// <summary>Forgets the seconds played too, so that nothing is counted for the run any more.</summary>
    public static void ForgetSession(ActiveRunData run)
    {
        ForgetIdentity(run);
        run.runtimePlaySeconds = 0;
    }

    /// <summary>Forgets where the run stood, and what was paid for it.</summary>
    public static void ForgetPlace(ProgressSave progress)
    {
        progress.currentStageData = null;
        progress.classicRun = null;
        progress.selectedNormalStageIndex = -1;
        progress.rooms.Clear();
        ForgetSideRooms(progress);
        progress.selectedEventModeLevel = 0;
        progress.currentEventAttemptId = "";
        ForgetRefund(progress);
    }

    /// <summary>Forgets the keys that a defeat would give back.</summary>
    public static void ForgetRefund(ProgressSave progress)
    {
        progress.pendingEventRefundMode = GameModeType.Normal;
        progress.pendingEventRefundAttemptId = "";
        progress.pendingEventRefundKeyType = "";
        progress.pendingEventRefundKeyAmount = 0;
    }

    /// <summary>Forgets the secret room that the hero is in, and the one that waits.</summary>
    public static void ForgetSideRooms(ProgressSave progress)
    {
        progress.inSecretRoom = false;
        progress.secretRoomType = RoomType.Empty;
        progress.secretRoomVisitId = 0;
        ForgetWaitingRoom(progress);
    }

    /// <summary>Forgets the room that waits behind the golden elevator.</summary>
    public static void ForgetWaitingRoom(ProgressSave progress)
    {
        progress.preparedSecretRoomType = RoomType.Empty;
        progress.preparedSecretRoomEncounterId = 0;
    }

    public static void ForgetCampBlessing(ProgressSave progress)
    {
        progress.pendingNormalRunCampBlessing = null;
        progress.pendingNormalRunCampBlessingBoardSize = 0;
        progress.pendingNormalRunCampBlessingQueue = [];
    }
}
