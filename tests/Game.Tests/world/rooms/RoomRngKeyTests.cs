/*
 * Pins down the exact texts and numbers that RoomRngKeyUtility and StageManager make from a room,
 * a place and a run. Object keys hold the room and the cell, event keys begin with the run, and a
 * key in turn gives a seed or an instance name. Any change in these results breaks the link to
 * what is already saved.
 */
using Engine;
using Xunit;

/// <summary>Saves hold these texts, and saved runs draw their numbers by them.</summary>
public sealed class RoomRngKeyTests : IDisposable
{
    readonly GameDriver _ground = GameDriver.Start("ground").LayFloor(5, 5);
    /// <summary>
    /// A room starts at its grid place times its size of 80, so the first lies at (160, 80) and the
    /// second at (0, 400).
    /// </summary>
    readonly Room _floor = new(new(2, 1), RoomType.Combat, 80, 3, 12),
        _secret = new(new(0, 5), RoomType.Pot, 80, 9, -1);

    public void Dispose() => _ground.Dispose();

    [Fact]
    public void Things_are_named_by_their_room_and_their_place_in_it()
    {
        _secret.SetSecretVisitId(2);
        _secret.SetGridContext(GridContextType.SideSandbox);
        // The cell is counted from the room's corner and may be negative: 163 - 160 is 3, and 79 -
        // 80 is -1.
        Assert.Equal(
            "pot|main|type100|floor12|prefabUnknown|tile_3_-1",
            RoomRngKeyUtility.BuildGridObjectKey(_floor, "pot", new(163, 79))
        );
        // A room with a visit id is named by it instead of by a floor. Halves go to the even
        // number, so 2.5 gives 2 and 3.5 gives 4.
        Assert.Equal(
            "altar|sandbox|type304|visit2|prefabUnknown|tile_2_4",
            RoomRngKeyUtility.BuildAltarObjectKey(_secret, new(2.5f, 403.5f, 0))
        );
        // Spawn number 0 is left out of the key, while any other, such as -7 below, is added at
        // the end.
        Assert.Equal(
            "enemy|unknown_room|tile_0_1",
            RoomRngKeyUtility.BuildSpawnObjectKey(null, "enemy", new(0.49f, 0.51f, 0), 0)
        );
        Assert.Equal(
            "enemy|unknown_room|tile_2_-4|spawn_-7",
            RoomRngKeyUtility.BuildSpawnObjectKey(null, "enemy", new(2.5f, -3.5f, 0), -7)
        );
    }

    [Fact]
    public void Events_are_named_by_their_run()
    {
        SaveLoadDataManager save = _ground.Find<SaveLoadDataManager>();
        (save.Progress.currentStage, save.Progress.currentFloorInStage) = (StageType.Sewer, 4);
        // Without a run id, stage and floor have to stand in for it. Once there is one, it
        // replaces them all, and the seed follows it as soon as that is set.
        Assert.Equal("local|stageSewer|floor4|visit0", RoomRngKeyUtility.GetRunScopeId());
        save.ActiveRun.runId = "r1";
        Assert.Equal("r1", RoomRngKeyUtility.GetRunScopeId());
        save.ActiveRun.runSeed = 77;
        Assert.Equal(
            "r1|seed77|room_unknown|pot|here|lootDrop",
            RoomRngKeyUtility.BuildLootEventKey(null, "pot", "here")
        );
        Assert.Equal(
            "r1|seed77|room_unknown|event_totems|ord_-1",
            RoomRngKeyUtility.BuildRoomEventKey(null, "totems", -1)
        );
    }

    /// <summary>
    /// The seed can't be read from the generator, so the first number drawn stands for it.
    /// </summary>
    [Theory]
    [InlineData("abc", 440920331)]
    [InlineData("", 605039026)]
    [InlineData(null, 605039026)]
    public void A_key_always_gives_the_same_numbers(string? key, int seed) =>
        Assert.Equal(
            new SeededChance(seed).NextDouble(),
            RoomRngKeyUtility.CreateDeterministicRandom(key).NextDouble()
        );

    [Fact]
    public void Instances_have_names_of_their_own() =>
        Assert.Equal("rng-37da5362-1ad25800", RoomRngKeyUtility.BuildDeterministicInstanceId("abc"));

    /// <summary>
    /// Visit n is kept at -100000 - (n - 1), far from the -1 of no room. The room's own visit id
    /// comes first. Without one, the visit under way counts if the hero is in a secret room, and
    /// the prepared one if he isn't: 5 gives -100004, and 3 gives -100002.
    /// </summary>
    [Fact]
    public void Rooms_beside_the_floors_are_kept_below_all_floors()
    {
        const int FirstVisit = -100_000;
        var progress = new ProgressSave { preparedSecretRoomEncounterId = 3, secretRoomVisitId = 5 };
        Assert.Equal(
            (-1, 12, FirstVisit - 2),
            (
                StageManager.GetStableRoomSaveKey(null),
                StageManager.GetStableRoomSaveKey(_floor),
                StageManager.GetStableRoomSaveKey(_secret, progress)
            )
        );
        progress.inSecretRoom = true;
        Assert.Equal(FirstVisit - 4, StageManager.GetStableRoomSaveKey(_secret, progress));
        _secret.SetSecretVisitId(1);
        Assert.Equal(FirstVisit, StageManager.GetStableRoomSaveKey(_secret, progress));
    }
}
