/// <summary>
/// Joins what the player has won or was shown on either device. None of that is ever lost or used up, so it counts even
/// if the rest of the other save doesn't, since his old run goes on here. The best floors aren't among it: the server
/// may have set them back since that save was made, and tells them itself.
/// </summary>
public static class GainsMerge
{
    /// <summary>
    /// Adds what is in one save to the other. The one here may be either of them: while its run goes on, it gets the
    /// other device's gains. Otherwise it gives its own to the save that replaces it.
    /// </summary>
    public static void Merge(GameSaveData from, GameSaveData to)
    {
        MergeAccount(from.server, to.server);
        MergeWon(from.local, to.local);
        MergeOfBosses(from.activeRun.progress, to.activeRun.progress, to.local);
        MergeShown(from.local, to.local);
        MergeBoosts(from.local, to.local);
    }

    static void MergeAccount(ServerAuthorityData from, ServerAuthorityData to)
    {
        // Both saves share this part if the server's text had none.
        if (from == to)
            return;
        if (to.permanentLevels.Count == 0)
            to.permanentLevels = [.. from.permanentLevels];
        BlessingUnlocks.MergeFromBaseline(from, to);
        QuestRecords.Merge(from, to);
        to.astraContentUnlockTutorialDone |= from.astraContentUnlockTutorialDone;
        to.shineCrystalFirstPurchaseGranted20 |= from.shineCrystalFirstPurchaseGranted20;
        to.shineCrystalFirstPurchaseGranted120 |= from.shineCrystalFirstPurchaseGranted120;
        to.shineCrystalFirstPurchaseGranted600 |= from.shineCrystalFirstPurchaseGranted600;
        to.shineCrystalFirstPurchaseGranted1200 |= from.shineCrystalFirstPurchaseGranted1200;
        to.shineCrystalFirstPurchaseGranted2000 |= from.shineCrystalFirstPurchaseGranted2000;
        to.shineCrystalFirstPurchaseGranted5000 |= from.shineCrystalFirstPurchaseGranted5000;
        to.shineCrystalFirstPurchaseStateLastSyncUtcTicks = Math.Max(
            from.shineCrystalFirstPurchaseStateLastSyncUtcTicks,
            to.shineCrystalFirstPurchaseStateLastSyncUtcTicks
        );
    }

    static void MergeWon(LocalData from, LocalData to)
    {
        to.unlockedBossBlessingItemIds = [.. from.unlockedBossBlessingItemIds.Union(to.unlockedBossBlessingItemIds)];
        to.discoveredBossBlessingItemIds =
        [
            .. from.discoveredBossBlessingItemIds.Union(to.discoveredBossBlessingItemIds),
        ];
        to.bossBlessingRewardsCarriedIntoRun =
        [
            .. from.bossBlessingRewardsCarriedIntoRun.Union(to.bossBlessingRewardsCarriedIntoRun),
        ];
        to.dailyAttendanceCampIconUnlocked |= from.dailyAttendanceCampIconUnlocked;
        MergeRaids(from.borderBlockadeBestScores, to.borderBlockadeBestScores);
        MergeShownRaids(from.borderBlockadeLeaderboardBestScoreCache, to.borderBlockadeLeaderboardBestScoreCache);
        to.stageGuideRecords = StageGuideRecords.MergeMissingFromBaseline(from.stageGuideRecords, to.stageGuideRecords);
    }

    /// <summary>
    /// Until a boss's blessing has been in a run, the altar of the camp offers it first, and a banner may have to tell
    /// of it. All other blessings that wait there belong to that camp.
    /// </summary>
    public static void MergeOfBosses(ProgressSave from, ProgressSave to, LocalData both)
    {
        to.pendingCampPriorityBlessItemIds = Join(
            from.pendingCampPriorityBlessItemIds,
            to.pendingCampPriorityBlessItemIds
        );
        to.pendingCampBossBlessingUnlockNotificationItemIds = Join(
            from.pendingCampBossBlessingUnlockNotificationItemIds,
            to.pendingCampBossBlessingUnlockNotificationItemIds
        );

        List<int> Join(List<int> there, List<int> here) =>
            [
                .. here.Union(there.Intersect(both.unlockedBossBlessingItemIds))
                    .Except(both.bossBlessingRewardsCarriedIntoRun),
            ];
    }

    /// <summary>What he was shown, has read or has hidden on either device isn't new to him.</summary>
    static void MergeShown(LocalData from, LocalData to)
    {
        foreach ((string told, int howFar) in from.shownIntroductions)
            to.shownIntroductions[told] = FeatureIntroductions.Further(
                told,
                howFar,
                to.shownIntroductions.GetValueOrDefault(told)
            );
        foreach ((string person, MetPersonSave met) in from.metPeople)
            if (!to.metPeople.TryGetValue(person, out MetPersonSave? known) || known.visits < met.visits)
                to.metPeople[person] = met.Copy();
        to.completedHeroDictionaryIds = [.. from.completedHeroDictionaryIds.Union(to.completedHeroDictionaryIds)];
        to.readHeroDictionaryStoryIds = [.. from.readHeroDictionaryStoryIds.Union(to.readHeroDictionaryStoryIds)];
        to.dontShowNoticeIds =
        [
            .. from.dontShowNoticeIds.Union(to.dontShowNoticeIds).Where(static id => !string.IsNullOrEmpty(id)),
        ];
        MergeHiddenToday(from, to);
        if (!to.limitedPackageStepUpIntroShown)
        {
            to.limitedPackageStepUpIntroShown = from.limitedPackageStepUpIntroShown;
            to.limitedPackageStepUpIntroShownUid = from.limitedPackageStepUpIntroShownUid;
        }
        if (!to.limitedPackageStepUpUnlocked)
        {
            to.limitedPackageStepUpUnlocked = from.limitedPackageStepUpUnlocked;
            to.limitedPackageStepUpUnlockedUid = from.limitedPackageStepUpUnlockedUid;
        }
        if (!to.inAppReviewPromptShown)
        {
            to.inAppReviewPromptShown = from.inAppReviewPromptShown;
            to.inAppReviewPromptShownUid = from.inAppReviewPromptShownUid;
        }
        if (!to.inAppReviewTutorialSkipUsed)
        {
            to.inAppReviewTutorialSkipUsed = from.inAppReviewTutorialSkipUsed;
            to.inAppReviewTutorialSkipUsedUid = from.inAppReviewTutorialSkipUsedUid;
        }
    }

    /// <summary>The news of the later day count. Those of an earlier one are shown again anyway.</summary>
    static void MergeHiddenToday(LocalData from, LocalData to)
    {
        int later = string.CompareOrdinal(from.noticePopupSuppressDate, to.noticePopupSuppressDate);
        if (later < 0)
            return;
        to.noticePopupSuppressIds =
            later > 0
                ? [.. from.noticePopupSuppressIds]
                : [.. from.noticePopupSuppressIds.Union(to.noticePopupSuppressIds)];
        to.noticePopupSuppressDate = from.noticePopupSuppressDate;
    }

    /// <summary>Those of the later day count, or each device would give him the free ones of a day.</summary>
    static void MergeBoosts(LocalData from, LocalData to)
    {
        int later = string.CompareOrdinal(from.actionSpeedBoostLastResetDate, to.actionSpeedBoostLastResetDate);
        if (later < 0)
            return;
        (int free, int paid) = later > 0 ? (0, 0) : (to.dailyActionSpeedBoostAdCount, to.dailyActionSpeedBoostGemCount);
        to.actionSpeedBoostLastResetDate = from.actionSpeedBoostLastResetDate;
        to.dailyActionSpeedBoostAdCount = Math.Max(free, from.dailyActionSpeedBoostAdCount);
        to.dailyActionSpeedBoostGemCount = Math.Max(paid, from.dailyActionSpeedBoostGemCount);
    }

    static void MergeRaids(List<BorderBlockadeBestScoreSave> from, List<BorderBlockadeBestScoreSave> to)
    {
        foreach (BorderBlockadeBestScoreSave one in from.Where(static one => !string.IsNullOrWhiteSpace(one.eventId)))
            RaidBests.Raise(to, one);
    }

    static void MergeShownRaids(
        List<BorderBlockadeLeaderboardBestScoreCacheSave> from,
        List<BorderBlockadeLeaderboardBestScoreCacheSave> to
    )
    {
        foreach (
            BorderBlockadeLeaderboardBestScoreCacheSave one in from.Where(static one =>
                !string.IsNullOrWhiteSpace(one.eventId)
            )
        )
        {
            if (to.Find(other => other.eventId == one.eventId) is { } known)
                known.bestScore = Math.Max(0, Math.Max(known.bestScore, one.bestScore));
            else
                to.Add(new() { eventId = one.eventId, bestScore = Math.Max(0, one.bestScore) });
        }
    }
}
