using Xunit;

public sealed class LessonContentTests
{
    /// <summary>With too few lines a lesson would fail halfway, or never begin and keep its gate shut.</summary>
    [Theory]
    [InlineData("AfterFloorClear", null, 0, 1)]
    [InlineData("AstraContentUnlock", "SeedTour", 4, 5)]
    [InlineData("HeroPickUp", "HeroTour", 2, 3)]
    [InlineData("CampWakeUp", "WakingTour", 1, 2)]
    public void A_lesson_that_lacks_a_line_is_refused(string step, string? kind, int lines, int needed)
    {
        Assert.Equal([$"messages: this lesson needs {needed}, found {lines}"], Read(lines));
        Assert.Empty(Read(needed));

        IEnumerable<string> Read(int count)
        {
            string ofKind = kind is null ? "" : $"\"kind\": \"{kind}\", ",
                messages = string.Join(", ", Enumerable.Repeat("\"line\"", count));
            using var folder = new PlantedContent(typeof(TutorialStepData).Assembly);
            return folder
                .With(
                    "lessons/few.json",
                    $$"""{ "{{step}}": { {{ofKind}}"messages": [{{messages}}] } }"""
                )
                .Read()
                .Mistakes.Select(static mistake => mistake.Text);
        }
    }
}
