/// <summary>
/// Says what stays when the run of another device replaces the one here: between two camps, the preparations for the
/// next run.
/// </summary>
/// <remarks>
/// <see cref="CopiedPlace"/> makes its fingerprint of what is copied here, and saves keep that. So only a new field of
/// the save may be added: an old one would change each fingerprint, and what was used up on another device would come
/// back. NewestCopyTests fails then.
/// </remarks>
static class CampMerge
{
    /// <summary>
    /// Adds the preparations for the next run in one camp to those in another. <see cref="ReadyThings"/> does so with
    /// what was bought.
    /// </summary>
    public static void Merge(ActiveRunData from, ActiveRunData to)
    {
        // Things that were found in a run don't belong into another one.
        if (IsCamp(from) && IsCamp(to))
            KeepCamp(from.progress, to.progress);
    }

    /// <summary>Whether the player is in the camp. If he sees the result of his run, he isn't home yet.</summary>
    public static bool IsCamp(ActiveRunData run) =>
        run is { runInProgress: false, progress.currentStage: StageType.Camp };

    /// <summary>Copies all preparations for the next run, and nothing else.</summary>
    public static ActiveRunData CopyPrepared(ActiveRunData camp)
    {
        var prepared = new ActiveRunData();
        SavedBoards.KeepCamp(camp, prepared);
        KeepCamp(camp.progress, prepared.progress);
        // A new kind of ReadyThing needs no line here, since CopiedThings has it. These are part of old fingerprints.
        ReadyInventory.Copy(camp.inventory, prepared.inventory);
        foreach (PaidBlessing blessing in PaidBlessing.Among(camp))
            blessing.CopyWithinGame(camp, prepared);
        return prepared;
    }

    /// <summary>Copies the curses that come back to the board of the camp with each start of the game.</summary>
    public static void KeepCurses(ProgressSave from, ProgressSave to)
    {
        to.campRunStartBlessSeed = from.campRunStartBlessSeed;
        to.campRunStartCursedSlots3x3 = SavedBoards.Small(from.campRunStartCursedSlots3x3);
        to.campRunStartCursedSlots4x4 = SavedBoards.Large(from.campRunStartCursedSlots4x4);
        to.campRunStartBingoSize = BoardSize.Of(from.campRunStartBingoSize);
    }

    static void KeepCamp(ProgressSave from, ProgressSave to)
    {
        if (to.campBlessSeed == 0)
            to.campBlessSeed = from.campBlessSeed;
        if (from.campRunStartBlessSeed != 0 && to.campRunStartBlessSeed == 0)
            KeepCurses(from, to);
        to.campCurseRevealShownThisCycle |=
            from.campCurseRevealShownThisCycle
            && from.campRunStartBlessSeed != 0
            && from.campRunStartBlessSeed == to.campRunStartBlessSeed;
        to.campReturnedFromDungeonThisRun |= from.campReturnedFromDungeonThisRun;
        if (from.pendingNormalRunCampBlessing is { } chosen && to.pendingNormalRunCampBlessing is null)
        {
            to.pendingNormalRunCampBlessing = BlessSaveDataUtility.CloneList([chosen])[0];
            to.pendingNormalRunCampBlessingBoardSize = BoardSize.Of(from.pendingNormalRunCampBlessingBoardSize);
            to.pendingNormalRunCampBlessingQueue = BlessSaveDataUtility.CloneList(
                from.pendingNormalRunCampBlessingQueue
            );
        }
        to.pendingCampBossBlessingUnlockNotificationItemIds =
        [
            .. to.pendingCampBossBlessingUnlockNotificationItemIds.Union(
                from.pendingCampBossBlessingUnlockNotificationItemIds
            ),
        ];
        // The altar offers them first. Each that was paid for comes by itself.
        IEnumerable<int> waiting = from.pendingCampPriorityBlessItemIds.Except(from.paidCampPriorityBlessItemIds);
        to.pendingCampPriorityBlessItemIds = [.. to.pendingCampPriorityBlessItemIds.Union(waiting)];
    }
}
