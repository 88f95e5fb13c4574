/// <summary>How far the player ever came, and which rewards for it were taken.</summary>
public partial class SaveLoadDataManager
{
    /// <summary>When a floor is cleared. The caller saves.</summary>
    public void RecordBestSurviveFloorFromCurrentRunProgress()
    {
        // Both must hold for a run to be left out below: an additional chapter outside the classic
        // mode is still recorded.
        bool isClassic = CurrentGameMode == GameModeType.Classic, isAdditional = ChallengeChapterRuntime.IsAdditionalChapter(Progress.classicRun);
        if (isClassic && isAdditional || CurrentStage is StageType.None or StageType.Tutorial or StageType.Camp) return;
        StageManager? stage = StageManager.Instance;
        // The stage manager's displayed floor is used when there is one. Otherwise the index,
        // which starts at 0, is turned into a floor that starts at 1: index 4 gives floor 5.
        int floor = Math.Max(1, stage?.GetDisplayedCurrentFloor() ?? CurrentFloorInStage + 1);
        int? key = null;
        // Only the normal mode has a key. The route supplies it if it can, else the stage index
        // does; in other modes the record is kept for the stage type alone.
        if (CurrentGameMode == GameModeType.Normal && stage is not null)
            key = CampaignProgressService.TryGetSurvivalStageKey(ActiveRun.campaignRoute, out int known) ? known : CurrentStageIndex;
        RecordBestSurviveFloorForStage(CurrentStage, floor, key);
        if (isClassic && stage is not null && Progress.selectedEventModeLevel > 0) RecordChallengeBestFloor(Progress.selectedEventModeLevel, floor);
    }

    /// <param name="key">Tells apart the stages of the campaign that look the same.</param>
    public void RecordBestSurviveFloorForStage(StageType stageType, int floor1Based, int? key = null)
    {
        if (floor1Based <= 0 || stageType is StageType.None or StageType.Camp) return;
        // The local and the server's records are raised separately, since each may hold another
        // best. A best only rises: with 12 stored, floor 9 changes nothing and floor 15 makes it
        // 15.
        foreach (List<StageBestSurviveFloorSave> records in (ReadOnlySpan<List<StageBestSurviveFloorSave>>)[Local.bestSurviveFloorsByStage, Server.bestSurviveFloorsByStage])
        {
            if (FindBestFloor(records, stageType, key) is { } best) best.bestFloor1Based = Math.Max(best.bestFloor1Based, floor1Based);
            else records.Add(new() { stageType = stageType, bestFloor1Based = floor1Based, hasLinearStageKey = key is not null, linearStageKey = key ?? 0 });
        }
    }

    /// <summary>
    /// The two lists can differ, for example after one of them was replaced, so the higher floor of
    /// both counts.
    /// </summary>
    public int GetLocalBestSurviveFloor1Based(StageType stageType, int? key = null) =>
        Math.Max(BestFloor(Local.bestSurviveFloorsByStage, stageType, key), BestFloor(Server.bestSurviveFloorsByStage, stageType, key));

    public void RecordChallengeBestFloor(int challengeLevel, int floor1Based)
    {
        // Levels and floors both start at 1, so anything lower makes no record.
        if (challengeLevel < 1 || floor1Based < 1) return;
        if (Server.challengeBestFloors.Find(record => record.challengeLevel == challengeLevel) is { } best) best.bestFloor1Based = Math.Max(best.bestFloor1Based, floor1Based);
        else Server.challengeBestFloors.Add(new() { challengeLevel = challengeLevel, bestFloor1Based = floor1Based });
    }

    public int GetChallengeBestFloor(int challengeLevel) =>
        Math.Max(0, Server.challengeBestFloors.Find(record => record.challengeLevel == challengeLevel)?.bestFloor1Based ?? 0);

    /// <summary>A level that was cleared counts as paid out.</summary>
    public int GetClassicCheckpointClaimedThrough(int challengeLevel)
    {
        int claimed = Math.Max(0, Server.classicCheckpointClaimedThrough.Find(claim => claim.challengeLevel == challengeLevel)?.claimedThroughFloor ?? 0);
        // Clearing a level covers those below it: with 5 as the highest, level 3 counts as cleared
        // too. The check for 1 is needed because level 0 would otherwise count as cleared while
        // the highest is still 0.
        bool isCleared = challengeLevel >= 1 && Server.highestClassicChallengeCleared >= challengeLevel;
        return isCleared ? Math.Max(claimed, EventModeData.ClassicCheckpointFullClearFloor) : claimed;
    }

    /// <summary>
    /// Compares only the last checkpoint floor, so it relies on the floors being in ascending
    /// order.
    /// </summary>
    public bool HasRemainingClassicCheckpointRewards(int challengeLevel) => EventModeData.ClassicCheckpointFloors[^1] > GetClassicCheckpointClaimedThrough(challengeLevel);

    /// <summary>The caller saves.</summary>
    public void ApplyClassicCheckpointClaimedThrough(int challengeLevel, int floor)
    {
        if (challengeLevel < 1 || floor < 1) return;
        // The claimed floor only rises, so a late answer with a lower floor can't open rewards
        // again that were taken.
        if (Server.classicCheckpointClaimedThrough.Find(claim => claim.challengeLevel == challengeLevel) is { } known) known.claimedThroughFloor = Math.Max(known.claimedThroughFloor, floor);
        else Server.classicCheckpointClaimedThrough.Add(new() { challengeLevel = challengeLevel, claimedThroughFloor = floor });
    }

    public RoomMinimalSave? TryGetCurrentFloorRoomSave()
    {
        int floor = CurrentFloorInStage;
        if (Progress.currentStageData is not { } stage || floor < 0 || floor >= stage.roomSequence.Count) return null;
        // The floor is a position in the stage's sequence, but rooms are stored under a stable key
        // that has to be worked out first. The result is null without a stage, for a floor outside
        // the sequence, or when no room has that key.
        int key = StageManager.GetStableRoomSaveKeyForLinearFloor(floor, Progress);
        return Progress.rooms.Find(room => room.floorIndex == key);
    }

    /// <summary>
    /// The flag must agree with whether a key was given. Records without a key store 0 as theirs,
    /// so without the flag they would be taken for the stage with key 0.
    /// </summary>
    static StageBestSurviveFloorSave? FindBestFloor(List<StageBestSurviveFloorSave> records, StageType stageType, int? key) =>
        records.Find(record => record.stageType == stageType && record.hasLinearStageKey == key is not null && (key is null || record.linearStageKey == key));

    /// <summary>Without a key, one of the stage's campaign records will do.</summary>
    static int BestFloor(List<StageBestSurviveFloorSave> records, StageType stageType, int? key)
    {
        StageBestSurviveFloorSave? best = FindBestFloor(records, stageType, key);
        // Only reading falls back like this. Recording uses FindBestFloor directly, so a floor
        // without a key never raises a campaign record.
        if (key is null) best ??= records.Find(record => record.stageType == stageType);
        return Math.Max(0, best?.bestFloor1Based ?? 0);
    }
}
