/*
 * Checks how the StageManager lays out a run and the camp, finds rooms by floor, counts floors and
 * takes a stage down again. Most tests lay a small stage made by the Stage helper, then read
 * rooms, squares or counts back. The state of the GameManager and the saved progress steer which
 * layout answers, so the constructor sets both to a run in the Prison before each test. Tests
 * about the camp or a special map change them afterwards.
 */
using Engine;
using Xunit;

public sealed class StageManagerTests : IDisposable
{
    readonly GameDriver _ground = GameDriver.Start("ground").LayFloor(5, 5);
    readonly GameManager _game;
    readonly SaveLoadDataManager _save;
    readonly StageManager _stages;

    public StageManagerTests()
    {
        _game = _ground.Manager<GameManager>();
        _save = _ground.Manager<SaveLoadDataManager>();
        _stages = _ground.Manager<StageManager>();
        Progress.currentStage = StageType.Prison;
        // Rooms and floor counts are looked up by this state, so a test that wants the camp has to
        // switch it.
        _game.SetState(GameManager.GameState.InRun);
    }

    ProgressSave Progress => _save.ActiveRun.progress;

    public void Dispose() => _ground.Dispose();

    [Fact]
    public void In_a_run_the_rooms_are_those_of_its_stage()
    {
        _stages.BuildCamp();
        _stages.LayRun(Stage(10));
        Assert.Equal(
            (RoomType.CombatNoSecret, RoomType.Boss),
            (_stages.GetRoom(0).roomType, _stages.GetRoom(9).roomType)
        );
        Assert.Null(_stages.GetRoom(10));
        Assert.Equal(10, _stages.FloorsPerStage);
        foreach (StageType stage in new[] { StageType.Prison, StageType.Camp })
        {
            // The state of the game decides, whatever the save says.
            Progress.currentStage = stage;
            Assert.Equal((false, true), (_stages.IsLastFloor(8), _stages.IsLastFloor(9)));
        }
    }

    [Fact]
    public void In_the_camp_the_rooms_are_its_own_though_a_run_is_laid_out()
    {
        _stages.BuildCamp();
        _stages.LayRun(Stage(10));
        Progress.currentStage = StageType.Camp;
        // The ten floors of the run are still laid out, but from here on index 1 is the last floor
        // because the camp has two rooms.
        _game.SetState(GameManager.GameState.Camp);
        Assert.Equal((RoomType.KarmaShop, RoomType.Lobby), (_stages.GetRoom(0).roomType, _stages.GetRoom(1).roomType));
        Assert.Equal((false, true), (_stages.IsLastFloor(0), _stages.IsLastFloor(1)));
        Assert.Null(_stages.GetRoom(-1));
        Assert.Null(_stages.GetCampRoomAtIndex(2));
    }

    [Fact]
    public void Every_room_has_a_square_of_its_own()
    {
        // Floors fill rows of ten squares, so floor 9 ends the first row and floor 10 starts the
        // second. Fifty floors take rows 0 to 4, and the forty encounters take rows 5 to 8, which
        // makes 90 squares without overlap.
        _stages.LayRun(Stage(50));
        Assert.Equal(
            (new Vector2Int(9, 0), new Vector2Int(0, 1)),
            (_stages.GetRoom(9).quadrantPosition, _stages.GetRoom(10).quadrantPosition)
        );
        // Numbering these rooms from 51 keeps their indices clear of the floors, which use 0 to
        // 49.
        List<Room> all =
        [
            .. Enumerable
                .Range(1, 40)
                .Select(encounter => new Room(
                    _stages.Squares.BesideFloors(encounter),
                    RoomType.Pot,
                    StageManager.ROOM_SIZE,
                    50 + encounter,
                    -1
                )),
        ];
        for (int i = 0; i < 50; i++)
            all.Add(_stages.GetRoom(i));
        Assert.Equal(90, all.Select(room => room.quadrantPosition).Distinct().Count());
        Assert.Equal(90, all.Select(room => room.RoomIndex).Distinct().Count());
        // The offset reaches the far corner of a room of 80 by 80 cells, so the grid must cover
        // each room entirely. The world is 10 * 80 by 9 * 80 cells.
        Assert.All(all, room =>
            Assert.NotNull(GridRepository.Instance.GetGridAt(room.gridPosition + new Vector2Int(79, 79)))
        );
        Assert.Equal(new Vector2Int(800, 720), _stages.Squares.WorldSize);
    }

    /// <summary>
    /// Encounters count from 1 and start in row 5: number 12 is the eleventh step after the first,
    /// so it lands at column 1 of row 6. Number 0 is treated like 1. Number 41 has no square left,
    /// shares (9, 8) with number 40 and leaves a warning.
    /// </summary>
    [Theory]
    [InlineData(0, 0, 5, 0)]
    [InlineData(1, 0, 5, 0)]
    [InlineData(12, 1, 6, 0)]
    [InlineData(41, 9, 8, 1)]
    public void Encounters_without_a_place_share_the_last(int encounter, int x, int y, int warnings)
    {
        Assert.Equal(new Vector2Int(x, y), _stages.Squares.BesideFloors(encounter));
        Assert.Equal(warnings, _ground.Log.Warnings.Count);
    }

    [Fact]
    public void A_new_stage_forgets_the_cells_of_the_old_one()
    {
        _stages.LayRun(Stage(2));
        // Keeps hold of a cell of the first layout. After the second layout the same position has
        // no tile while this cell still has its own, which shows that the cells were replaced and
        // not emptied.
        Grid? old = GridRepository.Instance.GetGridAt(3, 3);
        _ground.Make(new Floor()).Initialize(old);
        _stages.LayRun(Stage(2));
        Assert.Null(GridRepository.Instance.GetGridAt(3, 3)?.GridTile);
        Assert.NotNull(old?.GridTile);
    }

    [Fact]
    public void A_narrow_world_puts_the_lobby_above_the_shop()
    {
        // Two rooms side by side need 160 cells. At 159 the second doesn't fit beside the first
        // and goes one row up.
        _stages.worldGridSize = new(159, 400);
        _stages.BuildCamp();
        Assert.Equal(new Vector2Int(0, 1), _stages.GetCampRoomAtIndex(1).quadrantPosition);
    }

    [Fact]
    public void Before_its_layout_a_stage_has_at_least_a_fight_and_a_boss()
    {
        // No layout exists yet, so the fallback counts, raised from 1 to 2 to leave room for a
        // fight and a boss. A definition with a count of its own is taken at its word.
        _stages.fallbackFloorCount = 1;
        Assert.Equal(2, _stages.FloorsPerStage);
        Assert.Equal(12, _stages.GetActiveFloorCount(new() { defaultFloorCount = 12 }));
    }

    [Fact]
    public void A_special_map_may_be_one_room()
    {
        _stages.fallbackFloorCount = 1;
        Progress.currentStage = StageType.Sokoban;
        // The registry entry for the current stage is what lifts the minimum of two floors, so the
        // single room is also the last one.
        _stages.specialMapRegistry = new()
        {
            entries =
            [
                new()
                {
                    key = StageType.Sokoban,
                    gameMode = GameModeType.Sokoban,
                    roomType = RoomType.Sokoban,
                    roomDatabase = new(),
                },
            ],
        };
        Assert.Equal((1, true), (_stages.FloorsPerStage, _stages.IsLastFloor(0)));
    }

    [Fact]
    public void The_classic_challenge_counts_through_its_stages()
    {
        _stages.LayRun(Stage(10));
        // Floors are set from 0 and shown from 1. In segment 2 of a classic run the two stages
        // before it are added, 2 * 10 + 3 + 1 = 24, and the total covers four stages of ten.
        _stages.SetCurrentFloor(3);
        Assert.Equal((4, 10), (_stages.GetDisplayedCurrentFloor(), _stages.GetDisplayedTotalFloors()));
        Progress.gameMode = GameModeType.Classic;
        Progress.classicRun = new ClassicRunState { currentSegmentIndex = 2 };
        Assert.Equal((24, 40), (_stages.GetDisplayedCurrentFloor(), _stages.GetDisplayedTotalFloors()));
        Assert.True(_stages.IsCurrentStageEvent);
        // A floor past the end is held at the last index, 9 of ten floors.
        _stages.SetCurrentFloor(12);
        Assert.Equal(9, _stages.CurrentFloorIndex);
    }

    /// <summary>
    /// In a classic run floor 3 of segment 2 is kept under 2 * 10 + 3 = 23, so that equal floors of
    /// different segments don't share a save. Floor 12 is already past one stage and isn't shifted,
    /// 40 is held at 39, the last of forty, and -1 passes through. Other modes use the floor as it
    /// is.
    /// </summary>
    [Theory]
    [InlineData(GameModeType.Normal, 3, 2, 3)]
    [InlineData(GameModeType.Classic, 3, 2, 23)]
    [InlineData(GameModeType.Classic, 12, 2, 12)]
    [InlineData(GameModeType.Classic, 40, 9, 39)]
    [InlineData(GameModeType.Classic, -1, 2, -1)]
    public void Each_room_of_a_run_is_kept_under_its_own_number(GameModeType mode, int floor, int segment, int key) =>
        Assert.Equal(
            key,
            StageManager.GetStableRoomSaveKeyForLinearFloor(
                floor,
                new()
                {
                    gameMode = mode,
                    classicRun = new() { currentSegmentIndex = segment },
                }
            )
        );

    [Fact]
    public void No_room_comes_again_while_another_of_its_kind_is_left()
    {
        // Counts the rooms that can be drawn for a plain fight in the Prison. The stage gets one
        // fight more than that and a boss: with four such rooms, five fights, so only the fifth
        // has to repeat.
        int different = DataManager.Instance.RoomDB.allRooms.Count(room =>
            (room.roomType, room.stageCode) == (RoomType.CombatNoSecret, (int)StageType.Prison)
        );
        _stages.LayRun(Stage(different + 2));
        string[] met = new string[different + 1];
        for (int floor = 0; floor < met.Length; floor++)
        {
            Room room = _stages.GetRoom(floor);
            Assert.True(_stages.InstantiateFromSaveOrRandom(room));
            // The name is read after the room is instantiated, since it is that step which chooses
            // the prefab.
            met[floor] = room.PrefabName;
        }
        Assert.Distinct(met[..^1]);
        Assert.Contains(met[^1], met[..^1]);
    }

    [Fact]
    public void Taking_a_stage_down_keeps_its_layout()
    {
        _stages.LayRun(Stage(5));
        Room pots = _stages.SideRooms.Ensure(RoomType.Pot, 1); // A kind that lies there.
        SceneObject built = pots.instantiatedRoom = new SceneObject("pots");
        bool? wasTeardown = null;
        built.Add(new RoomController { roomData = pots });
        // The teardown flag is true only while Clear is at work, so it is read from within the
        // destruction of the room and kept for the check afterwards.
        built.Add(new Ending { then = () => wasTeardown = StageManager.IsSideRoomTeardownInProgress });
        // This saved type selects which side room counts as the prepared one.
        Progress.preparedSecretRoomType = RoomType.Pot;
        Assert.Same(pots, _stages.GetPreparedSpecialRoom());

        _stages.Clear();
        Assert.Equal((true, false), (wasTeardown, StageManager.IsSideRoomTeardownInProgress));
        Assert.Null(_stages.GetPreparedSpecialRoom());
        Assert.Null(_stages.GetRoom(0));
        // The rooms are gone, but the plan of the stage remains.
        Assert.Equal(5, _stages.CurrentStageData.roomSequence.Count);
    }

    [Fact]
    public void The_karma_shop_alone_takes_the_place_of_the_whole_camp()
    {
        _stages.BuildCamp();
        // Taken before the rebuild, as the camp no longer has a room at index 1 after it. The old
        // object must also be destroyed, not merely forgotten.
        SceneObject? lobby = _stages.GetCampRoomAtIndex(1).instantiatedRoom;
        _stages.BuildKarmaShop();
        Assert.Equal(
            (RoomType.KarmaShop, null, false),
            (_stages.GetCampRoomAtIndex(0).roomType, _stages.GetCampRoomAtIndex(1), lobby?.IsAlive)
        );
    }

    /// <summary>
    /// The last two columns are the range that can come out: 1 is raised to 2, and 5 to 8 includes
    /// both ends.
    /// </summary>
    [Theory]
    [InlineData(10, 10, 10, 10)]
    [InlineData(1, 1, 2, 2)]
    [InlineData(5, 8, 5, 8)]
    public void Floors_are_drawn_only_when_there_is_a_choice(int min, int max, int least, int most)
    {
        // The fallbacks fill what the definition lacks: the default of 1 gives way to 7 and the
        // missing rules to those passed in. Without a source of chance the count is the least
        // allowed.
        StageManager.LinearStageDefinition stage = new StageManager.LinearStageDefinition
        {
            defaultFloorCount = 1,
            minFloorCount = min,
            maxFloorCount = max,
            roomRules = null,
        }.CloneWithFallbacks(7, new() { secretCombatChance = 0.1f });
        Assert.Equal(
            (7, 0.1f, least),
            (stage.defaultFloorCount, stage.roomRules?.secretCombatChance, stage.ResolveFloorCount(null))
        );
        var chance = new SeededChance(1);
        int[] drawn = [.. Enumerable.Range(0, 100).Select(_ => stage.ResolveFloorCount(chance))];
        Assert.Equal((least, most), (drawn.Min(), drawn.Max()));
        // A fixed count must not use up a draw, or everything drawn later from the same source
        // would shift. The next value is therefore compared with the first one of a fresh source
        // with the same seed.
        Assert.Equal(least == most, chance.NextDouble() == new SeededChance(1).NextDouble());
    }

    /// <summary>
    /// The last floor is the boss and those before it are plain fights, so two floors are the
    /// smallest stage with both.
    /// </summary>
    static StageData Stage(int floors) =>
        new(1, [.. Enumerable.Repeat(RoomType.CombatNoSecret, floors - 1), RoomType.Boss], 7);

    /// <summary>
    /// Runs a callback at the moment its object is destroyed, which lets a test look at state that
    /// exists only then.
    /// </summary>
    sealed class Ending : Component
    {
        public required Action then;

        protected override void Destroyed() => then();
    }
}
