using Xunit;

public sealed class ModeContentTests
{
    [Fact]
    public void Each_mode_has_its_levels_and_each_chapter_of_challenges_can_be_entered()
    {
        using GameDriver driver = GameDriver.Start();
        StageManager stages = driver.Find<StageManager>();
        Assert.All(
            [GameModeType.Classic, GameModeType.GoldenGhoul, GameModeType.Stardust, GameModeType.BorderBlockade],
            mode => Assert.Single(stages.eventModeLevelTables, table => table.mode == mode)
        );
        Assert.All(stages.challengeChapterDefinitions, chapter => Assert.True(chapter.TryValidateForEntry(out _)));
        Assert.Empty(driver.Content.Warnings);
    }
}
