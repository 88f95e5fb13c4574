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
        to.unlockedBossBlessingItemIds = [.. from.unlockedBossBlessingItemIds.Union(to.unlockedBossBlessingItemIds)];
        to.discoveredBossBlessingItemIds =
        [
            .. from.discoveredBossBlessingItemIds.Union(to.discoveredBossBlessingItemIds),
        ];
        to.bossBlessingRewardsCarriedIntoRun =
        [
            .. from.bossBlessingRewardsCarriedIntoRun.Union(to.bossBlessingRewardsCarriedIntoRun),
        ];
        foreach (StageBestSurviveFloorSave best in from.bestSurviveFloorsByStage)
            BestFloors.Raise(
                to.bestSurviveFloorsByStage,
                best.stageType,
                Math.Max(0, best.bestFloor1Based),
                best.hasLinearStageKey ? best.linearStageKey : null
            );
        MergeRaids(from.borderBlockadeBestScores, to.borderBlockadeBestScores);
        MergeShownRaids(from.borderBlockadeLeaderboardBestScoreCache, to.borderBlockadeLeaderboardBestScoreCache);
        to.stageGuideRecords = StageGuideRecords.MergeMissingFromBaseline(from.stageGuideRecords, to.stageGuideRecords);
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
        foreach ((string told, int howFar) in from.shownIntroductions)
        {
            // 0 means that the other device has only named it. It may have been opened here.
            if (to.shownIntroductions.GetValueOrDefault(told) == 0)
                to.shownIntroductions[told] = howFar;
        }
        if (string.IsNullOrWhiteSpace(to.preferredLocaleCode))
            to.preferredLocaleCode = from.preferredLocaleCode;
        to.dontShowNoticeIds = HiddenNotices(from.dontShowNoticeIds, to.dontShowNoticeIds);
    }

    /// <summary>A notice that was hidden on one device stays hidden on all.</summary>
    public static List<string> HiddenNotices(IEnumerable<string> here, IEnumerable<string> there) =>
        [.. here.Union(there).Where(static id => !string.IsNullOrEmpty(id))];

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
