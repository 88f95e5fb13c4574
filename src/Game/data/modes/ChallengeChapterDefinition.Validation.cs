/// <summary>What is wrong with a chapter. The first mistake is told, in the words of its log line.</summary>
public sealed partial class ChallengeChapterDefinition : IChecked, ICompleted
{
    public bool TryValidate(out string error)
    {
        error = FindMistake() ?? "";
        return error.Length == 0;
    }

    /// <summary>Before a run begins: every level needs its figures.</summary>
    public bool TryValidateForEntry(out string error)
    {
        error = FindMistake() ?? FindMissingLevel() ?? "";
        return error.Length == 0;
    }

    public void Complete() => checkpoints.Sort(static (one, other) => one.Floor.CompareTo(other.Floor));

    public void Check(ContentCheck check)
    {
        CheckBlanks(check);
        if (!TryValidate(out string error))
            check.Mistake(error);
        else if (!TryValidateForEntry(out error))
            check.Warn(error, nameof(levelTable));
        foreach (ChallengeChapterSegmentDefinition segment in segments)
            if (segment.floorCount != ChallengeRules.FloorsOfStage)
                check.Warn(
                    $"{segment.segmentId} has {segment.floorCount} floors, but every segment is played over "
                        + $"{ChallengeRules.FloorsOfStage}",
                    nameof(segments)
                );
    }

    /// <summary>A blank that nobody sees would part a chapter from its saved progress.</summary>
    void CheckBlanks(ContentCheck check)
    {
        string[] names =
        [
            chapterId,
            displayNameKey,
            leaderboardCategory,
            unlockCondition?.campaignChapterId ?? "",
            .. segments.Select(segment => segment.segmentId),
        ];
        foreach (string name in names)
            if (name != name.Trim())
                check.Mistake($"\"{name}\" begins or ends with a blank");
    }

    string? FindMissingLevel()
    {
        if (levelTable is null)
            return $"{chapterId}: 단계별 적 배율 테이블이 아직 지정되지 않았습니다.";
        for (int level = 1; level <= MaxChallengeLevel; level++)
            if (!levelTable.rows.Exists(row => row.level == level))
                return $"{chapterId}: 난이도 테이블에 {level}단계가 없습니다.";
        return null;
    }

    string? FindMistake()
    {
        if (string.IsNullOrWhiteSpace(chapterId))
            return "chapterId가 비어 있습니다.";
        if (!ChallengeChapterRuntime.IsAdditionalChapterId(chapterId))
            return $"{chapterId}: 기존 챕터 1 ID는 추가 챕터 에셋에 사용할 수 없습니다.";
        if (segments.Count == 0)
            return $"{chapterId}: 스테이지 구간이 없습니다.";
        HashSet<string> segmentIds = [];
        for (int i = 0; i < segments.Count; i++)
            if (FindMistake(segments[i], i + 1, segmentIds) is { } mistake)
                return mistake;
        if (maxChallengeLevel < 1)
            return $"{chapterId}: maxChallengeLevel은 1 이상이어야 합니다.";
        if (repeatRewardChallengeLevel < 0 || repeatRewardChallengeLevel > maxChallengeLevel)
            return $"{chapterId}: 반복 보상 단계가 0~{maxChallengeLevel} 범위를 벗어납니다.";
        if (string.IsNullOrWhiteSpace(unlockCondition?.campaignChapterId))
            return $"{chapterId}: 해금 캠페인 챕터 ID가 비어 있습니다.";
        HashSet<int> floors = [];
        foreach (ChallengeChapterCheckpointDefinition checkpoint in checkpoints)
        {
            if (checkpoint.Floor > TotalFloors)
                return $"{chapterId}: 체크포인트 {checkpoint.Floor}층이 전체 {TotalFloors}층 범위를 벗어납니다.";
            if (!floors.Add(checkpoint.Floor))
                return $"{chapterId}: 체크포인트 {checkpoint.Floor}층이 중복됩니다.";
        }
        return null;
    }

    string? FindMistake(ChallengeChapterSegmentDefinition segment, int number, HashSet<string> segmentIds)
    {
        if (segment.stageType == StageType.None)
            return $"{chapterId}: {number}번째 구간의 StageType이 None입니다.";
        if (string.IsNullOrWhiteSpace(segment.segmentId))
            return $"{chapterId}: {number}번째 구간의 segmentId가 비어 있습니다.";
        HashSet<StageType> stages = [segment.stageType];
        foreach (StageType stage in segment.alternativeStageTypes)
        {
            if (stage == StageType.None)
                return $"{chapterId}: {number}번째 구간의 랜덤 후보에 StageType.None이 포함되어 있습니다.";
            if (!stages.Add(stage))
                return $"{chapterId}: {number}번째 구간의 랜덤 테마 후보 '{stage}'가 중복됩니다.";
        }
        return segmentIds.Add(segment.segmentId) ? null : $"{chapterId}: segmentId '{segment.segmentId}'가 중복됩니다.";
    }
}
