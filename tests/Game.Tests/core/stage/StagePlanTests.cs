/*
 * Checks the way from a run to its floors: a seed is made from the run, a plan of room types is
 * drawn from the seed, and the saved rooms are merged with that plan. The seed and the order of
 * draws are pinned exactly, because a change in either would give saved runs other floors. The
 * last test takes the whole way through the StageManager for a map whose rooms follow from the
 * chosen mode, chapter and level.
 */
using Engine;
using Xunit;

/// <summary>Floors that a run has once seen must come again for as long as runs are saved.</summary>
public sealed class StagePlanTests : IDisposable
{
    readonly GameDriver _driver = GameDriver.Start("ground");

    public void Dispose() => _driver.Dispose();

    /// <summary>
    /// Both managers are looked up at each use, so they belong to the driver the current test has
    /// started.
    /// </summary>
    static SaveLoadDataManager Save => SaveLoadDataManager.Instance;
    static StageManager Stages => StageManager.Instance;

    [Fact]
    public void The_seed_of_a_stage_follows_from_its_run_and_each_tutorial_has_another()
    {
        Save.ActiveRun.runSeed = 1234;
        Save.ActiveRun.normalStageIndex = 3;
        // The text that is hashed is part of the save format in effect: another separator, order
        // or number in it would change the seed of each run already begun.
        Assert.Equal(StableHash.Positive("1234|stage:11|order:0|normal:3", ""), StageSeeds.Of(StageType.Prison, 0));
        // Two calls with equal arguments differ here, so the seed of a tutorial can't be worked
        // out again from its run.
        Assert.NotEqual(StageSeeds.Of(StageType.Tutorial, 0), StageSeeds.Of(StageType.Tutorial, 0));
    }

    /// <summary>The first draw of the seed is the seed of the floors, and each of those takes one more draw.</summary>
    [Fact]
    public void One_seed_always_gives_the_same_floors()
    {
        // Equal bounds leave no choice of floor count, so no draw is spent on it and the first
        // draw is free for the seed.
        StageData stage = StagePlan.Draw(new() { minFloorCount = 10, maxFloorCount = 10 }, 99, 0.5f);
        int derived = new SeededChance(99).Next(int.MinValue, int.MaxValue);
        // The floors come from a second source, started with the derived seed and not with 99.
        // That derived value is also what the stage stores.
        var chance = new SeededChance(derived);
        RoomType[] floors =
        [
            .. Enumerable
                .Range(0, 10)
                .Select(_ => chance.NextDouble() < 0.5 ? RoomType.CombatWithSecret : RoomType.CombatNoSecret),
        ];
        // The boss replaces whatever was drawn for the last floor.
        floors[9] = RoomType.Boss;
        Assert.Equal((1, derived), (stage.stageNumber, stage.stageSeed));
        Assert.Equal(floors, stage.roomSequence);
    }

    /// <summary>
    /// With a chance of 1 each fight has a secret, with 0 none has. One floor is raised to two so
    /// that a fight precedes the boss. A secret room type of Empty falls back to the plain fight
    /// even at a chance of 1. The Tutorial ignores the count of ten and returns its six fixed
    /// rooms.
    /// </summary>
    [Theory]
    [InlineData(StageType.Prison, RoomType.CombatWithSecret, 1, 1, new[] { RoomType.CombatWithSecret, RoomType.Boss })]
    [InlineData(
        StageType.Prison,
        RoomType.CombatWithSecret,
        3,
        0,
        new[] { RoomType.CombatNoSecret, RoomType.CombatNoSecret, RoomType.Boss }
    )]
    [InlineData(StageType.Prison, RoomType.Empty, 2, 1, new[] { RoomType.CombatNoSecret, RoomType.Boss })]
    [InlineData(
        StageType.Tutorial,
        RoomType.CombatWithSecret,
        10,
        1,
        new[]
        {
            RoomType.Tutorial1,
            RoomType.Tutorial2,
            RoomType.Tutorial3,
            RoomType.Tutorial4,
            RoomType.Tutorial5,
            RoomType.Tutorial6,
        }
    )]
    public void Each_stage_is_a_row_of_fights_before_a_boss(
        StageType type,
        RoomType withSecret,
        int floors,
        float chance,
        RoomType[] expected
    ) =>
        Assert.Equal(
            expected,
            StagePlan
                .Draw(
                    new()
                    {
                        stageType = type,
                        minFloorCount = floors,
                        maxFloorCount = floors,
                        roomRules = new() { combatWithSecretRoom = withSecret },
                    },
                    5,
                    chance
                )
                .roomSequence
        );

    [Fact]
    public void Rooms_of_another_stage_are_forgotten_and_those_of_this_one_stay()
    {
        // Against a plan of three floors with seed 7, floor 0 matches in type and seed and stays.
        // Floor 1 has another type and is emptied in its place. Floor 2 has seed 8, so it is
        // removed and added anew at the end. Floor 9 lies outside the plan and goes. Of the two
        // rooms under negative keys, which no floor has, only the seed decides.
        var progress = new ProgressSave();
        progress.rooms.AddRange([
            Room(0, RoomType.CombatNoSecret, 7),
            Room(1, RoomType.CombatWithSecret, 7),
            Room(2, RoomType.Boss, 8),
            Room(9, RoomType.Boss, 7),
            Room(-100000, RoomType.Pot, 7),
            Room(-100001, RoomType.Pot, 8),
        ]);
        new RoomChoices(Stages).Merge(
            progress,
            new StageData(1, [RoomType.CombatNoSecret, RoomType.CombatNoSecret, RoomType.Boss], 7)
        );
        Assert.Equal(
            [(0, "kept", true), (1, "", false), (-100000, "kept", true), (2, "", false)],
            progress.rooms.Select(room => (room.floorIndex, room.prefabName ?? "", room.altarSpawned))
        );
        Assert.All(progress.rooms, room => Assert.Equal(7, room.stageSeed));

        static RoomMinimalSave Room(int key, RoomType type, int seed) =>
            new()
            {
                floorIndex = key,
                type = type,
                stageSeed = seed,
                prefabName = "kept",
                altarSpawned = true,
            };
    }

    [Fact]
    public void The_rooms_of_a_special_map_are_those_of_its_mode()
    {
        // Mode, chapter and level have to be set before the stage begins, since its rooms are
        // picked by them.
        Save.Progress.gameMode = GameModeType.TrialOfBlasphemer;
        Save.Progress.selectedWaveModeChapterId = _driver.Content.All<WaveModeChapterDefinition>().First().ChapterId;
        Save.Progress.selectedEventModeLevel = 5;
        GameManager.Instance.SetState(GameManager.GameState.InRun);
        Stages.BeginStage(Stages.GetUpcomingRunStartStage());
        string?[] rooms = [.. Enumerable.Range(0, 3).Select(floor => Stages.GetRoom(floor)?.PrefabName)];
        Assert.Equal(
            (true, true, "wave-boss-room"),
            (rooms[0]?.StartsWith("wave-room"), rooms[1]?.StartsWith("wave-room"), rooms[2])
        );
        // The two waves must not use the same room, though both come from the same group of names.
        Assert.NotEqual(rooms[0], rooms[1]);

        Stages.BuildFromSave();
        Assert.Equal(rooms[1], Stages.GetRoom(1).PrefabName);
        // Level 0 means that no level is chosen, and beginning the map then throws instead of
        // building a guess.
        Save.Progress.selectedEventModeLevel = 0;
        Assert.Throws<InvalidOperationException>(() => Stages.BeginStage(StageType.TrialOfBlasphemer));
    }
}
