/// <summary>
/// Says what a device keeps when the save of another one comes: the player's choices on this device, his records, and
/// what he was shown.
/// </summary>
/// <remarks>No record is below 0, whatever a file says.</remarks>
public static class DeviceMerge
{
    public static void Merge(LocalData from, LocalData to, bool keepsRunEnd)
    {
        to.initialCharacterSelected |= from.initialCharacterSelected;
        to.campBonfireInteractCompleted |= from.campBonfireInteractCompleted;
        to.selectedPlayerType = from.selectedPlayerType;
        to.characterSkinSelections = [.. from.characterSkinSelections];
        to.characterSupportLoadouts = [.. from.characterSupportLoadouts];
        foreach (StageBestSurviveFloorSave best in from.bestSurviveFloorsByStage)
            BestFloors.Raise(
                to.bestSurviveFloorsByStage,
                best.stageType,
                Math.Max(0, best.bestFloor1Based),
                best.hasLinearStageKey ? best.linearStageKey : null
            );
        to.limitedPackageStepUpUsageSeenUid = from.limitedPackageStepUpUsageSeenUid;
        to.limitedPackageStepUpUsageRunId = from.limitedPackageStepUpUsageRunId;
        to.limitedPackageStepUpUsageRunCompleted = from.limitedPackageStepUpUsageRunCompleted;
        if (keepsRunEnd)
            KeepRunEnd(from, to);
        to.lastRecordedCombatPower = Math.Max(from.lastRecordedCombatPower, to.lastRecordedCombatPower);
        to.analyticsCumulativePlayTimeMs = Math.Max(
            from.analyticsCumulativePlayTimeMs,
            to.analyticsCumulativePlayTimeMs
        );
        if (string.IsNullOrWhiteSpace(to.preferredLocaleCode))
            to.preferredLocaleCode = from.preferredLocaleCode;
    }

    /// <summary>
    /// See <see cref="SaveMerge.MergeGains"/>. The best floors aren't here: the server may have set them back since that
    /// save was made, and tells them itself.
    /// </summary>
    public static void MergeGains(LocalData from, LocalData to)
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
        MergeRaids(from.borderBlockadeBestScores, to.borderBlockadeBestScores);
        MergeShownRaids(from.borderBlockadeLeaderboardBestScoreCache, to.borderBlockadeLeaderboardBestScoreCache);
        to.stageGuideRecords = StageGuideRecords.MergeMissingFromBaseline(from.stageGuideRecords, to.stageGuideRecords);
        MergeShown(from, to);
    }

    /// <summary>
    /// Each device keeps these settings, since loudspeakers differ, and a player who has switched notices off here has
    /// not changed his mind elsewhere.
    /// </summary>
    public static void KeepSettings(LocalData from, LocalData to)
    {
        to.bgmVolume = from.bgmVolume;
        to.sfxVolume = from.sfxVolume;
        to.isBgmOn = from.isBgmOn;
        to.isSfxOn = from.isSfxOn;
        to.isVibrationOn = from.isVibrationOn;
        to.isNoticeOn = from.isNoticeOn;
        to.isNightEventNoticeOn = from.isNightEventNoticeOn;
    }

    /// <summary>What he was shown, has read or has hidden on either device isn't new to him.</summary>
    static void MergeShown(LocalData from, LocalData to)
    {
        foreach ((string told, int howFar) in from.shownIntroductions)
        {
            // 0 means that the other device has only named it. It may have been opened here.
            if (to.shownIntroductions.GetValueOrDefault(told) == 0)
                to.shownIntroductions[told] = howFar;
        }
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

    static void MergeRaids(List<BorderBlockadeBestScoreSave> from, List<BorderBlockadeBestScoreSave> to)
    {
        foreach (BorderBlockadeBestScoreSave one in from.Where(static one => !string.IsNullOrWhiteSpace(one.eventId)))
            RaidRecords.Raise(to, one);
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

    /// <summary>Copies the end of a run that the limited packages still wait for, or that there is none.</summary>
    static void KeepRunEnd(LocalData from, LocalData to)
    {
        bool isPending = from.limitedPackagePendingNormalRunEnd;
        to.limitedPackagePendingNormalRunEnd = isPending;
        to.limitedPackagePendingNormalRunEndedInDeath = isPending && from.limitedPackagePendingNormalRunEndedInDeath;
        to.limitedPackagePendingNormalRunEndStageNumber = isPending
            ? Math.Max(0, from.limitedPackagePendingNormalRunEndStageNumber)
            : 0;
        to.limitedPackagePendingNormalRunEndEventId = isPending ? from.limitedPackagePendingNormalRunEndEventId : "";
    }
}
