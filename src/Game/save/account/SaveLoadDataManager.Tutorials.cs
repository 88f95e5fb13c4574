/*
 * Answers what the player has been shown or has reached, from flags and counts in the server's
 * part of the save and in the local part. The server's part is only read here, while changes go to
 * the local part and are skipped when they would alter nothing. Outcomes of stage guides are kept
 * per account: reading and recording both look a guide up by its id together with the uid in
 * scope, so accounts that share a save don't see each other's.
 */
using OutGame.Auth;

/// <summary>What the player has been shown.</summary>
public partial class SaveLoadDataManager
{
    public bool IsCampTutorialDone => Server.campTutorialDone;
    public bool IsDeathTutorialStarted => Server.deathTutorialStarted;
    public bool IsDeathTutorialDone => Server.deathTutorialDone;
    public bool IsCampWakeUpTutorialDone => Server.campWakeUpTutorialDone;
    public bool IsAstraContentUnlockTutorialDone => Server.astraContentUnlockTutorialDone;
    public bool IsKarmaTutorialDone => Server.karmaTutorialDone;
    public bool IsHeroPickUpTutorialDone => Server.heroPickUpTutorialDone;
    public bool IsEpicEquipLimitedPackageEligible => Server.epicEquipLimitedPackageEligible;
    public int DeathCount => Server.deathCount;
    public int ClearCount => Server.clearCount;
    public int ChapterClearCount => Server.chapterClearCount;
    public int HighestChapterCleared => Server.highestChapterCleared;

    public bool IsCampBonfireInteractCompleted => ResolveCampBonfireInteractCompleted(Server.campTutorialDone, Local.campBonfireInteractCompleted);
    public bool IsDailyAttendanceCampIconUnlocked => Local.dailyAttendanceCampIconUnlocked;

    /// <summary>
    /// A finished camp tutorial counts as a used bonfire, even where the local flag was never set:
    /// true and false give true.
    /// </summary>
    public static bool ResolveCampBonfireInteractCompleted(bool campTutorialDone, bool interactCompleted) => campTutorialDone || interactCompleted;

    public void MarkCampBonfireInteractCompleted()
    {
        // Checks the stored flag and not the resolved property, so the first call still writes and
        // saves when the camp tutorial is already done.
        if (Local.campBonfireInteractCompleted) return;
        Local.campBonfireInteractCompleted = true;
        SaveNowIfAllowed();
    }

    /// <summary>
    /// True only for the call that unlocks the icon. Without save, the change stays in memory until
    /// something else saves.
    /// </summary>
    public bool UnlockDailyAttendanceCampIcon(bool save)
    {
        if (!Server.campTutorialDone || Local.dailyAttendanceCampIconUnlocked) return false;
        Local.dailyAttendanceCampIconUnlocked = true;
        if (save) SaveSoonIfAllowed();
        return true;
    }

    /// <summary>Whose guides are meant: the account that is signed in, or else the one that owns the save.</summary>
    public string StageGuideAccountScopeUid => AuthRuntimeContext.Instance.FirebaseUid is { Length: > 0 } uid ? uid : Local.lastKnownFirebaseUid;

    /// <summary>A guide that was interrupted comes again.</summary>
    public StageGuideOutcome GetStageGuideOutcome(string? guideId) =>
        FindStageGuide(guideId)?.outcome is { } outcome and (StageGuideOutcome.Completed or StageGuideOutcome.Skipped) ? outcome : StageGuideOutcome.None;

    /// <param name="expectedOwnerUid">Null for whoever plays now. Another account may have signed in since the guide began.</param>
    public bool RecordStageGuideOutcome(string? guideId, StageGuideOutcome outcome, string? expectedOwnerUid)
    {
        string owner = StageGuideAccountScopeUid;
        if (string.IsNullOrWhiteSpace(guideId) || outcome is not (StageGuideOutcome.Completed or StageGuideOutcome.Skipped) || !CanSave) return false;
        // If a guide began under account A and B is in scope when it ends, nothing is recorded, or
        // B would count as having seen it.
        if (!string.IsNullOrEmpty(expectedOwnerUid) && expectedOwnerUid != owner) return false;
        StageGuideRecordSave? record = FindStageGuide(guideId);
        if (record is null) Local.stageGuideRecords.Add(record = new() { guideId = guideId, ownerUid = owner });
        else if (record.outcome == outcome) return false;
        // Completed and Skipped may replace each other; only a repeated outcome returned before
        // this.
        record.outcome = outcome;
        SaveGame();
        return true;
    }

    /// <summary>
    /// Gives the stored record itself, so the caller's change lands in the save.
    /// </summary>
    StageGuideRecordSave? FindStageGuide(string? guideId)
    {
        string owner = StageGuideAccountScopeUid;
        return string.IsNullOrWhiteSpace(guideId) ? null : Local.stageGuideRecords.Find(record => record.guideId == guideId && record.ownerUid == owner);
    }
}
