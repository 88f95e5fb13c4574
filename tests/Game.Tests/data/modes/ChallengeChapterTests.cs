/*
 * Checks the chapters of the challenge mode: their ids, the floors of a run, the drawing of
 * stages, and the mistakes found in their definitions. The helper Chapter gives a valid chapter of
 * two segments, and most tests spoil or change one thing in it. Mistakes are looked for in two
 * places, by TryValidateForEntry on a finished definition and by reading content files planted in
 * a folder. The two differ in how strict they are: a missing table of levels bars entry but is
 * only a warning when read.
 */
using Engine;
using Xunit;

public sealed class ChallengeChapterTests
{
    /// <summary>
    /// classic_001 is the first chapter and so not an additional one. Blanks around an id are cut
    /// off before it is judged, which is why " 2-b_ " passes and " classic_001 " doesn't. Capitals,
    /// dots and a leading _ or - are refused.
    /// </summary>
    [Theory]
    [InlineData("classic_001", false)]
    [InlineData(" classic_001 ", false)]
    [InlineData("Classic_002", false)]
    [InlineData("_a", false)]
    [InlineData("-a", false)]
    [InlineData("", false)]
    [InlineData(null, false)]
    [InlineData("a.b", false)]
    [InlineData("classic_002", true)]
    [InlineData(" 2-b_ ", true)]
    public void Only_plain_names_are_chapters_of_their_own(string? id, bool isOne)
    {
        var run = new ClassicRunState { chapterId = id ?? "" };
        // An id that isn't accepted leads back to classic_001 instead of failing, and an accepted
        // one is returned without its blanks.
        Assert.Equal(
            (isOne, isOne ? id?.Trim() : "classic_001"),
            (ChallengeChapterRuntime.IsAdditionalChapterId(id), ChallengeChapterRuntime.GetEffectiveChapterId(run))
        );
    }

    /// <summary>
    /// The limit of 64 is itself allowed.
    /// </summary>
    [Fact]
    public void A_name_has_at_most_64_letters() =>
        Assert.Equal(
            (true, false),
            (
                ChallengeChapterRuntime.IsAdditionalChapterId(new('a', 64)),
                ChallengeChapterRuntime.IsAdditionalChapterId(new('a', 65))
            )
        );

    [Fact]
    public void A_run_has_ten_floors_for_each_stage()
    {
        // Without a chapter or chosen stages there are 4 segments, hence 4 × 10 = 40 floors. Two
        // chosen stages give 20.
        Assert.Equal(
            (4, 40),
            (ChallengeChapterRuntime.GetSegmentCount(null), ChallengeChapterRuntime.GetTotalFloors(new()))
        );
        Assert.Equal(
            20,
            ChallengeChapterRuntime.GetTotalFloors(new() { selectedStages = [StageType.Prison, StageType.Sewer] })
        );
    }

    /// <summary>
    /// The segments have 10 and 5 floors. Floors count from 1 and segments from 0, so floor 12 is
    /// the second floor of segment 1, 12 - 10 = 2. The last floor of a segment has the boss, and
    /// floors 0 and 16 lie outside.
    /// </summary>
    [Theory]
    [InlineData(0, -1, 0, false)]
    [InlineData(10, 0, 10, true)]
    [InlineData(12, 1, 2, false)]
    [InlineData(15, 1, 5, true)]
    [InlineData(16, -1, 0, false)]
    public void A_floor_lies_in_a_segment(int floor, int segment, int within, bool isBoss)
    {
        ChallengeChapterDefinition chapter = Chapter();
        chapter.segments[1].floorCount = 5;
        Assert.Equal(segment >= 0, chapter.TryResolveFloor(floor, out ChallengeChapterFloor found));
        if (segment >= 0)
            Assert.Equal(
                new ChallengeChapterFloor(floor, segment, within, chapter.segments[segment].stageType, isBoss),
                found
            );
    }

    [Fact]
    public void Stages_are_drawn_among_those_that_are_named()
    {
        ChallengeChapterDefinition chapter = Chapter();
        // None is passed over and names given twice are allowed here, though TryValidateForEntry
        // refuses them. Prison is the segment's own stage and can be drawn beside the
        // alternatives.
        chapter.segments[0].alternativeStageTypes =
        [
            StageType.None,
            StageType.Prison,
            StageType.Garden,
            StageType.Garden,
        ];
        // A segment without any stage adds nothing to the run, so Assert.Single below expects one
        // stage from two segments.
        chapter.segments[1].stageType = StageType.None;
        HashSet<StageType> drawn = [];
        // Negative seeds must work as well. Forty seeds are enough to see both stages come up.
        for (int seed = -20; seed < 20; seed++)
        {
            drawn.Add(Assert.Single(ChallengeChapterRuntime.BuildStages(chapter, seed)));
            // The same seed has to give the same stages each time.
            Assert.Equal(
                ChallengeChapterRuntime.BuildStages(chapter, seed),
                ChallengeChapterRuntime.BuildStages(chapter, seed)
            );
        }
        Assert.Equal([StageType.Prison, StageType.Garden], drawn.Order());
        // Seed 0 is treated as seed 1.
        Assert.Equal(ChallengeChapterRuntime.BuildStages(chapter, 1), ChallengeChapterRuntime.BuildStages(chapter, 0));
    }

    /// <summary>
    /// Each row holds a change to the valid chapter and the message it must lead to, and an empty
    /// message means that the chapter is valid. Segments are numbered from 1 in messages. A
    /// checkpoint stands at floor 10 unless told otherwise, so two new ones collide, and 21 lies
    /// behind the 2 × 10 floors.
    /// </summary>
    public static TheoryData<Action<ChallengeChapterDefinition>, string> Wrong =>
        new()
        {
            { _ => { }, "" },
            { chapter => chapter.chapterId = " ", "chapterId is empty." },
            { chapter => chapter.chapterId = "classic_001", "classic_001 is the name of the first chapter." },
            {
                chapter => chapter.chapterId = "Test",
                "Test: chapterId may be 64 small letters, digits, _ and -, and begins with none of the last two."
            },
            { chapter => chapter.segments.Clear(), "test has no segments." },
            { chapter => chapter.segments[1].stageType = StageType.None, "test: segment 2 has no stage." },
            {
                chapter => chapter.segments[0].alternativeStageTypes = [StageType.Prison],
                "test: segment 1 names the stage Prison twice."
            },
            { chapter => chapter.segments[1].segmentId = "a", "test: two segments are called a." },
            {
                chapter => chapter.repeatRewardChallengeLevel = 5,
                "test: repeatRewardChallengeLevel must lie between 0 and 4."
            },
            { chapter => chapter.unlockCondition = null, "test: unlockCondition names no chapter of the campaign." },
            { chapter => chapter.checkpoints = [new(), new()], "test: checkpoint 10 stands there twice." },
            {
                chapter => chapter.checkpoints = [new() { floor = 21 }],
                "test: checkpoint 21 lies behind the last floor, 20."
            },
            { chapter => chapter.levelTable = null, "test has no table of levels." },
            { chapter => chapter.levelTable.rows.RemoveAt(2), "test: the table of levels lacks level 3." },
        };

    [Theory, MemberData(nameof(Wrong))]
    public void The_first_mistake_is_told(Action<ChallengeChapterDefinition> spoil, string error)
    {
        // Each case gets a chapter of its own, since the change is made in place.
        ChallengeChapterDefinition chapter = Chapter();
        spoil(chapter);
        Assert.Equal(error.Length == 0, chapter.TryValidateForEntry(out string found));
        Assert.Equal(error, found);
    }

    [Fact]
    public void An_odd_number_of_floors_is_a_warning_at_its_line()
    {
        using var folder = new PlantedContent(typeof(StageManager).Assembly);
        Content content = folder
            .With(
                "modes/challenges/odd.json",
                """
                {
                  "chapterId": "odd_2",
                  "unlockCondition": { "campaignChapterId": "main_001" },
                  "segments": [{ "segmentId": "a", "stageType": "Prison", "floorCount": 15 }]
                }
                """
            )
            .Read(new TemplateFormat());
        Assert.Empty(content.Mistakes);
        // The warning about the whole chapter points to the line where its object begins, and the
        // one about the floors to the line of the segment.
        Assert.Equal(
            [
                "modes/challenges/odd.json:1: odd_2 has no table of levels.",
                "modes/challenges/odd.json:4: a has 15 floors, but every segment is played over 10",
            ],
            content.Warnings.Select(warning => warning.ToString())
        );
    }

    [Fact]
    public void Blanks_around_names_are_mistakes_and_the_order_of_checkpoints_is_none()
    {
        using var folder = new PlantedContent(typeof(StageManager).Assembly);
        Content content = folder
            .With(
                "modes/challenges/late.json",
                """
                {
                  "chapterId": " late_2 ",
                  "unlockCondition": { "campaignChapterId": "main_001" },
                  "segments": [{ "segmentId": "a ", "stageType": "Prison" },
                    { "segmentId": "b", "stageType": "Sewer" }],
                  "checkpoints": [{ "floor": 20 }, { "floor": 10 }]
                }
                """
            )
            .Read(new TemplateFormat());
        // TryValidateForEntry isn't asked here. Reading the file already reports the blanks that
        // IsAdditionalChapterId would cut off.
        Assert.Equal(
            [
                "modes/challenges/late.json:1: \" late_2 \" begins or ends with a blank",
                "modes/challenges/late.json:1: \"a \" begins or ends with a blank",
            ],
            content.Mistakes.Select(mistake => mistake.ToString())
        );
        // The chapter is fetched by the name of its file, late, and not by its chapterId.
        // Checkpoints gives the floors in rising order, though the file lists 20 first.
        Assert.Equal(
            [10, 20],
            content.Get<ChallengeChapterDefinition>("late").Checkpoints.Select(checkpoint => checkpoint.Floor)
        );
    }

    /// <summary>
    /// This must stay valid, or the first row of Wrong fails. The table needs a row for each level
    /// up to maxChallengeLevel, and the first row keeps its default level, 1. The segments keep
    /// their default of 10 floors.
    /// </summary>
    static ChallengeChapterDefinition Chapter() =>
        new()
        {
            chapterId = "test",
            maxChallengeLevel = 4,
            repeatRewardChallengeLevel = 4,
            unlockCondition = new() { campaignChapterId = "main_001" },
            segments =
            [
                new() { segmentId = "a", stageType = StageType.Prison },
                new() { segmentId = "b", stageType = StageType.Sewer },
            ],
            levelTable = new() { rows = [new(), new() { level = 2 }, new() { level = 3 }, new() { level = 4 }] },
        };
}
