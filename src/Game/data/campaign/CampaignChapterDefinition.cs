using System.Diagnostics.CodeAnalysis;

/// <summary>A chapter of the campaign. Its stages are counted from 0 through all blocks of a difficulty.</summary>
[Folder("campaign/chapters")]
public sealed class CampaignChapterDefinition : ContentRecord, IChecked
{
    const string NotThreeStars = "the map shows three stars for each stage, so there must be three goals";

    public string chapterId = "main_001";
    public string displayName = "";
    public string displayNameLocalizationKey = "";
    public List<ChapterData> normalStageBlocks = [];
    public List<ChapterData> hardStageBlocks = [];

    // The places of the stages in the scale of star seeds. 0 for the usual order: first the normal stages, then the
    // hard.
    public int normalStarSeedRewardStartOrderOverride;
    public int hardStarSeedRewardStartOrderOverride;
    public int starSeedRewardOrderStepOverride;

    /// <summary>How many hard stages are announced while there are none yet.</summary>
    public int plannedHardStageCount;

    /// <summary>
    /// How many times stronger than recommended a player must be to clear a stage without playing it.
    /// </summary>
    public float defaultSweepCombatPowerRatio = 4;
    public List<CampaignStageObjectiveDefinition> defaultObjectives = [];
    public List<CampaignStageNodeDefinition> normalStageNodes = [];
    public List<CampaignStageNodeDefinition> hardStageNodes = [];

    public int GetStageCount(CampaignDifficulty difficulty)
    {
        int count = Blocks(difficulty).Sum(block => block.stages.Count);
        return count == 0 && difficulty == CampaignDifficulty.Hard ? Math.Max(0, plannedHardStageCount) : count;
    }

    public bool HasStageContent(CampaignDifficulty difficulty, int stageIndex) =>
        TryGetStageSetting(difficulty, stageIndex, out _);

    public bool TryGetStageSetting(
        CampaignDifficulty difficulty,
        int stageIndex,
        [NotNullWhen(true)] out StageSetting? setting
    )
    {
        setting = null;
        if (FindBlock(difficulty, ref stageIndex) is { } block)
            setting = block.GetStageSetting(stageIndex);
        return setting is not null;
    }

    /// <summary>The stages to which that one belongs; null when the chapter has no such stage.</summary>
    public ChapterData? GetBlock(CampaignDifficulty difficulty, int stageIndex) =>
        FindBlock(difficulty, ref stageIndex);

    public CampaignStageNodeDefinition? GetStageNode(CampaignDifficulty difficulty, int stageIndex) =>
        (difficulty == CampaignDifficulty.Hard ? hardStageNodes : normalStageNodes).Find(node =>
            node.stageIndex == stageIndex
        );

    public IReadOnlyList<CampaignStageObjectiveDefinition> GetObjectives(
        CampaignDifficulty difficulty,
        int stageIndex
    ) => GetStageNode(difficulty, stageIndex) is { objectives: { Count: > 0 } own } ? own : defaultObjectives;

    public float GetSweepCombatPowerRatio(CampaignDifficulty difficulty, int stageIndex) =>
        GetStageNode(difficulty, stageIndex) is { sweepCombatPowerRatioOverride: > 0 and float own }
            ? own
            : Math.Max(1, defaultSweepCombatPowerRatio);

    /// <summary>The place of a stage in the scale of star seeds: the higher it is, the more of them it pays.</summary>
    public int GetStarSeedRewardOrder(CampaignDifficulty difficulty, int stageIndex) =>
        StarSeedReward.Order(
            difficulty,
            stageIndex,
            GetStageCount(CampaignDifficulty.Normal),
            normalStarSeedRewardStartOrderOverride,
            hardStarSeedRewardStartOrderOverride,
            starSeedRewardOrderStepOverride
        );

    public void Check(ContentCheck check)
    {
        foreach (
            (CampaignDifficulty difficulty, List<CampaignStageNodeDefinition> nodes, string field) in new[]
            {
                (CampaignDifficulty.Normal, normalStageNodes, nameof(normalStageNodes)),
                (CampaignDifficulty.Hard, hardStageNodes, nameof(hardStageNodes)),
            }
        )
            for (int i = 0; i < nodes.Count; i++)
                if (nodes[i].stageIndex < 0 || nodes[i].stageIndex >= GetStageCount(difficulty))
                    check.Mistake($"there is no {difficulty} stage {nodes[i].stageIndex}", field, i);
                else if (nodes[i].objectives.Count is not (0 or CampaignProgressService.MostStars))
                    check.Mistake(NotThreeStars, field, i);
        if (normalStageBlocks.Count > 0 && defaultObjectives.Count != CampaignProgressService.MostStars)
            check.Mistake(NotThreeStars, nameof(defaultObjectives));
    }

    /// <param name="stageIndex">Counted in the chapter, and then in the block.</param>
    ChapterData? FindBlock(CampaignDifficulty difficulty, ref int stageIndex)
    {
        foreach (ChapterData block in Blocks(difficulty))
        {
            if (stageIndex < block.stages.Count)
                return block;
            stageIndex -= block.stages.Count;
        }
        return null;
    }

    List<ChapterData> Blocks(CampaignDifficulty difficulty) =>
        difficulty == CampaignDifficulty.Hard ? hardStageBlocks : normalStageBlocks;
}
