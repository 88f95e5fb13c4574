/*
 * Checks that one press of the achievement cheat adds a whole step to the count of cleared
 * chapters. The count is asserted to be 0 first, so the 1 afterwards comes from the cheat.
 */
using Xunit;

public sealed class AchievementCheatTests
{
    [Fact]
    public void One_more_step_towards_chapters_is_a_whole_chapter()
    {
        using var camp = new OfferCamp();
        AchievementManager achievements = camp.Driver.Find<AchievementManager>();
        Achievement chapter = achievements.All.First(static one => one.counts == AchievementTriggerType.ClearChapter);
        Assert.Equal(0, achievements.GetTotalProgress(chapter.counts));
        camp.Driver.Ask(_ => new AchievementCheat().Add(achievements, chapter, "chapter"));
        Assert.Equal(1, achievements.GetTotalProgress(chapter.counts));
    }
}
