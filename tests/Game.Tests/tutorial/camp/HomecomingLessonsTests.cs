using Xunit;

public sealed class HomecomingLessonsTests
{
    [Fact]
    public void Whoever_has_had_a_lesson_needs_no_run_for_it()
    {
        // This game has no lessons, so all count as taught.
        using GameDriver driver = GameDriver.Start("ground");
        Assert.Equal(0, driver.Find<TutorialManager>().Homecomings.RunsUntil(TutorialStepType.HeroPickUp));
    }
}
