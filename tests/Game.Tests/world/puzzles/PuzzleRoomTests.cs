/*
 * Solves the ice and box puzzles by search and plays each solution with key presses, then checks
 * how the special mode draws its rooms. PuzzleSolver works out the letters from the grid, and the
 * driver presses them until the game is back in Camp. Each puzzle gets a GameDriver of its own, so
 * no moved box carries over to the next.
 */
using Engine;
using Xunit;

public sealed class PuzzleRoomTests
{
    /// <summary>Nobody may get stuck on ice, wherever he stops: there he has nothing to begin anew with.</summary>
    [Theory]
    [InlineData(StageType.IcePuzzle)]
    [InlineData(StageType.Sokoban)]
    public void Each_puzzle_can_be_solved_and_then_leads_home(StageType stage)
    {
        string[] names = NamesOf(stage);
        // EnterPuzzle looks a layout up with Single, which throws if two share a name.
        Assert.Distinct(names);
        foreach (string name in names)
        {
            using GameDriver driver = GameDriver.Start();
            GameManager game = driver.Find<GameManager>();
            Player hero = EnterPuzzle(driver, stage, name);
            var solver = new PuzzleSolver(hero.ThisGrid!); // He stands in the room.
            // The name stands on both sides only so that a failure tells which puzzle has traps.
            if (stage == StageType.IcePuzzle)
                Assert.Equal((name, ""), (name, string.Join(", ", solver.Traps)));
            string? way = stage == StageType.IcePuzzle ? solver.FindSlides() : solver.FindPushes();
            Assert.True(way is not null, $"{name} can't be solved");
            foreach (char step in way)
            {
                // The way is the shortest there is, so an end before its last letter means that
                // solver and game disagree about the rules.
                Assert.False(game.onTransition, $"{name} is over too soon");
                driver.Press(
                    step switch
                    {
                        'U' => Key.W,
                        'D' => Key.S,
                        'L' => Key.A,
                        _ => Key.D,
                    }
                );
                driver.Run(0.1f);
                // A press during a slide would not be the step the solver meant, so the hero has
                // to come to rest first. The last press may start the transition instead, which
                // ends the wait too.
                driver.StepUntil(
                    () =>
                        hero is { CurrentState: CharacterState.Idle, MoveSystem.isIceSlipping: false }
                        || game.onTransition,
                    maxSeconds: 5
                );
                driver.Run(0.2f);
            }
            driver.StepUntil(() => game.CurrentState == GameManager.GameState.Camp, maxSeconds: 5);
        }
    }

    [Theory]
    [InlineData(StageType.IcePuzzle)]
    [InlineData(StageType.Sokoban)]
    public void Each_puzzle_comes_as_often_as_all_others_but_never_twice_in_a_row(StageType stage)
    {
        const int Rounds = 10;
        using GameDriver driver = GameDriver.Start();
        Assert.True(driver.Find<StageManager>().TryGetSpecialMap(stage, out SpecialMapRegistry.Entry? map));
        SpecialMode mode = SpecialMode.Of(map.gameMode)!; // Each special map has one.
        int puzzles = map.roomDatabase.allRooms.Length;
        RoomPrefabEntry[] drawn =
        [
            .. Enumerable.Range(0, Rounds * puzzles).Select(_ => mode.ChooseRooms(map).Single()),
        ];
        // With 5 puzzles, 50 rooms are drawn and cut into 10 rounds of 5, and each round must hold
        // all 5.
        Assert.All(drawn.Chunk(puzzles), round => Assert.Equal(puzzles, round.Distinct().Count()));
        // Pairs each draw with the next one, also across the seam between two rounds, where a
        // repeat would leave both rounds complete.
        Assert.DoesNotContain(drawn.Zip(drawn.Skip(1)), static pair => pair.First == pair.Second);
    }

    static string[] NamesOf(StageType stage)
    {
        using GameDriver driver = GameDriver.Start();
        Assert.True(driver.Find<StageManager>().TryGetSpecialMap(stage, out SpecialMapRegistry.Entry? map));
        return [.. map.roomDatabase.allRooms.Select(room => room.PrefabNameForSave)];
    }

    static Player EnterPuzzle(GameDriver driver, StageType stage, string prefab)
    {
        GameManager game = driver.Find<GameManager>();
        StageManager stages = driver.Find<StageManager>();
        driver.Find<SaveLoadDataManager>().InitializeFromLocal();
        Assert.True(stages.TryGetSpecialMap(stage, out SpecialMapRegistry.Entry? map));
        RoomPrefabEntry layout = map.roomDatabase.allRooms.Single(one => one.PrefabNameForSave == prefab);
        // The run has a single room, hence the 0 in GetRoom below.
        stages.LayRun(new StageData(1, [map.roomType], 1));
        RoomController room = RoomController.Build(stages.GetRoom(0), layout, stage);
        CharacterSpawnData start = room.GetPlayerSpawnData(0);
        // The built room names the hero's cell, so Build has to come before him.
        Player hero = driver.Put<Player>("warrior", (int)start.SpawnPos.X, (int)start.SpawnPos.Y);
        game.SetState(GameManager.GameState.InRun);
        game.EnterRoom(room);
        game.BroadcastRoomStart(room.roomData);
        driver.Run(0.5f);
        return hero;
    }
}
