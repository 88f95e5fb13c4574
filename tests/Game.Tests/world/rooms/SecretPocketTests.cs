/*
 * Checks that a closed secret corner keeps everything in it out of the game until a wall next to
 * it falls: fights, summons, dives, blessings and clicks. The constructor lays a run of one room,
 * builds the plan there and makes it the current room. Tests that need other walls clear its cells
 * and build a new room in the same place, so all coordinates count from the same corner. Put fills
 * a cell, Break fells a wall, and the two counters show how often the corner was opened and
 * entered.
 */
using System.Numerics;
using Engine;
using Xunit;

/// <summary>
/// A room whose lower left corner lies behind breakable walls (w and W, of which W also sparkles), with the golden
/// elevator (G) in it.
/// </summary>
public sealed class SecretPocketTests : IDisposable
{
    /// <summary>
    /// The lowest row is y 0. The elevator is at (1, 1), the walls that sparkle are at (2, 1) and
    /// (1, 2), and the plain one at (2, 2) touches the elevator only across the corner.
    /// </summary>
    const string Plan = """
        #######
        #.....#
        #.....#
        #.....#
        #Ww...#
        #GW...#
        #######
        """;

    readonly GameDriver _driver = GameDriver.Start();
    readonly RoomController _room;
    readonly Vector2Int _corner;
    int _opened,
        _entered;

    /// <summary>
    /// The run comes first, because Build takes its room from it. The counters listen to this first
    /// room only, so _opened says nothing about rooms that a test builds later.
    /// </summary>
    public SecretPocketTests()
    {
        _driver.Find<StageManager>().LayRun(new StageData(1, [RoomType.CombatWithSecret], 1));
        _room = Build(Plan);
        _corner = _room.roomData.gridPosition;
        _driver.Find<GameManager>().CurrentRoom = _room;
        _room.onSecretEntranceOpened += () => _opened++;
        _driver.Find<EventManager>().OnSecretRoomEntered += () => _entered++;
        // Until the elevator has opened, nobody can stand there.
        _driver.Run(1);
    }

    /// <summary>
    /// Looked up anew at each use.
    /// </summary>
    Grid Hidden => At(1, 1);

    public void Dispose() => _driver.Dispose();

    [Fact]
    public void A_fallen_wall_opens_it_once_and_for_good()
    {
        Enemy hidden = Put(1, 1),
            other = Put(5, 5);
        Assert.Equal(
            (false, true),
            (RoomController.IsEnemyValidCombatTarget(hidden), RoomController.IsEnemyValidCombatTarget(other))
        );
        // The walls themselves don't belong to the closed zone: (2, 2) is outside it, like the
        // open floor at (3, 1).
        Assert.Equal(
            (true, false, false),
            (
                RoomController.IsGridInClosedSecretZone(Hidden),
                _room.IsClosedSecretZone(At(3, 1)),
                _room.IsClosedSecretZone(At(2, 2))
            )
        );
        // Falls without opening anything, as it is only diagonal to the elevator. The wall at (2,
        // 1) opens the corner, and the one at (1, 2) comes too late to be counted again.
        Break(2, 2);
        Assert.Equal((0, 0), (_opened, _entered));
        Break(2, 1);
        Break(1, 2);
        Assert.Equal(
            (1, 1, true, false),
            (_opened, _entered, RoomController.IsEnemyValidCombatTarget(hidden), _room.IsClosedSecretZone(Hidden))
        );
        // Coming back to the room neither closes the corner nor reports it again. The cell still
        // belongs to the secret zone, which is just not closed any more.
        _room.DeactivateRoom();
        _room.ActivateRoom();
        Assert.Equal(
            (1, 1, false, true),
            (_opened, _entered, _room.IsClosedSecretZone(Hidden), _room.IsInSecretZone(Hidden))
        );
    }

    /// <summary>
    /// Half of the walls shine. Behind those that are left, nobody finds anything that he hasn't seen.
    /// </summary>
    [Fact]
    public void Once_it_is_found_no_wall_around_it_promises_anything()
    {
        var lights = new List<SecretWallSparkle>();
        _room.Object.GetAllInChildren(lights);
        Assert.Equal(2, lights.Count);
        // Switched on by hand, so that a light found off later was put out by the opening.
        lights.ForEach(light => light.sparkleParticles.Object.IsOn = true);
        Break(2, 2);
        Assert.All(lights, light => Assert.True(light.sparkleParticles.Object.IsOn));
        Break(2, 1);
        // The light of the fallen wall is gone with it, and the one left is at (1, 2).
        Assert.False(lights.Single(light => light.IsAlive).sparkleParticles.Object.IsOn);
    }

    /// <summary>Two clicks lead through whatever bars the way, but there he sees only solid wall.</summary>
    [Theory]
    [InlineData(1, 1, 0)]
    [InlineData(1, 0, 0)]
    [InlineData(2, 1, 1)]
    public void Only_a_click_on_what_closes_it_breaks_in(int x, int y, int opened)
    {
        // More than enough, so that a wall that stays up doesn't do so for lack of pickaxes.
        ItemManager.Instance.AddPickaxes(9);
        Player hero = _driver.Put<Player>("warrior", _corner.x + 4, _corner.y + 4);
        _driver.Open<FixedCanvasManager>();
        // The camera must be in place before a cell is turned into a point on the canvas. The
        // point is worked out again for each click, in case the view has moved.
        _driver.Find<CameraController>().PrepareFollowTargetImmediate(hero.Object);
        for (int clicks = 0; clicks < 2; clicks++)
        {
            _driver.Run(3);
            Vector2 place = _driver.Game.Drawing.Camera.ToCanvas(new(_corner.x + x, _corner.y + y));
            _driver.Tap(place, finger: InputEvent.Mouse);
        }
        _driver.Run(3);
        // The cells are the hidden one, the outer wall below it and the wall at (2, 1). Only the
        // last one opens the corner.
        Assert.Equal(opened, _opened);
    }

    [Fact]
    public void Nobody_in_it_can_fight_until_it_is_found()
    {
        // The hero stands as near as he can, across the corner, and has hurt them through the wall.
        Break(2, 2);
        _driver.Run(1);
        Player hero = _driver.Put<Player>("warrior", _corner.x + 2, _corner.y + 2);
        _driver.Find<GameManager>().SetRoomPhase(GameManager.RoomPhase.Active);
        int life = hero.CurrentHp;
        // One foe for each way to begin, if it fits into the corner.
        foreach (
            EnemyData kind in _driver
                .Content.All<EnemyData>()
                .Where(kind => kind.prefab.Get<Enemy>().data.gridSize == new Vector2Int(1, 1))
                .DistinctBy(kind => kind.prefab.Get<StateMachine>()?.initialState)
        )
        {
            Enemy hidden = Hide(kind.prefab);
            // Three seconds and a wound from the hero have neither moved the foe nor cost the hero
            // any life.
            Assert.Equal((Hidden, life), (hidden.ThisGrid, hero.CurrentHp));
            // The cell has to be free again before the next kind can be set down in it.
            hidden.GridClear();
            Pool.Return(hidden.Object);
        }
        // The counterpart: the same treatment, but then the wall falls. Now the foe must leave its
        // cell and hurt the hero, which shows that it was only the wall that held it.
        Enemy found = Hide(_driver.Content.Get<Template>("panic"));
        Break(2, 1);
        _driver.StepUntil(() => hero.CurrentHp < life, maxSeconds: 5);
        Assert.NotEqual(Hidden, found.ThisGrid);

        // Puts a foe into the corner, gives it time to get ready, and wounds it in the hero's
        // name, since a wound might rouse it. Two more seconds are left for an answer.
        Enemy Hide(Template kind)
        {
            Enemy enemy = Pool.Get(kind, default).Get<Enemy>();
            Assert.True(enemy.Initialize(Hidden));
            _driver.Run(1.1f);
            enemy.HealthSystem.TakeDamage(Fighters.Hit(1, hero));
            _driver.Run(2);
            return enemy;
        }
    }

    [Fact]
    public void No_line_of_a_commander_leads_there_until_it_is_found()
    {
        Enemy hidden = Put(1, 1),
            commander = Put(4, 1);
        // Put only sets the enemy on its cell. The room has to know it as one of its own too, but
        // it needn't fall for the room to be cleared.
        _room.RegisterSpawnedEnemy(hidden, countTowardsClear: false);
        commander.BecomeElite(EliteVariantType.Commander);
        _driver.Run(0.3f);
        Assert.Equal(0, hidden.DamageReductionRate);
        Break(2, 1);
        // The protection isn't there at once, so a moment passes before each look.
        _driver.Run(0.3f);
        Assert.Equal(0.5f, hidden.DamageReductionRate);
    }

    [Fact]
    public void Who_finds_his_cell_taken_after_a_dive_does_not_come_up_there()
    {
        Enemy diver = Put(3, 1);
        diver.Vanish();
        // His own cell and four near it are taken. The hidden cell (1, 1) is now as near to him as
        // the free one at (5, 1), two steps away, so nearness alone wouldn't keep him out.
        foreach (Vector2Int taken in new Vector2Int[] { new(3, 1), new(4, 1), new(3, 2), new(3, 3), new(4, 2) })
            Put(taken.x, taken.y);
        diver.ComeBack();
        // Being a valid target shows that he hasn't come up in the closed corner.
        Assert.Equal((false, true), (diver.IsVanished, RoomController.IsEnemyValidCombatTarget(diver)));
    }

    [Fact]
    public void Who_finds_it_taken_does_not_come_up_behind_other_walls_either()
    {
        // The old room must give up its cells before another is built on them.
        _room.CleanupGridRefs();
        _driver.Find<GameManager>().CurrentRoom = Build(
            """
            #######
            #.w...#
            #######
            """
        );
        _driver.Put<Player>("warrior", _corner.x + 4, _corner.y + 1);
        Enemy diver = Put(3, 1);
        diver.Vanish();
        Put(3, 1);
        diver.ComeBack();
        // Hero and enemy hold (4, 1) and (3, 1), so only (1, 1) and (5, 1) are free, both two
        // steps away. The first is behind the wall, though no elevator is there.
        Assert.Equal(At(5, 1), diver.ThisGrid);
    }

    [Fact]
    public void Nobody_is_called_into_it_until_it_is_found()
    {
        _room.CleanupGridRefs();
        _driver.Find<GameManager>().CurrentRoom = Build(
            """
            ######
            #G.W.#
            ######
            """
        );
        Enemy digger = Put(4, 1);
        Call();
        Assert.False(At(2, 1).HasMainObject());
        Break(3, 1);
        // Two calls, because the first may land where the wall was, at (3, 1). The second then has
        // only (2, 1) left.
        Call();
        Call();
        Assert.True(At(2, 1).HasMainObject());

        void Call() =>
            new SummonEffectModule { summonObject = _driver.Content.Get<Template>("dug-up"), range = 2 }.Execute(
                new() { CasterObject = digger.Object, effectPosition = digger.Vector3Pos }
            );
    }

    /// <summary>Whoever has no pickaxe could never clear the room.</summary>
    [Theory]
    [InlineData(false)]
    [InlineData(true)]
    public void Nobody_is_called_behind_walls_that_hide_no_elevator_either(bool isByTotem)
    {
        _driver.Find<SaveLoadDataManager>().Progress.currentStage = StageType.Prison;
        _room.CleanupGridRefs();
        _driver.Find<GameManager>().CurrentRoom = Build(
            """
            ######
            #.w..#
            ######
            """
        );
        _driver.Put<Player>("warrior", _corner.x + 4, _corner.y + 1);
        Enemy caller = Put(3, 1);
        // Caller and hero fill the open side, so the cell behind the wall is the only free one.
        // The summons start from (1, 1) or (2, 1), close enough to reach it.
        Call();
        Assert.False(At(1, 1).HasMainObject());
        Break(2, 1);
        // Leaves three free cells, and any of them will do. This shows that the call itself works
        // and that only the wall stopped it before.
        caller.GridClear();
        Call();
        Assert.True(At(1, 1).HasMainObject() || At(2, 1).HasMainObject() || At(3, 1).HasMainObject());

        void Call()
        {
            BaseEffectModule call = isByTotem
                ? new MonsterTotemSummonEffectModule()
                : new SummonEffectModule { summonObject = _driver.Content.Get<Template>("dug-up"), range = 1 };
            call.Execute(new() { CasterObject = caller.Object, effectPosition = At(isByTotem ? 1 : 2, 1).vector3Pos });
            // What is called appears a little later.
            _driver.Run(0.7f);
        }
    }

    /// <summary>An archer's blow throws foes two cells ahead, and with that card also those beside it.</summary>
    [Theory]
    [InlineData(false, 3)]
    [InlineData(true, 1)]
    public void A_wide_blow_at_a_wall_throws_nobody_behind_it(bool isWallGone, int thrownTo)
    {
        _room.CleanupGridRefs();
        _driver.Find<GameManager>().CurrentRoom = Build(
            """
            ######
            ###..#
            #.w..#
            ######
            """
        );
        Player hero = _driver.Put<Player>("archer", _corner.x + 3, _corner.y + 1);
        _driver.Find<KarmaManager>().GetEffectById("KarmaPositiveMeleeToAoEDamageEffect_G3").Apply(hero);
        Enemy foe = _driver.Put<Enemy>("sparring-foe", _corner.x + 3, _corner.y + 2);
        // It has to outlive the blow, or there would be no place to read.
        foe.HealthSystem.SetCheatImmortal(true);
        if (isWallGone)
        {
            Break(2, 1);
            // Stands where the wall was, so that the blow to the left has something to hit.
            _driver.Put<Pot>("pot", _corner.x + 2, _corner.y + 1);
        }
        _driver.Press(Key.A);
        _driver.Run(0.5f);
        // The only open cell with x 1 is the one behind the wall. A foe that reads 3 has stayed in
        // its column, and one that reads 1 was thrown two cells to the left.
        Assert.Equal(thrownTo, foe.ThisGrid.x - _corner.x);
    }

    /// <summary>
    /// What counts is where an enemy began and not just where it stands: moved to the far corner at
    /// (5, 5), it is still no target.
    /// </summary>
    [Fact]
    public void Who_began_in_it_is_no_target_outside_either_until_it_is_found()
    {
        Enemy hidden = Put(1, 1);
        _room.RegisterSpawnedEnemy(hidden, countTowardsClear: false);
        hidden.GridClear();
        Assert.True(hidden.SetGrid(At(5, 5)));
        Assert.False(RoomController.IsEnemyValidCombatTarget(hidden));
        Break(2, 1);
        Assert.True(RoomController.IsEnemyValidCombatTarget(hidden));
    }

    /// <summary>
    /// The spawn source alone makes it hidden, even on open floor.
    /// </summary>
    [Fact]
    public void Who_hides_elsewhere_is_a_target_as_soon_as_anything_was_found()
    {
        Enemy lurker = Put(5, 5);
        lurker.SpawnSource = SpawnSource.SecretRoom;
        Assert.False(RoomController.IsEnemyValidCombatTarget(lurker));
        Break(2, 1);
        Assert.True(RoomController.IsEnemyValidCombatTarget(lurker));
    }

    [Fact]
    public void Blessings_drop_only_where_the_hero_can_take_it()
    {
        // The enemy stands on (5, 4) and has claimed (5, 5) for its next step, so both are lost
        // for a drop.
        At(5, 5).Reserve(Put(5, 4));
        List<Grid> free = _room.GetBlessingSpawnGrids();
        // Of 25 cells four are the corner, one is taken and one will be.
        Assert.Equal(
            (19, false, false, false),
            (free.Count, free.Contains(Hidden), free.Contains(At(2, 1)), free.Contains(At(5, 5)))
        );
        Break(2, 1);
        // Two more than before: the cell of the fallen wall and the one behind it. The other two
        // walls still stand.
        Assert.Equal(21, _room.GetBlessingSpawnGrids().Count);
    }

    [Fact]
    public void One_place_at_most_hides_something_and_the_same_run_finds_it_again()
    {
        HashSet<string> found = [];
        for (int run = 0; run < 25; run++)
        {
            // The run id decides what is hidden, so a new one is a new draw, and building twice
            // under the same one must give the same.
            _driver.Find<SaveLoadDataManager>().ActiveRun.runId = $"run {run}";
            string first = Hidden();
            Assert.Equal(first, Hidden());
            found.Add(first);
        }
        // Nothing, a pot in each of three places, and some enemies.
        Assert.InRange(found.Count, 5, 25);

        // Builds the room afresh and tells what lies on the three open places, by name and cell.
        // It clears the room away again, so that the next one finds the cells empty.
        string Hidden()
        {
            _room.CleanupGridRefs();
            RoomController room = Build(
                """
                ######
                #G???#
                ######
                """
            );
            room.ActivateRoom();
            GridEntity[] things = [.. new[] { 2, 3, 4 }.Select(x => At(x, 1).GridEntity).OfType<GridEntity>()];
            Assert.InRange(things.Length, 0, 1);
            // An enemy in there must not hold up the clearing of the room, as the hero may never
            // find it.
            Assert.DoesNotContain(things, thing =>
                thing is Enemy enemy && (enemy.CountTowardsClear || RoomController.IsEnemyValidCombatTarget(enemy))
            );
            string names = string.Join(' ', things.Select(thing => $"{thing.Name} {thing.ThisGrid}"));
            room.DeactivateRoom();
            room.CleanupGridRefs();
            room.Object.Destroy();
            return names;
        }
    }

    /// <summary>The room was cleared without him, and the game is closed.</summary>
    [Fact]
    public void Whoever_guards_it_is_still_there_after_a_break_until_he_has_fallen()
    {
        SaveLoadDataManager save = _driver.Find<SaveLoadDataManager>();
        save.ActiveRun.runInProgress = true;
        // Records need an entry for this room, or the opened wall and the fallen guard would be
        // forgotten.
        _driver.Find<StageManager>().FindOrCreateRoomSave(_room.roomData);
        RoomController room = _room;
        // Tries run ids until one hides an enemy. The id then stays, so each later build would
        // draw the same guard again.
        for (int run = 0; room.SpawnedEnemies.Count == 0; run++)
        {
            save.ActiveRun.runId = $"run {run}";
            BuildAgain();
        }
        EnemyType kind = room.SpawnedEnemies[0].enemyType;
        Break(3, 2);
        room.Records.MarkCleared();
        BuildAgain();
        Enemy guard = Assert.Single(room.SpawnedEnemies);
        // The wall was broken before the rebuild, and the guard is a target at once, so the
        // opening was remembered as well.
        Assert.Equal((kind, true, true), (guard.enemyType, room.IsCleared, room.IsValidCombatTarget(guard)));
        guard.HealthSystem.ForceKill();
        BuildAgain();
        // The same draw would bring him back, so it is his recorded fall that keeps him away.
        Assert.Empty(room.SpawnedEnemies);

        // Stands in for closing and loading the game: the old room goes with all its objects, and
        // only the save is left to tell the new one what happened.
        void BuildAgain()
        {
            room.DeactivateRoom();
            room.CleanupGridRefs();
            room.Object.Destroy();
            room = Build(
                """
                ########
                #G?W...#
                ####...#
                ########
                """
            );
            room.ActivateRoom();
        }
    }

    /// <summary>All rooms of a stage are built while the hero is still on its first floor.</summary>
    [Fact]
    public void Whoever_hides_in_it_is_as_strong_as_the_others_on_his_floor()
    {
        SaveLoadDataManager save = _driver.Find<SaveLoadDataManager>();
        save.Progress.currentStage = StageType.Prison;
        RoomController room = _room;
        for (int run = 0; room.SpawnedEnemies.Count == 0; run++)
        {
            room.CleanupGridRefs();
            save.ActiveRun.runId = $"run {run}";
            // The last round left the floor at 6, and the room has to be built on floor 0 each
            // time.
            save.Progress.currentFloorInStage = 0;
            room = Build(
                """
                ########
                #G?W...#
                ####...#
                ########
                """
            );
            // Raised between building and activating. A strength fixed while building would be
            // that of floor 0 and differ from the enemy spawned below.
            save.Progress.currentFloorInStage = 6;
            room.ActivateRoom();
        }
        Enemy hidden = room.SpawnedEnemies[0];
        // The same kind, spawned openly on floor 6, gives the measure.
        Assert.True(room.SpawnEnemyAtRandom(hidden.enemyType));
        Enemy other = room.SpawnedEnemies[1];
        Assert.Equal(
            (other.MaxHp, other.AttributeSystem.GetBaseStat(StatType.Attack)),
            (hidden.MaxHp, hidden.AttributeSystem.GetBaseStat(StatType.Attack))
        );
    }

    /// <summary>
    /// Builds a plan at the place of the run's only room. The position is set before Initialize, as
    /// the cells are laid from there. The room isn't activated, so tests that need hidden things
    /// call ActivateRoom themselves.
    /// </summary>
    RoomController Build(string floor)
    {
        Room data = _driver.Find<StageManager>().GetRoom(0);
        RoomController room = _driver.Make(
            new RoomController(),
            new RoomPlan { floor = floor, legend = _driver.Content.Get<RoomLegend>("common") }
        );
        room.Object.Position = new(data.gridPosition.x, data.gridPosition.y);
        room.Initialize(data);
        room.GenerateRoomContents();
        return room;
    }

    Grid At(int x, int y) => _driver[_corner.x + x, _corner.y + y];

    Enemy Put(int x, int y) => _driver.Put<Enemy>("panic", _corner.x + x, _corner.y + y);

    /// <summary>
    /// Fails if no wall is there, so a wrong coordinate can't pass unnoticed.
    /// </summary>
    void Break(int x, int y) => ((Wall)At(x, y).GridEntity).BreakObstacle();
}
