using System.Globalization;

/// <summary>
/// How far the player has ever come, and which rewards he has taken for that. Callers save the game themselves after a
/// change.
/// </summary>
public sealed class BestFloors(SaveLoadDataManager save)
{
    // The keys of routes begin above all numbers of stages that are counted without chapters, which are keys too.
    const int MostStages = 5000,
        MostChapters = 100_000,
        FirstRouteKey = 1_000_000;

    ServerAuthorityData Server => save.Server;

    /// <summary>The key of a stage of the campaign; null if it can't have one.</summary>
    public static int? KeyOf(CampaignStageRoute? route)
    {
        if (route is not { IsValid: true, stageIndex: < MostStages })
            return null;
        string chapter = route.chapterId[(route.chapterId.LastIndexOf('_') + 1)..];
        if (
            chapter.Length == route.chapterId.Length
            || !int.TryParse(chapter, NumberStyles.None, CultureInfo.InvariantCulture, out int number)
            || number is < 1 or > MostChapters
        )
            return null;
        // Each chapter has a range for its normal stages and one for the hard ones.
        int range = 2 * number + (route.difficulty == CampaignDifficulty.Hard ? 1 : 0);
        return FirstRouteKey + range * MostStages + route.stageIndex;
    }

    /// <summary>Called when a floor is cleared.</summary>
    public void RecordRun()
    {
        GameModeType mode = save.CurrentGameMode;
        StageType type = save.CurrentStage;
        bool isClassic = mode == GameModeType.Classic;
        if (
            isClassic && ChallengeChapterRuntime.IsAdditionalChapter(save.Progress.classicRun)
            || type is StageType.None or StageType.Tutorial or StageType.Camp
        )
            return;
        int floor = StageManager.Instance.GetDisplayedCurrentFloor();
        int? key = null;
        if (mode == GameModeType.Normal)
            key = KeyOf(save.ActiveRun.campaignRoute) ?? save.CurrentStageIndex;
        Record(type, floor, key);
        if (isClassic)
            RecordChallenge(save.Progress.selectedEventModeLevel, floor);
    }

    /// <param name="floor">The first is 1.</param>
    /// <param name="key">Tells apart the stages of the campaign that look the same.</param>
    public void Record(StageType stage, int floor, int? key = null)
    {
        if (floor <= 0 || stage is StageType.None or StageType.Camp)
            return;
        Raise(save.Local.bestSurviveFloorsByStage, stage, floor, key);
        Raise(Server.bestSurviveFloorsByStage, stage, floor, key);
    }

    /// <summary>0 for none.</summary>
    public int Of(StageType stage, int? key = null) =>
        Math.Max(
            Best(save.Local.bestSurviveFloorsByStage, stage, key),
            Best(Server.bestSurviveFloorsByStage, stage, key)
        );

    public void RecordChallenge(int level, int floor)
    {
        if (level < 1 || floor < 1)
            return;
        if (Server.challengeBestFloors.Find(record => record.challengeLevel == level) is { } best)
            best.bestFloor1Based = Math.Max(best.bestFloor1Based, floor);
        else
            Server.challengeBestFloors.Add(new() { challengeLevel = level, bestFloor1Based = floor });
    }

    public int OfChallenge(int level) =>
        Math.Max(0, Server.challengeBestFloors.Find(record => record.challengeLevel == level)?.bestFloor1Based ?? 0);

    /// <summary>
    /// The floor up to which a challenge's rewards were taken. A level that was cleared counts as paid out.
    /// </summary>
    public int PaidThrough(int level)
    {
        int claimed = Math.Max(
            0,
            Server.classicCheckpointClaimedThrough.Find(claim => claim.challengeLevel == level)?.claimedThroughFloor
                ?? 0
        );
        bool isCleared = level >= 1 && Server.highestClassicChallengeCleared >= level;
        return isCleared ? Math.Max(claimed, EventModeData.ClassicCheckpointFullClearFloor) : claimed;
    }

    public bool HasUnpaid(int level) => EventModeData.ClassicCheckpointFullClearFloor > PaidThrough(level);

    public void SetPaidThrough(int level, int floor)
    {
        if (level < 1 || floor < 1)
            return;
        if (Server.classicCheckpointClaimedThrough.Find(claim => claim.challengeLevel == level) is { } known)
            known.claimedThroughFloor = Math.Max(known.claimedThroughFloor, floor);
        else
            Server.classicCheckpointClaimedThrough.Add(new() { challengeLevel = level, claimedThroughFloor = floor });
    }

    /// <summary>
    /// Takes over what the server knows of stages: only what is higher than the floors known here, or all of it in
    /// their place.
    /// </summary>
    public void Take(List<SaveSnapshotBestSurviveFloorEntry> told, bool replacesAll)
    {
        List<StageBestSurviveFloorSave> known = replacesAll ? [] : Server.bestSurviveFloorsByStage;
        foreach (SaveSnapshotBestSurviveFloorEntry one in told.Where(static one => one.bestFloor1Based > 0))
            Raise(known, (StageType)one.stageType, one.bestFloor1Based, key: null);
        if (!replacesAll)
            return;
        Server.bestSurviveFloorsByStage = known;
        save.Local.bestSurviveFloorsByStage = known.ConvertAll(static best => new StageBestSurviveFloorSave
        {
            stageType = best.stageType,
            bestFloor1Based = best.bestFloor1Based,
        });
    }

    /// <summary>
    /// Takes over what the server knows of challenges. Unless all is replaced, floors that only this device has seen
    /// stay.
    /// </summary>
    /// <returns>Whether this device knows floors that the server doesn't.</returns>
    public bool TakeChallenges(List<SaveSnapshotChallengeBestFloorEntry> told, bool replacesAll)
    {
        if (replacesAll)
            Server.challengeBestFloors.Clear();
        foreach (SaveSnapshotChallengeBestFloorEntry one in told)
            RecordChallenge(one.challengeLevel, one.bestFloor1Based);
        return Server.challengeBestFloors.Exists(best =>
            !told.Exists(one =>
                one.challengeLevel == best.challengeLevel && one.bestFloor1Based >= best.bestFloor1Based
            )
        );
    }

    public void TakePaidThrough(List<SaveSnapshotClassicCheckpointClaimEntry> told, bool replacesAll)
    {
        if (replacesAll)
            Server.classicCheckpointClaimedThrough.Clear();
        foreach (SaveSnapshotClassicCheckpointClaimEntry one in told)
            SetPaidThrough(one.challengeLevel, one.claimedThroughFloor);
    }

    internal static void Raise(List<StageBestSurviveFloorSave> records, StageType stage, int floor, int? key)
    {
        if (Find(records, stage, key) is { } best)
            best.bestFloor1Based = Math.Max(best.bestFloor1Based, floor);
        else
            records.Add(
                new()
                {
                    stageType = stage,
                    bestFloor1Based = floor,
                    hasLinearStageKey = key is not null,
                    linearStageKey = key ?? 0,
                }
            );
    }

    static StageBestSurviveFloorSave? Find(List<StageBestSurviveFloorSave> records, StageType stage, int? key) =>
        records.Find(record =>
            record.stageType == stage
            && record.hasLinearStageKey == key is not null
            && (key is null || record.linearStageKey == key)
        );

    /// <summary>Without a key, one of the stage's campaign records will do.</summary>
    static int Best(List<StageBestSurviveFloorSave> records, StageType stage, int? key)
    {
        StageBestSurviveFloorSave? best = Find(records, stage, key);
        if (key is null)
            best ??= records.Find(record => record.stageType == stage);
        return Math.Max(0, best?.bestFloor1Based ?? 0);
    }
}
