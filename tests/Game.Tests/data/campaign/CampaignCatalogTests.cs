/*
 * Checks how the campaign catalog finds stages and settles their rules, first on small chapters
 * made by hand and then on the shipped catalog. The helper Chapter turns a list of numbers into
 * blocks of stages, and a stage index counts through these blocks in order. The tests by hand need
 * no running game, while the last one starts a GameDriver and compares the catalog with the
 * telemetry definitions, the texts and the StageManager. That last test fails when content is
 * added on one side only.
 */
using Engine;
using OutGame.Analytics;
using Xunit;

public sealed class CampaignCatalogTests
{
    /// <summary>
    /// The chapter has blocks of 5 and 10 stages, so index 4 ends block 0 and index 12 is stage 12
    /// - 5 = 7 of block 1. Index 15 is one past the end. A block of -1 stands for "no such stage".
    /// </summary>
    [Theory]
    [InlineData(0, 0, 0)]
    [InlineData(4, 0, 4)]
    [InlineData(12, 1, 7)]
    [InlineData(15, -1, 0)]
    [InlineData(-1, -1, 0)]
    public void Stages_count_through_all_blocks(int index, int block, int within)
    {
        CampaignChapterDefinition chapter = Chapter(5, 10);
        // Neither chapter is given an id, yet main_001 must resolve to the first one, so the first
        // match wins when ids are equal.
        var catalog = new CampaignCatalogData { chapters = [chapter, Chapter(1)] };
        Assert.Equal(
            block >= 0,
            catalog.TryResolve(
                new() { chapterId = "main_001", stageIndex = index },
                out CampaignChapterDefinition? found,
                out StageSetting? setting
            )
        );
        Assert.Same(block < 0 ? null : chapter.normalStageBlocks[block].stages[within], setting);
        // The chapter is handed out even when the call fails because the index lies past the end,
        // as for 15. Only a negative index leaves it null.
        Assert.Same(index < 0 ? null : chapter, found);
        // Ids are matched by case, so a capital letter finds nothing.
        Assert.Null(catalog.GetChapter("Main_001"));
    }

    [Fact]
    public void Hard_stages_can_be_announced_before_they_exist()
    {
        // With no hard blocks, the planned number serves as the count of hard stages. A count
        // above zero therefore doesn't prove that a stage can be played, and callers have to ask
        // HasStageContent.
        CampaignChapterDefinition chapter = Chapter(10);
        chapter.plannedHardStageCount = 20;
        Assert.Equal(
            (10, 20, false),
            (
                chapter.GetStageCount(CampaignDifficulty.Normal),
                chapter.GetStageCount(CampaignDifficulty.Hard),
                chapter.HasStageContent(CampaignDifficulty.Hard, 0)
            )
        );
        // The order starts at 1 and runs on from Normal to Hard: the first hard stage comes after
        // the 10 normal ones, 10 + 0 + 1 = 11.
        Assert.Equal(
            (1, 5, 11),
            (
                chapter.GetStarSeedRewardOrder(CampaignDifficulty.Normal, 0),
                chapter.GetStarSeedRewardOrder(CampaignDifficulty.Normal, 4),
                chapter.GetStarSeedRewardOrder(CampaignDifficulty.Hard, 0)
            )
        );
    }

    [Fact]
    public void A_stage_can_have_rules_of_its_own()
    {
        CampaignChapterDefinition chapter = Chapter(3);
        chapter.defaultSweepCombatPowerRatio = 0.5f;
        chapter.defaultObjectives = [new()];
        // Nodes are matched by stageIndex and not by their place in the list. Stage 0 has no node
        // at all and stage 2 has one that sets nothing, and both must behave alike.
        chapter.normalStageNodes =
        [
            new()
            {
                stageIndex = 1,
                sweepCombatPowerRatioOverride = 0.7f,
                objectives = [new(), new()],
            },
            new() { stageIndex = 2 },
        ];
        // The chapter's default of 0.5 comes out as 1, but the override of 0.7 stays as it is, so
        // the lower bound of 1 holds for the default alone.
        Assert.Equal(
            [1, 0.7f, 1],
            Enumerable.Range(0, 3).Select(stage => chapter.GetSweepCombatPowerRatio(CampaignDifficulty.Normal, stage))
        );
        // The two objectives of stage 1 replace the chapter's single one and aren't added to it,
        // which would give 3.
        Assert.Equal(
            [1, 2, 1],
            Enumerable.Range(0, 3).Select(stage => chapter.GetObjectives(CampaignDifficulty.Normal, stage).Count)
        );
    }

    /// <summary>
    /// The stage's own figure fits 210 × hp + 80 × attack, as in 1.5 × 210 + 1.2 × 80 = 411. The
    /// campaign's fits 200 × hp and ignores attack, as in 1.5 × 200 = 300. Negative multipliers
    /// give 0 and no negative power.
    /// </summary>
    [Theory]
    [InlineData(1, 1, 290, 200)]
    [InlineData(2, 0, 420, 400)]
    [InlineData(0, 0, 0, 0)]
    [InlineData(-1, -1, 0, 0)]
    [InlineData(1.5f, 1.2f, 411, 300)]
    public void Stronger_enemies_ask_for_a_stronger_player(float hp, float attack, int own, int inCampaign)
    {
        var setting = new StageSetting
        {
            stageType = StageType.Prison,
            enemyHpMultiplier = hp,
            enemyAtkMultiplier = attack,
        };
        Assert.Equal(
            (own, inCampaign),
            (setting.RecommendedCombatPower, new CampaignCatalogData().CalculateRecommendedCombatPower(setting))
        );
    }

    /// <summary>
    /// The bound is 290 × 2 = 580 and belongs to the powers that suffice. A recommended power or a
    /// ratio of 0 counts as not met, although any power would reach a bound of 0.
    /// </summary>
    [Theory]
    [InlineData(579, 290, 2, false)]
    [InlineData(580, 290, 2, true)]
    [InlineData(580, 0, 2, false)]
    [InlineData(580, 290, 0, false)]
    public void Power_is_measured_against_the_recommended(float power, int recommended, float ratio, bool meets) =>
        Assert.Equal(meets, CampaignCatalogData.MeetsRecommendedCombatPowerRatio(power, recommended, ratio));

    [Fact]
    public void Each_stage_of_the_campaign_can_be_played_and_is_harder_than_the_one_before()
    {
        using GameDriver driver = GameDriver.Start();
        CampaignCatalogData catalog = CampaignCatalogData.LoadDefault();
        // These counts are fixed here, so adding or removing a normal stage in either chapter
        // means changing them too.
        Assert.Equal(
            (50, 25),
            (
                catalog.GetChapter("main_001")?.GetStageCount(CampaignDifficulty.Normal),
                catalog.GetChapter("main_002")?.GetStageCount(CampaignDifficulty.Normal)
            )
        );
        // The variable before starts at 0 for each chapter and difficulty. The first stage thus
        // needs a power above 0, but it may be easier than the last stage of the chapter before.
        foreach (CampaignChapterDefinition chapter in catalog.chapters)
        foreach (CampaignDifficulty difficulty in Enum.GetValues<CampaignDifficulty>())
            for (int stage = 0, before = 0; stage < chapter.GetStageCount(difficulty); stage++)
            {
                Assert.True(chapter.TryGetStageSetting(difficulty, stage, out StageSetting? setting));
                // This reads the stored field recommendedCombatPower, not the property
                // RecommendedCombatPower worked out from the multipliers. Equal neighbours fail as
                // well.
                Assert.True(setting.recommendedCombatPower > before, $"{chapter} {difficulty} {stage}");
                before = setting.recommendedCombatPower;
            }
        // A stage without an event of its own would be missing in the telemetry, and nobody would see it.
        Assert.Equal(
            from chapter in catalog.chapters
            from stage in Enumerable.Range(0, chapter.GetStageCount(CampaignDifficulty.Normal))
            select (chapter.chapterId, stage),
            AnalyticsStageEventCatalog.Definitions.Select(static told => (told.ChapterId, told.StageIndex))
        );
        var texts = Game.Of<Texts>();
        Assert.All(catalog.chapters, chapter => Assert.NotNull(texts.Find(chapter.displayNameLocalizationKey)));
        Assert.Equal(50, driver.Find<StageManager>().gameChapters.Sum(block => block.stages.Count));
    }

    /// <summary>
    /// Each number is the count of stages in one block. Every stage is an object of its own, which
    /// lets Assert.Same tell neighbours apart.
    /// </summary>
    static CampaignChapterDefinition Chapter(params int[] blocks) =>
        new()
        {
            normalStageBlocks =
            [
                .. blocks.Select(count => new ChapterData
                {
                    stages =
                    [
                        .. Enumerable.Range(0, count).Select(_ => new StageSetting { stageType = StageType.Prison }),
                    ],
                }),
            ],
        };
}
