/*
 * Plants small lesson files, reads them and compares the reported mistakes word for word, and then
 * checks the game's real lessons for lights that have no tile. Both theories go through Read,
 * which puts a single text named "line" beside the lessons and returns the messages of all
 * mistakes. They compare whole lists, so a further mistake fails a case as surely as a missing
 * one.
 */
using Xunit;

public sealed class LessonContentTests
{
    /// <summary>
    /// Shared by three cases that break the same rule in different ways: without "begins", with
    /// "afterLesson" and with "kind".
    /// </summary>
    const string Gate = "opensGateOf: the gate might stay shut with \"kind\" or \"afterLesson\", or without \"begins\"";

    /// <summary>
    /// With too few lines a lesson would fail halfway, or never begin and keep its gate shut. Nobody would read further
    /// ones.
    /// </summary>
    [Theory]
    [InlineData("AfterFloorClear", null, 0, 1)]
    [InlineData("AstraContentUnlock", "SeedTour", 4, 5)]
    [InlineData("HeroPickUp", "HeroTour", 2, 3)]
    [InlineData("BreakObstacle", "BoxLesson", 2, 1)]
    public void A_lesson_with_too_few_or_too_many_lines_is_refused(string step, string? kind, int lines, int said)
    {
        // BreakObstacle with two lines must give "messages: this lesson says 1, found 2". The same
        // lesson with one line must give nothing, which shows that the count was its only mistake.
        Assert.Equal([$"messages: this lesson says {said}, found {lines}"], ReadWith(lines));
        Assert.Empty(ReadWith(said));

        IEnumerable<string> ReadWith(int count)
        {
            // Without a kind the whole field is left out. Otherwise it ends in a comma, so that
            // "messages" can follow it.
            string ofKind = kind is null ? "" : $"\"kind\": \"{kind}\", ",
                messages = string.Join(", ", Enumerable.Repeat("\"line\"", count));
            // Only the doubled braces insert a value; the single ones belong to the JSON. A count
            // of 0 gives an empty list of messages.
            return Read($$"""{ "{{step}}": { {{ofKind}}"messages": [{{messages}}] } }""");
        }
    }

    /// <summary>
    /// Each case holds one mistake, and whatever else it contains must pass. In the first,
    /// AfterPickaxe and Bless2 wait for the same signal, and the message names the one that takes
    /// it; the Bless between them adds no mistake.
    /// </summary>
    [Theory]
    [InlineData(
        """
            {
              "AfterPickaxe": { "begins": { "onSignal": "PickaxeUsed" }, "messages": ["line"] },
              "Bless": { "kind": "BlessingLesson", "begins": { "withBlessing": 1 }, "messages": ["line"] },
              "Bless2": { "begins": { "onSignal": "PickaxeUsed" }, "messages": ["line"] }
            }
            """,
        "begins: AfterPickaxe begins then, so this lesson never would"
    )]
    [InlineData("""{ "Floor3Clear": { "opensGateOf": "Tutorial3", "messages": ["line"] } }""", Gate)]
    [InlineData(
        """
            {
              "Floor3Clear": {
                "begins": { "afterBlessing": 3 }, "opensGateOf": "Tutorial3", "afterLesson": "Bless",
                "messages": ["line"]
              }
            }
            """,
        Gate
    )]
    [InlineData(
        """
            {
              "Pickaxe": {
                "kind": "PickaxeLesson", "begins": { "afterBlessing": 1 }, "opensGateOf": "Tutorial2",
                "messages": ["line"]
              }
            }
            """,
        Gate
    )]
    [InlineData(
        """{ "Floor3Clear": { "begins": { "afterRoom": "Tutorial3" }, "messages": ["line"] } }""",
        "afterRoom: Tutorial3 has no foes, so there is no fight to win"
    )]
    [InlineData(
        """{ "Floor4Clear": { "begins": { "afterRoom": "Tutorial5" }, "messages": ["line"] } }""",
        "afterRoom: the first cards follow Tutorial5, and would cut it short"
    )]
    [InlineData(
        """{ "Bless": { "begins": { "withBlessing": 1 }, "messages": ["line"] } }""",
        "begins: the board would hide a remark, so this lesson needs a \"kind\""
    )]
    [InlineData(
        """{ "Bless": { "kind": "PickaxeLesson", "begins": { "overBoard": 1 }, "messages": ["line"] } }""",
        "overBoard: over the first board a hand shows what to do, and nothing else"
    )]
    [InlineData(
        """{ "Bless": { "kind": "CurseLesson", "begins": { "overBoard": 4 }, "messages": ["line"] } }""",
        "begins: this lesson explains what is there with \"overBoard\": 3"
    )]
    [InlineData(
        """{ "Bless": { "kind": "LineLesson", "begins": { "overBoard": 3 }, "messages": ["line", "line"] } }""",
        "begins: this lesson explains what is there with \"overBoard\": 4"
    )]
    [InlineData(
        """{ "WakeUp2": { "begins": { "withRoom": "Tutorial2", "afterBlessing": 1 }, "messages": ["line"] } }""",
        "a lesson begins at one moment: expected a single field"
    )]
    [InlineData(
        """{ "Floor9Clear": { "messages": ["line"] } }""",
        "expected a word of TutorialStepType, found \"Floor9Clear\""
    )]
    [InlineData(
        """{ "Bless2": { "messages": ["line"], "nextMilestoneType": "GetBless" } }""",
        "nextMilestoneType: GetBless has no text in TutorialMilestoneUI: \"Tutorial_2_Dialogue_4\""
    )]
    public void A_lesson_that_could_never_begin_or_lacks_its_goal_is_refused(string lessons, string mistake) =>
        Assert.Equal([mistake], Read(lessons));

    /// <summary>Or nobody would see them. Only two need none.</summary>
    [Fact]
    public void Lights_that_lessons_switch_on_have_their_places()
    {
        using GameDriver driver = GameDriver.Start("ground");
        // Tiles without a trigger give null here, which matches no lesson's light. The query isn't
        // stored, so it runs again for each light that is looked up below.
        IEnumerable<TutorialFloorTriggerType?> marked = driver
            .Content.All<RoomLegend>()
            .SelectMany(static legend => legend.tiles.Values)
            .SelectMany(static tiles => tiles)
            .Select(static tile => tile.Get<TutorialEffectTrigger>()?.triggerType);
        // The list must be exactly these two, in the order of the lessons. A new light without a
        // tile would add a third, and a tile for one of these would take it away.
        Assert.Equal(
            [TutorialFloorTriggerType.Guide_AfterAlter, TutorialFloorTriggerType.Guide_AfterAlter2],
            driver
                .Content.All<TutorialStepData>()
                .Select(static lesson => lesson.light)
                .Where(light => light != TutorialFloorTriggerType.None && !marked.Contains(light))
        );
    }

    /// <summary>
    /// Reading happens before the folder is disposed of at the return; only the final Select waits
    /// until the caller goes through the result.
    /// </summary>
    static IEnumerable<string> Read(string lessons)
    {
        using var folder = new PlantedContent(typeof(TutorialStepData).Assembly);
        // The cases use "line" for their messages, so it has to exist as a text, or its absence
        // could be reported beside the mistake that is meant.
        return folder
            .With("texts/some.json", """{ "line": { "ko": "줄", "en": "A line" } }""")
            .With("lessons/some.json", lessons)
            .Read()
            .Mistakes.Select(static mistake => mistake.Text);
    }
}
