using OutGame.Analytics;

/// <summary>Tells once in each visit to the camp what the player could do there, and what is still locked.</summary>
sealed class CampReports
{
    readonly HashSet<(string Content, bool IsOpen)> _told = [];

    public void BeginVisit() => _told.Clear();

    public void Tell(bool hasAstra, bool hasEquipment, bool hasStones)
    {
        bool hasChallenges = CampUnlocks.ShouldShowStage3ContentUnlockElement();
        if (hasAstra) TellOpen("astra");
        if (hasEquipment) TellOpen("equipment");
        if (hasStones) TellOpen("stone");
        if (hasChallenges) TellOpen("challenge");
        if (!CampUnlocks.ShouldShowCampPanelElements()) return;
        bool hasCampaign = CampaignProgressService.IsStageSelectionUnlocked();
        if (hasCampaign) TellOpen("campaign");
        if (!hasAstra) TellLocked("astra", "tutorial_required", 0, "astra_content_unlock");
        if (!hasChallenges) TellLocked("challenge", "stage_required", CampUnlocks.Stage3ContentUnlockStageIndex + 1);
        if (!hasStones) TellLocked("stone", "stage_required", CampUnlocks.Stage5StoneCampUnlockStageIndex + 1);
        if (!hasCampaign) TellLocked("campaign", "stage_required", 10);
    }

    void TellOpen(string content)
    {
        if (_told.Add((content, true))) RetentionTelemetry.ReportContent(content, "available", "");
    }

    void TellLocked(string content, string reason, int required, string entry = "")
    {
        if (_told.Add((content, false))) RetentionTelemetry.ReportContentLocked(content, reason, required, required == 0 ? 0 : CampUnlocks.HighestCleared + 1, entry);
    }
}
