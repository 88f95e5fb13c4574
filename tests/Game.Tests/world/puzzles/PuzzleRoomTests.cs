using Engine;
using Xunit;

public sealed class PuzzleRoomTests
{
    /// <summary>
    /// Capitals push a box: the hero stays where he is. On ice he may also go astray first, into the farthest corner.
    /// </summary>
    [Theory]
    [InlineData(StageType.IcePuzzle, "frozen-pond", "LURDLULUL")]
    [InlineData(StageType.IcePuzzle, "frozen-pond", "ULUDRDLULUL")]
    [InlineData(StageType.IcePuzzle, "frozen-lake", "LURURDLULDR")]
    [InlineData(StageType.IcePuzzle, "frozen-cave", "RURDLULULUR")]
    [InlineData(StageType.Sokoban, "box-cellar", "uUuUuUuluulDdDrRrRurrDdDdD")]
    [InlineData(StageType.Sokoban, "box-store", "rUuUlluUuUuUuluRdddrrRrdrUuluRrR")]
    [InlineData(StageType.Sokoban, "box-vault", "uuuLluullDdDdDdDuRuLurrdDdldRrRddlLlL")]
    public void Each_puzzle_can_be_solved_and_then_leads_home(StageType stage, string prefab, string way)
    {
        using GameDriver driver = GameDriver.Start();
        GameManager game = driver.Find<GameManager>();
        Player hero = EnterPuzzle(driver, stage, prefab);
        foreach (char step in way)
        {
            Assert.False(game.onTransition);
            driver.Press(
                char.ToLowerInvariant(step) switch
                {
                    'u' => Key.W,
                    'd' => Key.S,
                    'l' => Key.A,
                    _ => Key.D,
                }
            );
            driver.Run(0.1f);
            driver.StepUntil(
                () =>
                    hero is { CurrentState: CharacterState.Idle, MoveSystem.isIceSlipping: false } || game.onTransition,
                maxSeconds: 5
            );
            driver.Run(0.2f);
        }
        driver.StepUntil(() => game.CurrentState == GameManager.GameState.Camp, maxSeconds: 5);
    }

    static Player EnterPuzzle(GameDriver driver, StageType stage, string prefab)
    {
        GameManager game = driver.Find<GameManager>();
        StageManager stages = driver.Find<StageManager>();
        driver.Find<SaveLoadDataManager>().InitializeFromLocal();
        Assert.True(stages.TryGetSpecialMap(stage, out SpecialMapRegistry.Entry? map));
        RoomPrefabEntry layout = map.roomDatabase.allRooms.Single(one => one.prefab?.Name == prefab);
        stages.LayRun(new StageData(1, [map.roomType], 1));
        RoomController room = RoomController.Build(stages.GetRoom(0), layout, stage);
        CharacterSpawnData start = room.GetPlayerSpawnData(0);
        Player hero = driver.Put<Player>("warrior", (int)start.SpawnPos.X, (int)start.SpawnPos.Y);
        game.SetState(GameManager.GameState.InRun);
        game.EnterRoom(room);
        game.BroadcastRoomStart(room.roomData);
        driver.Run(0.5f);
        return hero;
    }
}
