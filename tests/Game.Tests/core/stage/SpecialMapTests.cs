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
            progress.selectedWaveModeChapterId = driver.Content.All<WaveModeChapterDefinition>().First().ChapterId;
            progress.selectedEventModeLevel = 1;
            stages.BeginStage(stages.GetUpcomingRunStartStage());
            List<string?> built = Rooms();
            Assert.Equal((map.key, map.roomCount), (stages.GetActiveStageType(), built.Count));
            Assert.DoesNotContain(null, built);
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

        List<string?> Rooms() =>
            [
                .. Enumerable
                    .Range(0, stages.GetActiveFloorCount())
                    .Select(floor =>
                        stages.GetRoom(floor) is { instantiatedRoom.IsAlive: true } room ? room.PrefabName : null
                    ),
            ];
    }
}
