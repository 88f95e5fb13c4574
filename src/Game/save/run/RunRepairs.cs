/*
 * Brings the values of a stored run back into ranges that the game can work with, changing the
 * ActiveRunData in place. Repair runs six private steps, while RepairPlace and RepairSecretRooms
 * are separate entries that it does not call. Numbers are clamped, undefined enum values get a
 * default, and values that make sense only together are forgotten together through EmptyRun.
 */
using Engine;

/// <summary>The repairs of the run in progress.</summary>
public static class RunRepairs
{
    /// <summary>
    /// run.progress and both karma lists must exist already, since the steps read them without a
    /// null check.
    /// </summary>
    public static void Repair(ActiveRunData run)
    {
        RepairCampBlessing(run.progress);
        RepairIdentity(run);
        RepairKarmaOffers(run);
        RepairContentPolicy(run);
        RepairStages(run.progress);
        RepairEventModes(run.progress);
    }

    /// <summary>Ends a run without rooms, which can't be continued. False when the run was such a one.</summary>
    public static bool RepairPlace(ActiveRunData run)
    {
        ProgressSave progress = run.progress;
        progress.currentStageIndex = Math.Max(0, progress.currentStageIndex);
        progress.currentFloorInStage = Math.Max(0, progress.currentFloorInStage);
        // The pattern also fails on null, so missing stage data and an empty room list end alike.
        // A run that is not in progress passes, with both indexes already raised to at least 0.
        if (!run.runInProgress || progress.currentStageData is { roomSequence.Count: > 0 })
            return true;
        EmptyRun.ForgetSession(run);
        progress.currentStageData = null;
        progress.currentStageIndex = 0;
        progress.currentFloorInStage = 0;
        Log.Warning("[SaveLoad] invalid active run stage data discarded with its run session identity.");
        return false;
    }

    public static void RepairSecretRooms(ProgressSave progress)
    {
        if (!Enum.IsDefined(progress.secretRoomType))
            progress.secretRoomType = RoomType.Empty;
        // Type and encounter belong together: a defined type with encounter 0 is dropped just as
        // an undefined type is.
        if (
            !Enum.IsDefined(progress.preparedSecretRoomType)
            || progress.preparedSecretRoomType == RoomType.Empty
            || progress.preparedSecretRoomEncounterId <= 0
        )
            EmptyRun.ForgetWaitingRoom(progress);
    }

    static void RepairCampBlessing(ProgressSave progress)
    {
        if (
            progress.pendingNormalRunCampBlessing is not { itemId: >= 1 }
            || progress.pendingNormalRunCampBlessingBoardSize is not (BoardSize.Small or BoardSize.Large)
        )
            EmptyRun.ForgetCampBlessing(progress);
    }

    static void RepairIdentity(ActiveRunData run)
    {
        run.runSeed = Math.Max(0, run.runSeed);
        run.runStartedAtTicks = Math.Max(0, run.runStartedAtTicks);
        // -1 must survive, because it marks a run that has no stage of the list.
        run.normalStageIndex = Math.Max(-1, run.normalStageIndex);
        run.rngEventSeq = Math.Max(0, run.rngEventSeq);
    }

    static void RepairKarmaOffers(ActiveRunData run)
    {
        foreach (KarmaOfferSnapshotData offer in run.karmaOfferSnapshots)
        {
            // An index outside the cards counts as no choice: with 3 cards, index 3 becomes -1 and
            // the blessing counts as undelivered. A skipped offer also gets -1, but counts as
            // delivered.
            if (!offer.selectionSkipped && IsValidKarmaOfferSelection(offer))
            {
                // A card without a blessing has nothing more to give.
                if (offer.cards[offer.selectedIndex].rewardBlessItemId <= 0)
                    offer.rewardBlessDelivered = true;
            }
            else
            {
                offer.selectedIndex = -1;
                offer.rewardBlessDelivered = offer.selectionSkipped;
            }
        }
        // Levels 5, 0, 3, 5 become 3, 5; if a usable offer for level 3 exists, only 5 stays owed.
        run.owedKarmaChoiceLevels = [.. run.owedKarmaChoiceLevels.Where(level => level > 0).Distinct().Order()];
        // Choices that were offered are no longer owed.
        run.owedKarmaChoiceLevels.RemoveAll(level =>
            run.karmaOfferSnapshots.Exists(offer => offer.IsUsable && offer.karmaLevel == level)
        );
    }

    static bool IsValidKarmaOfferSelection(KarmaOfferSnapshotData offer) =>
        offer.selectedIndex >= 0 && offer.selectedIndex < offer.cards.Count;

    static void RepairContentPolicy(ActiveRunData run)
    {
        // A policy that can't be read is replaced by the current one only if the run is in
        // progress or has a name. Otherwise it becomes null, and RunIdentity pins one when a run
        // is prepared or begun.
        if (RunContentPolicySnapshot.TryFromDto(run.runContentPolicy, out RunContentPolicySnapshot policy))
            run.runContentPolicy = policy.ToDto();
        else
            run.runContentPolicy =
                run.runInProgress || run.runId.Length > 0 ? RunContentPolicyRuntimeService.CloneCurrentDto() : null;
    }

    static void RepairStages(ProgressSave progress)
    {
        if (!Enum.IsDefined(progress.gameMode))
            progress.gameMode = GameModeType.Normal;
        LinearStageState row = progress.linearStageState ??= new();
        if (row.nodesPerStage <= 0)
            row.nodesPerStage = LinearStageState.UsualFloors;
        if (row.defaultFloorsPerNode <= 0)
            row.defaultFloorsPerNode = LinearStageState.UsualFloors;
        if (row.stageType == StageType.None)
            row.stageType = progress.currentStage;
        if (row.stageSeed == 0)
            row.stageSeed = Game.Of<IChance>().Next(1, int.MaxValue);

        // This ends the method for a run without classicRun, so a repair that concerns other runs
        // belongs above it.
        if (progress.classicRun is not { } classic)
            return;
        int segments = ChallengeChapterRuntime.IsAdditionalChapter(classic)
            ? ChallengeChapterRuntime.GetSegmentCount(classic)
            : ChallengeChapterRuntime.DefaultSegmentCount;
        // With 3 segments, the segment index ends at 2 and the floor index at three times
        // FloorsOfStage, less 1. Clamp throws when its upper bound is below 0, so there must be at
        // least 1 segment.
        classic.currentSegmentIndex = Math.Clamp(classic.currentSegmentIndex, 0, segments - 1);
        classic.currentGlobalFloorIndex = Math.Clamp(
            classic.currentGlobalFloorIndex,
            0,
            ChallengeRules.FloorsOfStage * segments - 1
        );
        if (classic.selectedStages.Count > segments)
            classic.selectedStages.RemoveRange(segments, classic.selectedStages.Count - segments);
    }

    static void RepairEventModes(ProgressSave progress)
    {
        progress.selectedEventModeLevel = Math.Max(0, progress.selectedEventModeLevel);
        progress.selectedNormalStageIndex = Math.Max(-1, progress.selectedNormalStageIndex);
        if (!Enum.IsDefined(progress.pendingEventRefundMode))
            progress.pendingEventRefundMode = GameModeType.Normal;
        progress.pendingEventRefundKeyAmount = Math.Max(0, progress.pendingEventRefundKeyAmount);
    }
}
