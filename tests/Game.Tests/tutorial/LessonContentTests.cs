using Xunit;

public sealed class LessonContentTests
{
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
        Assert.Equal([$"messages: this lesson says {said}, found {lines}"], ReadWith(lines));
        Assert.Empty(ReadWith(said));

        IEnumerable<string> ReadWith(int count)
        {
            string ofKind = kind is null ? "" : $"\"kind\": \"{kind}\", ",
                messages = string.Join(", ", Enumerable.Repeat("\"line\"", count));
            return Read($$"""{ "{{step}}": { {{ofKind}}"messages": [{{messages}}] } }""");
        }
    }

    [Theory]
    [InlineData(
        """
            {
              "AfterPickaxe": { "begins": { "onSignal": "PickaxeUsed" }, "messages": ["line"] },
              "Bless": { "begins": { "withBlessing": 1 }, "messages": ["line"] },
              "Bless2": { "begins": { "onSignal": "PickaxeUsed" }, "messages": ["line"] }
            }
            """,
        "begins: AfterPickaxe begins then, so this lesson never would"
    )]
    [InlineData(
        """{ "Floor3Clear": { "opensGateOf": "Tutorial3", "messages": ["line"] } }""",
        "opensGateOf: without \"begins\" the gate might stay shut for ever"
    )]
    [InlineData(
        """{ "Bless": { "begins": { "withRoom": "Tutorial2", "withBlessing": 1 }, "messages": ["line"] } }""",
        "a lesson begins at one moment: expected a single field"
    )]
    [InlineData(
        """{ "Floor9Clear": { "messages": ["line"] } }""",
        "expected a word of TutorialStepType, found \"Floor9Clear\""
    )]
    public void A_lesson_that_could_never_begin_is_refused(string lessons, string mistake) =>
        Assert.Equal([mistake], Read(lessons));

    static IEnumerable<string> Read(string lessons)
    {
        using var folder = new PlantedContent(typeof(TutorialStepData).Assembly);
        return folder
            .With("texts/some.json", """{ "line": { "ko": "줄", "en": "A line" } }""")
            .With("lessons/some.json", lessons)
            .Read()
            .Mistakes.Select(static mistake => mistake.Text);
    }
}
