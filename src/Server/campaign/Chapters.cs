namespace Server;

/// <summary>Looks up the chapters of the campaign and their stages in the content. Stages are counted from 0.</summary>
static class Chapters
{
    public static Chapter? Find(Account account, string id) =>
        account.Content.All<Chapter>().FirstOrDefault(chapter => chapter.chapterId == id);

    /// <summary>The stage in the content; null if there is none.</summary>
    public static Stage? FindStage(Account account, CampaignStageRoute route) =>
        Stages(account, route.chapterId, route.difficulty).ElementAtOrDefault(route.stageIndex);

    /// <summary>The index of the chapter's last normal stage.</summary>
    public static int LastNormal(Account account, string chapterId) =>
        Stages(account, chapterId, CampaignDifficulty.Normal).Count() - 1;

    /// <summary>
    /// How many times the recommended combat power a hero needs to receive all stars of a stage without playing it.
    /// </summary>
    public static float PowerRatio(Account account, CampaignStageRoute route)
    {
        Chapter chapter = Find(account, route.chapterId)!; // Callers have looked up the stage before.
        return NodeOf(chapter, route) is { sweepCombatPowerRatioOverride: > 0 and var own }
            ? own
            : Math.Max(1, chapter.defaultSweepCombatPowerRatio);
    }

    /// <summary>The index of the block of stages that ends with this stage; null if none does.</summary>
    public static int? BlockEndedBy(Account account, CampaignStageRoute route)
    {
        List<StageBlock> blocks = Find(account, route.chapterId)?.BlocksOf(route.difficulty) ?? [];
        int stages = 0;
        for (int block = 0; block < blocks.Count; block++)
        {
            stages += blocks[block].stages.Count;
            if (route.stageIndex == stages - 1)
                return block;
        }
        return null;
    }

    /// <summary>
    /// The objectives of a stage, which give a star each; none if the content no longer has its chapter.
    /// </summary>
    public static List<StageObjective> Objectives(Account account, CampaignStageRoute route)
    {
        if (Find(account, route.chapterId) is not { } chapter)
            return [];
        return NodeOf(chapter, route) is { objectives: { Count: > 0 } own } ? own : chapter.defaultObjectives;
    }

    /// <summary>
    /// The objectives of all stages, as the game reads them: the usual ones, which count in every chapter, and those of
    /// each stage that has others.
    /// </summary>
    public static CampaignStageObjectiveCatalog Catalog(Account account)
    {
        List<StageObjective> usual = Find(account, Campaign.FirstChapterId)!.defaultObjectives; // Always there.
        var catalog = new CampaignStageObjectiveCatalog { version = "1", defaultObjectives = Rules(usual) };
        foreach (Chapter chapter in account.Content.All<Chapter>())
            for (int stage = 0; stage <= LastNormal(account, chapter.chapterId); stage++)
            {
                var route = new CampaignStageRoute { chapterId = chapter.chapterId, stageIndex = stage };
                List<StageObjective> own = Objectives(account, route);
                if (!own.SequenceEqual(usual))
                    catalog.stageOverrides.Add(new() { route = route, objectives = Rules(own) });
            }
        return catalog;
    }

    static StageNode? NodeOf(Chapter chapter, CampaignStageRoute route) =>
        chapter.normalStageNodes.Find(node => node.stageIndex == route.stageIndex);

    static List<CampaignStageObjectiveRule> Rules(List<StageObjective> objectives) =>
        [
            .. objectives.Select(objective => new CampaignStageObjectiveRule
            {
                type = (int)objective.type,
                intValue = objective.intValue,
            }),
        ];

    static IEnumerable<Stage> Stages(Account account, string chapterId, CampaignDifficulty difficulty) =>
        Find(account, chapterId)?.BlocksOf(difficulty).SelectMany(block => block.stages) ?? [];
}
