using Xunit;

public sealed class ModeContentTests
{
    [Fact]
    public void Each_mode_has_its_levels_and_each_chapter_of_challenges_can_be_entered()
    {
        using GameDriver driver = GameDriver.Start();
        StageManager stages = driver.Find<StageManager>();
        Assert.All(SpecialMode.All.Where(static mode => mode.HasLevels), mode =>
            Assert.Single(stages.eventModeLevelTables, table => table.mode == mode.Type)
        );
        Assert.All(stages.challengeChapterDefinitions, chapter => Assert.True(chapter.TryValidateForEntry(out _)));
        Assert.Empty(driver.Content.Warnings);
    }

    /// <summary>The server opens all levels of the table.</summary>
    [Fact]
    public void Whoever_has_won_all_levels_before_can_enter_the_last_one()
    {
        using GameDriver driver = GameDriver.Start();
        Assert.All(SpecialMode.All.OfType<LevelMode>(), mode =>
        {
            int last = driver
                .Content.All<EventModeLevelTableAsset>()
                .Single(table => table.mode == mode.Type)
                .rows.Max(static row => row.level);
            mode.Take(new(last - 1, last), static (_, told) => told);
            Assert.Equal((last, last), (mode.OpenLevel, mode.LevelFrom(last)));
            mode.Take(new(last, last), static (_, told) => told);
            Assert.Equal(last, mode.OpenLevel);
        });
    }
}
