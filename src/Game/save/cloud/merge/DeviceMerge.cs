/// <summary>
/// Says what a device keeps when the save of another one replaces its own: the player's choices on this device, and the
/// records that the server may set back. No record is below 0, whatever a file says.
/// </summary>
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
