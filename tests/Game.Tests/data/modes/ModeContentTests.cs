/*
 * Holds the game's content against the rules and lists that must agree with it: level tables, key
 * costs, special maps with their names, music and bosses, and challenge chapters. Each test starts
 * a GameDriver of its own and goes through the loaded lists, so a new mode or map is checked
 * without a change here.
 */
using Audio.BGM;
using Xunit;

public sealed class ModeContentTests
{
    [Fact]
    public void Each_mode_has_its_levels_and_each_chapter_of_challenges_can_be_entered()
    {
        using GameDriver driver = GameDriver.Start();
        StageManager stages = driver.Find<StageManager>();
        // Single fails on a missing table as well as on two tables for one mode, so a lookup by
        // mode has just one answer.
        Assert.All(
            SpecialMode.All.Where(static mode => mode is LevelMode || mode.Type == GameModeType.BorderBlockade),
            mode => Assert.Single(stages.eventModeLevelTables, table => table.mode == mode.Type)
        );
        Assert.All(SpecialMode.All.OfType<KeyMode>(), static mode =>
            Assert.True(EventModeData.GetCostForMode(mode.Type).HasCost, "economy.json has its keys")
        );
        // This goes the other way round, from the costs to the modes, and so finds an entry that
        // the KeyMode check above can't see.
        Assert.All(UserCurrencyManager.Rules.modeEntries, static entry =>
            Assert.True(
                SpecialMode.Of(entry.mode) is KeyMode or { ClaimsByItself: true },
                $"{entry.mode} costs keys, so it must be a KeyMode, or the server would never pay a victory"
            )
        );
        // There the table says what opens the mode.
        Assert.DoesNotContain(stages.specialMapRegistry.entries, static map =>
            map.fromStage > 0 && SpecialMode.Of(map.gameMode) is { Levels: not null }
        );
        Assert.All(stages.challengeChapterDefinitions, chapter => Assert.True(chapter.TryValidateForEntry(out _)));
        Assert.Empty(driver.Content.Warnings);
    }

    /// <summary>Each of these stands in a list of its own.</summary>
    [Fact]
    public void Each_map_of_a_mode_has_a_name_and_music_and_a_lone_boss_is_known()
    {
        using GameDriver driver = GameDriver.Start();
        BgmCatalogAsset music = driver.Content.Get<BgmCatalogAsset>("catalog");
        EnemyDatabase enemies = DataManager.Instance.EnemyDB;
        Assert.All(driver.Find<StageManager>().specialMapRegistry.entries, map =>
        {
            Assert.True(StageTypeConverter.IsEventStage(map.key), "its StageType is from 90 to 99");
            Assert.True(StageNames.Of(map.key).Key is not null, "StageNames has its name");
            BgmEntry track = music.GetEntry(BgmStates.Of(map.roomType), new(map.roomType, map.key));
            // GetEntry answers with BgmEntry.Empty when it has no track, so a test for null would
            // let silence pass.
            Assert.True(track != BgmEntry.Empty, "BgmStates and BgmCatalogAsset have its music");
            if (map.tags.Contains(SpecialMapTag.SingleBoss))
                Assert.True(enemies.GetRandomBossForStage(map.key) is not null, "EnemyDatabase has its boss");
        });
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
            // Both pairs are at the upper edge. With a last level of 10, new(9, 10) must open
            // level 10, and new(10, 10) must leave OpenLevel at 10 rather than go on to 11, for
            // which the table has no row.
            mode.Take(new(last - 1, last), static (_, told) => told);
            Assert.Equal((last, last), (mode.OpenLevel, mode.LevelFrom(last)));
            mode.Take(new(last, last), static (_, told) => told);
            Assert.Equal(last, mode.OpenLevel);
        });
    }
}
