/*
 * Sends an availability report for content that is open and a locked report, with its reason, for
 * content that isn't. The caller decides on Astra, equipment and stones, while challenges and the
 * campaign are looked up here.
 */
using OutGame.Analytics;

/// <summary>
/// Reports, once after each start of the game, which doors of the camp the player has and which are still locked.
/// </summary>
static class CampReports
{
    public static void Tell(bool hasAstra, bool hasEquipment, bool hasStones)
    {
        bool hasChallenges = CampUnlocks.ShouldShowStage3ContentUnlockElement();
        if (hasAstra)
            TellOpen(RtContent.Astra);
        if (hasEquipment)
            TellOpen(RtContent.Equipment);
        if (hasStones)
            TellOpen(RtContent.Stone);
        if (hasChallenges)
            TellOpen(RtContent.Challenge);
        // A player without the camp panel gets no locked reports, though open doors passed in by
        // the caller were already reported above.
        if (!CampUnlocks.ShouldShowCampPanelElements())
            return;
        bool hasCampaign = CampaignProgressService.IsStageSelectionUnlocked();
        if (hasCampaign)
            TellOpen(RtContent.Campaign);
        if (!hasAstra)
            RetentionTelemetry.ReportContentLocked(
                RtContent.Astra,
                RtLockReason.TutorialRequired,
                required: null,
                current: null,
                "astra_content_unlock"
            );
        // Beyond the return above, this is false only while HighestCleared is below 2, so a
        // missing stage is the true reason.
        if (!hasChallenges)
            TellStage(RtContent.Challenge, CampUnlocks.Stage3ContentUnlockStageIndex + 1);
        if (!hasStones)
            TellStage(RtContent.Stone, CampUnlocks.Stage5StoneCampUnlockStageIndex + 1);
        if (!hasCampaign)
            TellStage(RtContent.Campaign, CampaignProgressService.StageSelectionUnlockHighestIndex + 1);
    }

    static void TellOpen(string content) =>
        RetentionTelemetry.ReportContent(content, RtContentPhase.Available, dedup: RtDedup.Visit);

    /// <summary>
    /// Both numbers count from 1: with HighestCleared at 1, the challenge report says 3 required, 2
    /// current.
    /// </summary>
    static void TellStage(string content, int required) =>
        RetentionTelemetry.ReportContentLocked(
            content,
            RtLockReason.StageRequired,
            required,
            CampUnlocks.HighestCleared + 1,
            entryId: null
        );
}
