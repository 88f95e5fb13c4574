using Xunit;

public sealed class SpecialMapTests
{
    [Fact]
    public void Every_special_map_is_built_and_built_again_the_same()
    {
        using GameDriver driver = GameDriver.Start();
        StageManager stages = driver.Find<StageManager>();
        ProgressSave progress = driver.Find<SaveLoadDataManager>().Progress;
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
