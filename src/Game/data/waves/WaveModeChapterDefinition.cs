/// <summary>A chapter of the wave mode. Its levels stand in order, the first one is level 1.</summary>
[Folder("modes/waves")]
public sealed class WaveModeChapterDefinition : ContentRecord, IChecked
{
    /// <summary>Saves and the server keep the progress under this.</summary>
    public string chapterId = "";
    public int chapterNumber = 1;
    public ChallengeChapterUnlockDefinition? unlockCondition = new();

    // The plain strings are shown where there is no text for their key.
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
    /// <summary>
    /// Also the highest level, since FindMistake wants the levels to run from 1 without a gap. It
    /// is 0 without stages, though GetMaxUnlockedLevel still gives 1 then.
    /// </summary>
    public int MaxChallengeLevel => stages.Count;

    /// <summary>
    /// Goes by the level written in the stage, not by its place in the list, and gives null for a
    /// level that no stage has.
    /// </summary>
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
        // Needs the other chapters, so it stands here and not in FindMistake, which Validate calls
        // as well and which sees this chapter alone.
        if (check.AllBefore(this).Any(other => other.chapterId == chapterId))
            check.Mistake($"another file has the chapter {chapterId}", nameof(chapterId));
    }

    string? FindMistake()
    {
        // A missing unlock condition becomes a null id here and fails the same test as a blank
        // one.
        if (
            string.IsNullOrWhiteSpace(chapterId)
            || chapterNumber < 1
            || stages.Count == 0
            || string.IsNullOrWhiteSpace(unlockCondition?.campaignChapterId)
        )
            return "the chapter needs an id, a number, an unlock condition and stages";
        for (int i = 0; i < stages.Count; i++)
        {
            WaveModeStageDefinition stage = stages[i];
            // The level must match the place in the list: the third stage has i = 2 and needs
            // level 3, so levels 1, 2, 4 fail at stage 3. MaxChallengeLevel and
            // GetMaxUnlockedLevel rely on this, as they only count the stages.
            if (stage.level != i + 1 || stage.roomPrefab is null || !stage.HasWaves || !stage.HasBossRoom)
                return $"{chapterId}: stage {i + 1} needs that level, a room, waves and a room for its boss";
            // None is allowed and leaves the rooms as they are. Any other theme needs a flag,
            // because TileThemeDatabase finds stage themes by comparing flags, and an empty flag
            // matches none.
            if (
                stage.theme != StageType.None
                && StageTypeConverter.StageTypeToFlag(stage.theme) == StageTypeWithFlag.None
            )
                return $"{chapterId}: {stage.theme}, the theme of stage {stage.level}, has no tiles";
            if (stage.firstClearRewards.Exists(reward => reward.amount < 1))
                return $"{chapterId}: stage {stage.level} has a reward of nothing";
        }
        return null;
    }
}
