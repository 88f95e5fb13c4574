/// <summary>A chapter of the wave mode. Its levels stand in order, the first one is level 1.</summary>
[Folder("modes/waves")]
public sealed class WaveModeChapterDefinition : ContentRecord, IChecked
{
    /// <summary>Saves and servers keep the progress under it.</summary>
    public string chapterId = "";
    public int chapterNumber = 1;
    public ChallengeChapterUnlockDefinition? unlockCondition = new();

    // What is written out stands in for a key without a text.
    public string displayNameKey = "";
    public string displayName = "웨이브 모드";
    public string descriptionKey = "";
    public string description = "밀려오는 적을 물리치고 모든 웨이브를 완료하세요.";
    public List<WaveModeStageDefinition> stages = [];

    public string ChapterId => chapterId;
    public int ChapterNumber => chapterNumber;
    public ChallengeChapterUnlockDefinition? UnlockCondition => unlockCondition;
    public string DisplayNameKey => displayNameKey;
    public string DisplayName => displayName;
    public string Description => description;
    public IReadOnlyList<WaveModeStageDefinition> Stages => stages;
    public int MaxChallengeLevel => stages.Count;

    public WaveModeStageDefinition? GetStage(int level) => stages.Find(stage => stage.level == level);

    /// <summary>The level above the highest one that was cleared.</summary>
    public int GetMaxUnlockedLevel(int highestClearedLevel) =>
        highestClearedLevel is >= 0 and < int.MaxValue
            ? Math.Min(highestClearedLevel + 1, Math.Max(1, stages.Count))
            : 1;

    public bool Validate(out string? issue)
    {
        issue = FindMistake();
        return issue is null;
    }

    public void Check(ContentCheck check)
    {
        if (FindMistake() is { } mistake)
            check.Mistake(mistake);
    }

    string? FindMistake()
    {
        if (
            string.IsNullOrWhiteSpace(chapterId)
            || chapterNumber < 1
            || stages.Count == 0
            || string.IsNullOrWhiteSpace(unlockCondition?.campaignChapterId)
        )
            return "챕터 ID, 번호, 해금 조건과 도전 단계가 필요합니다.";
        for (int i = 0; i < stages.Count; i++)
        {
            WaveModeStageDefinition stage = stages[i];
            if (stage.level != i + 1 || stage.roomPrefab is null || !stage.HasWaves || !stage.HasBossRoom)
                return $"{chapterId}: 단계는 1부터 순서대로 등록하고 맵과 WaveModeConfig를 연결해야 합니다.";
            if (
                stage.theme != StageType.None
                && StageTypeConverter.StageTypeToFlag(stage.theme) == StageTypeWithFlag.None
            )
                return $"{chapterId}/{stage.level}: 타일 테마가 있는 스테이지를 선택해야 합니다.";
            if (stage.firstClearRewards.Exists(reward => reward.amount < 1))
                return $"{chapterId}/{stage.level}: 보상 수량은 양수여야 합니다.";
        }
        return null;
    }
}
