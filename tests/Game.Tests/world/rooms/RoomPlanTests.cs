/*
 * Checks floor plans on three levels. First comes reading: a plan in a content folder is parsed,
 * and its mistakes are collected as texts. Then RoomPlanCheck judges whether a hero could play a
 * room, and returns one reason or null. The last tests go through the real rooms of the game, how
 * they fill up from floor to floor, and whether the lists hold enough of them for a run.
 */
using Engine;
using Xunit;

public sealed class RoomPlanTests
{
    /// <summary>
    /// The floors stand in an XML attribute, where a plain line break would be read as a space.
    /// Written as &amp;#10; it stays a line break.
    /// </summary>
    [Theory]
    [InlineData("..&#10;h.", "")]
    [InlineData("&#10;  ..&#10;  h.&#10;", "")]
    [InlineData("..&#10;.", "all rows must be as long as the first one, but \".\" isn't")]
    [InlineData("x.&#10;..", "the legend lacks 'x'")]
    [InlineData(" ", "a room has from 1 to 80 rows and columns")]
    public void A_floor_plan_with_a_mistake_is_refused_with_its_reason(string floor, string mistake)
    {
        // The hall uses the small legend, which is like the common one but has its own h. One good
        // plan thus tests both the inherited and the replaced sign.
        using var folder = new PlantedContent(typeof(RoomPlan).Assembly);
        Content content = folder
            .With("ground.xml", "<Object/>")
            .With("hero.xml", "<Object/>")
            .With("rooms/legends/common.json", """{ "tiles": { ".": ["ground"], "h": ["ground"] } }""")
            .With("rooms/legends/small.json", """{ "like": "common", "tiles": { "h": ["ground", "hero"] } }""")
            .With("rooms/hall.xml", $"<Object><RoomPlan legend=\"small\" floor=\"{floor}\"/></Object>")
            .Read(new TemplateFormat());
        // Joined without a separator, so a second mistake would spoil the match, and a good plan
        // gives an empty text.
        Assert.Equal(mistake, string.Join("", content.Mistakes.Select(one => one.Text)));
        if (mistake.Length > 0)
            return;
        RoomPlan plan = content.Get<Template>("hall").Get<RoomPlan>();
        // Row 0 is the lowest. In the plan of \"..\" over \"h.\" the cell (0, 0) is therefore h,
        // with ground and hero, and (0, 1) is a dot that comes from the common legend.
        Assert.Equal(
            (2, 2, "ground hero", "ground"),
            (plan.Columns, plan.Rows, string.Join(' ', plan.TilesAt(0, 0)), string.Join(' ', plan.TilesAt(0, 1)))
        );
        // Mirroring changes what TilesAt answers, though the plan has been read already: with two
        // columns, x 0 now shows column 1 and x 1 shows column 0, where h is.
        plan.isMirrored = true;
        Assert.Equal(("ground", "ground hero"), (Join(0), Join(1)));

        string Join(int x) => string.Join(' ', plan.TilesAt(x, 0));
    }

    /// <summary>
    /// X is the way out, h the hero, p a pot, e a foe, ^ spikes, n shoots upwards, G leads to a secret room, and B is a
    /// boss.
    /// </summary>
    [Theory]
    [InlineData("#X#", "#.#", "#h#", "needs 7 places for foes that the hero can reach, but has 0")]
    [InlineData("#X#", "#p#", "#h#", "has no way out that the hero can reach")]
    [InlineData("#X#", "#G#", "#h#", "has a golden elevator that no cracked wall closes off")]
    [InlineData("#X#", "#.#", "#.#", "needs one free place where the hero begins")]
    [InlineData("#X#", "#..", "#h#", "is open at (2, 2)")]
    [InlineData("#X#", "#^#", "#h#", "has a trap within 2 cells of where the hero begins")]
    [InlineData("#X#", "#^#\n#.#\n#.#", "#h#", "has traps on the only way out")]
    [InlineData("#X#", "#e#", "#h#", "has a foe within 2 cells of where the hero begins")]
    [InlineData("#X#", "#.#", "#h#\n#.#\n#.#\n#n#", "has a trap that shoots at where the hero begins")]
    [InlineData("#X#", "#.#", "#h#\n###\n###\n#e#", "has a place for a foe that the hero can't reach")]
    [InlineData("#X#", "#.#", "#h#\n###\n#p#", "has something at (1, 1) that nobody ever gets to")]
    [InlineData("#X#", "#B#", "#h#", null)]
    public void A_room_that_cannot_be_played_is_refused(string top, string middle, string bottom, string? mistake)
    {
        using GameDriver driver = GameDriver.Start();
        // A closing wall is added below, so the last row of the bottom part is y 1. In the open
        // room the rows from below are wall, h, the open row and X, which makes the gap (2, 2).
        var plan = new RoomPlan
        {
            legend = driver.Content.Get<RoomLegend>("common"),
            floor = string.Join('\n', top, middle, bottom, "###"),
        };
        // The only case without a mistake is the one with a boss, so it is checked as a boss room.
        // As a combat room it would be asked for places for foes.
        Assert.Equal(mistake, RoomPlanCheck.MistakeOf(plan, mistake is null ? RoomType.Boss : RoomType.CombatNoSecret));
    }

    /// <summary>J is an altar, i a lamp.</summary>
    [Theory]
    [InlineData("#iJi#", "has no way out that the hero can reach")]
    [InlineData("#.J.#", null)]
    [InlineData("#pJi#", null)]
    public void A_side_room_lets_the_hero_out_again(string middle, string? mistake)
    {
        using GameDriver driver = GameDriver.Start();
        // The middle part is row 2 of five, between the hero at (2, 1) and the way out at (2, 4).
        // It alone decides whether he gets through.
        var plan = new RoomPlan
        {
            legend = driver.Content.Get<RoomLegend>("common"),
            floor = string.Join('\n', "##X##", "#...#", middle, "#.h.#", "#####"),
        };
        // A pot doesn't bar the way here, though it does in the combat room above. Lamp, altar and
        // lamp fill all three cells and do.
        Assert.Equal(mistake, RoomPlanCheck.MistakeOf(plan, RoomType.Blessing));
    }

    /// <summary>
    /// Counts what the plans place on each floor. The numbers hold for every combat room, since any
    /// of them may have to serve on any of these floors.
    /// </summary>
    [Fact]
    public void A_stage_begins_with_three_foes_and_no_traps_and_gets_fuller_one_by_one()
    {
        using GameDriver driver = GameDriver.Start();
        RoomPlan[] plans =
        [
            .. driver
                .Manager<DataManager>()
                .RoomDB.allRooms.Where(room => room.roomType is RoomType.CombatNoSecret or RoomType.CombatWithSecret)
                .Select(room => room.prefab.Get<RoomPlan>()),
        ];
        // In order: foes on floor 3, traps on floor 3, foes on floor 4.
        Assert.All(plans, plan =>
            Assert.Equal(
                (3, 0, 4),
                (Count<EnemySpawner>(plan, floor: 3), Count<Trap>(plan, floor: 3), Count<EnemySpawner>(plan, floor: 4))
            )
        );
        Assert.All(plans, plan => Assert.InRange(Count<EnemySpawner>(plan, floor: 7), 7, 20));
        // Range(4, 6) gives the floors 4 to 9. Each is compared with the one before it, so 4 is
        // held against 3 and 9 against 8, and may add one foe or none but never lose one.
        Assert.All(plans, plan =>
            Assert.All(Enumerable.Range(4, 6), floor =>
                Assert.InRange(Count<EnemySpawner>(plan, floor) - Count<EnemySpawner>(plan, floor - 1), 0, 1)
            )
        );
        Assert.All(plans, plan => Assert.Equal(0, Count<Trap>(plan, floor: 5)));
        // One plan with traps on floor 6 is enough, as a room needn't have any.
        Assert.Contains(plans, plan => Count<Trap>(plan, floor: 6) > 0);
        // Where crowds are promised, the first floor has places for them, but no traps.
        Assert.All(plans, plan =>
            Assert.Equal(
                (Count<EnemySpawner>(plan, floor: 6), 0),
                (Count<EnemySpawner>(plan, floor: 1, floorOfFoes: 6), Count<Trap>(plan, floor: 1, floorOfFoes: 6))
            )
        );

        // Numbers the cells row by row and turns each number back into a place: with 7 columns,
        // cell 9 is (2, 1). A cell counts once, however many of its tiles carry a T.
        static int Count<T>(RoomPlan plan, int floor, int floorOfFoes = 0)
            where T : class =>
            Enumerable
                .Range(0, plan.Rows * plan.Columns)
                .Count(cell =>
                    plan.TilesAt(cell % plan.Columns, cell / plan.Columns, floor, floorOfFoes)
                        .Any(tile => tile.Get<T>() is not null)
                );
    }

    /// <summary>
    /// Without its line in a list nobody ever sees a room, and its boss fights in a common hall. X is the way out, and
    /// only the practice room lacks it.
    /// </summary>
    [Fact]
    public void Every_room_with_a_way_out_is_in_a_list()
    {
        using GameDriver driver = GameDriver.Start();
        // An entry may lack its prefab, so the set can hold null. That does no harm, because only
        // real templates are looked up in it.
        HashSet<Template?> listed =
        [
            .. driver
                .Content.All<RoomDatabase>()
                .SelectMany(static list => list.allRooms)
                .Select(static room => room.prefab),
        ];
        Assert.Empty(
            driver
                .Content.All<Template>()
                .Where(room => room.Get<RoomPlan>()?.floor.Contains('X') == true && !listed.Contains(room))
                .Select(static room => room.Name)
        );
    }

    [Fact]
    public void There_are_rooms_for_all_that_a_run_asks_for()
    {
        using GameDriver driver = GameDriver.Start();
        StageManager stages = driver.Manager<StageManager>();
        RoomPrefabEntry[] rooms = driver.Manager<DataManager>().RoomDB.allRooms;
        // Only rooms with stage code 0 count towards these numbers.
        Assert.All(
            new (RoomType Type, int Least)[]
            {
                (RoomType.CombatNoSecret, 12),
                (RoomType.CombatWithSecret, 6),
                (RoomType.Boss, 3),
                (RoomType.Blessing, 2),
                (RoomType.Pot, 2),
                (RoomType.TreasureBox, 2),
            },
            asked => Assert.True(rooms.Count(room => room.roomType == asked.Type && room.stageCode == 0) >= asked.Least)
        );
        // Compared in the order of the list, so a lobby that is moved, missing or doubled fails
        // too.
        Assert.Equal([0, 1, 2], rooms.Where(room => room.roomType == RoomType.Lobby).Select(room => room.roomNumber));
        RoomDatabase waves = RoomsOf(StageType.TrialOfBlasphemer),
            raid = RoomsOf(StageType.BorderBlockade);
        Assert.All(driver.Content.All<WaveModeChapterDefinition>().SelectMany(chapter => chapter.stages), level =>
            Assert.DoesNotContain(
                null,
                new[]
                {
                    level.ResolveWaveRoomEntry(waves, 0),
                    level.ResolveWaveRoomEntry(waves, 1),
                    level.ResolveBossRoomEntry(waves),
                }
            )
        );
        Assert.All(driver.Content.All<BorderBlockadeSeasonConfig>(), season =>
            Assert.Equal(RoomType.BorderBlockade, season.ResolveRoomEntry(raid).roomType)
        );
        // The lookup by name must lead back to the very same entry. Two entries that share a
        // prefab name can't both pass.
        Assert.All(rooms, room => Assert.Same(room, DataManager.Instance.RoomDB.GetEntryByPrefabName(room.prefabName)));

        // Throws for a stage without a special map, so that the test names the stage instead of
        // failing later on null.
        RoomDatabase RoomsOf(StageType stage) =>
            stages.TryGetSpecialMap(stage, out SpecialMapRegistry.Entry? map)
                ? map.roomDatabase
                : throw new KeyNotFoundException($"{stage}");
    }
}
