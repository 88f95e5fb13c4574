/*
 * Checks the maps of the special modes against the registry that describes them. The first test
 * builds each map, rebuilds it from the save and, where the order is random, begins it again to
 * see it change. The second begins one map many times and looks at its first room, to show that
 * the draw remembers earlier runs.
 */
using Engine;
using Xunit;

public sealed class SpecialMapTests
{
    [Fact]
    public void Every_special_map_is_built_and_built_again_the_same_and_drawn_ones_change_with_each_run()
    {
        using GameDriver driver = GameDriver.Start();
        StageManager stages = driver.Find<StageManager>();
        SaveLoadDataManager save = driver.Find<SaveLoadDataManager>();
        ProgressSave progress = save.Progress;
        driver.Find<GameManager>().SetState(GameManager.GameState.InRun);
        foreach (SpecialMapRegistry.Entry map in stages.specialMapRegistry.entries)
        {
            stages.SetSelectedGameMode(map.gameMode, saveImmediately: false);
            // The wave mode can't begin at level 0, so a chapter and a level are chosen before the
            // stage begins.
            progress.selectedWaveModeChapterId = driver.Content.All<WaveModeChapterDefinition>().First().ChapterId;
            progress.selectedEventModeLevel = 1;
            stages.BeginStage(stages.GetUpcomingRunStartStage());
            List<string?> built = Rooms();
            Assert.Equal((map.key, map.roomCount), (stages.GetActiveStageType(), built.Count));
            Assert.DoesNotContain(null, built);
            // Building from the save must bring back the rooms already drawn and not draw others.
            stages.BuildFromSave();
            Assert.Equal(built, Rooms());
            for (int run = 0; map.randomOrder && run < 10; run++)
            {
                List<string?> before = Rooms();
                // With rocks to come back to, the mine would stay as it is.
                save.Local.hiddenMineRockSaveJson = "";
                stages.BeginStage(map.key);
                Assert.NotEqual(before, Rooms());
            }
        }

        // A floor without a living room gives null, which the check above rejects. The names are
        // copied into a list, so an earlier result stays as it was when the stage is rebuilt.
        List<string?> Rooms() =>
            [
                .. Enumerable
                    .Range(0, stages.GetActiveFloorCount())
                    .Select(floor =>
                        stages.GetRoom(floor) is { instantiatedRoom.IsAlive: true } room ? room.PrefabName : null
                    ),
            ];
    }

    /// <summary>To players a room and its mirror image are the same.</summary>
    [Theory]
    [InlineData(StageType.GoldenGhoul)]
    [InlineData(StageType.Stardust)]
    [InlineData(StageType.StoneDaily)]
    public void Each_room_of_a_map_comes_once_before_any_comes_again_also_as_its_mirror_image(StageType key)
    {
        using GameDriver driver = GameDriver.Start();
        StageManager stages = driver.Find<StageManager>();
        driver.Find<GameManager>().SetState(GameManager.GameState.InRun);
        Assert.True(stages.specialMapRegistry.TryGet(key, out SpecialMapRegistry.Entry? map));
        stages.SetSelectedGameMode(map.gameMode, saveImmediately: false);
        // Entries that share a prefab count as one room, which is how a room and its mirror image
        // fall together.
        int rooms = map.roomDatabase.allRooms.Select(static room => room.prefab).Distinct().Count();
        // Each round must use up the whole set before the next begins: with four prefabs, draws 1
        // to 4, 5 to 8 and 9 to 12 each hold all four.
        for (int round = 0; round < 3; round++)
            Assert.Equal(rooms, Enumerable.Range(0, rooms).Select(_ => Draw()).Distinct().Count());

        Template? Draw()
        {
            driver.Find<SaveLoadDataManager>().Local.hiddenMineRockSaveJson = "";
            stages.BeginStage(key);
            return stages.GetRoom(0)?.SourceEntry?.prefab;
        }
    }
}
