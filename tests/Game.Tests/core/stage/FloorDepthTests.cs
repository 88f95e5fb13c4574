/*
 * Checks that the health and attack of enemies grow by a fixed step per floor, with steps read
 * from the content for each game mode. One driver serves all modes, and only the mode in the
 * progress changes between the checks.
 */
using Xunit;

public sealed class FloorDepthTests
{
    [Fact]
    public void Each_floor_adds_to_the_foes_what_the_file_says()
    {
        using GameDriver driver = GameDriver.Start("ground");
        FloorGrowth floors = driver.Content.Get<FloorGrowth>("floors");
        StageManager stages = driver.Find<StageManager>();
        ProgressSave progress = driver.Find<SaveLoadDataManager>().Progress;
        progress.currentStage = StageType.Prison;
        // The index counts from 0, so the tenth floor has nine steps: 0.1 per floor would give
        // 1.9.
        progress.currentFloorInStage = 9;
        foreach (
            (GameModeType mode, float hp, float attack) in ((GameModeType, float, float)[])
                [
                    (GameModeType.Normal, floors.hpPerFloor, floors.attackPerFloor),
                    (GameModeType.Classic, floors.classicHpPerFloor, floors.classicAttackPerFloor),
                    (GameModeType.TrialOfBlasphemer, 0, 0),
                ]
        )
        {
            progress.gameMode = mode;
            // The mode stands on both sides only to be named when the check fails.
            Assert.Equal(
                (mode, 1 + 9 * hp, 1 + 9 * attack),
                (mode, stages.GetFloorDepthEnemyHpMultiplier(), stages.GetFloorDepthEnemyAttackMultiplier())
            );
        }
    }
}
