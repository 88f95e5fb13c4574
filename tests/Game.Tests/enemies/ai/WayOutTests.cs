using Engine;
using Xunit;

/// <summary>Several foes around a hero, each of whose blows he could leave if it were the only one.</summary>
public sealed class WayOutTests
{
    const float TapSeconds = 0.09f,
        RestSeconds = 0.1f;

    /// <summary>Whether they drive him into a corner depends on the sides from which the foes come.</summary>
    [Theory]
    [InlineData("skeleton", "skeleton", "skeleton")]
    [InlineData("ghoul", "skeleton", "bat")]
    public void Whoever_always_leaves_the_red_is_never_hit_by_a_crowd(params string[] foes)
    {
        int blows = 0,
            hits = 0,
            atOnce = 0;
        for (int row = 0; row < 4; row++)
            foreach (bool isFirstBelow in new[] { true, false })
                Flee(foes, row, isFirstBelow, ref blows, ref hits, ref atOnce);
        Assert.Equal((0, 2), (hits, atOnce));
        // One blow in less than two seconds: nobody may feel safe among them.
        Assert.True(blows > 150, $"There were only {blows} blows.");
    }

    /// <summary>A hero without a pickaxe would never get to it, and the room would never be cleared.</summary>
    [Fact]
    public void Whoever_teleports_stays_on_his_side_of_a_cracked_wall()
    {
        using var ground = GameDriver.Start("ground");
        ground.Put<Player>("warrior", 3, 4).HealthSystem.SetCheatImmortal(true);
        Enemy ghost = ground.Put<Enemy>("port-ghost", 3, 6);
        for (int y = 0; GridRepository.Instance.GetGridAt(4, y) is not null; y++)
            ground.Put<Wall>("breakable-wall", 4, y);
        var visited = new HashSet<Grid>();
        ground.StepUntil(
            () =>
            {
                visited.Add(ghost.ThisGrid);
                return visited.Count > 8;
            },
            maxSeconds: 120
        );
        Assert.All(visited, static cell => Assert.InRange(cell.x, 0, 3));
    }

    /// <summary>
    /// It would strike three cells, two of which are his ways out. Either he or the third way stands in the red.
    /// </summary>
    [Theory]
    [InlineData(3, 0.6f, 0.6, 0.75)]
    [InlineData(3, 9f, 1.5, 1.75)]
    [InlineData(2, 0.6f, 0.6, 0.75)]
    [InlineData(2, 9f, 1.5, 1.75)]
    public void A_foe_waits_until_red_is_gone_from_the_hero_or_his_way_out_but_not_for_long(
        int column,
        float redSeconds,
        double from,
        double to
    )
    {
        using var ground = GameDriver.Start("ground");
        ground.Put<Player>("warrior", 3, 4);
        ground.Put<Enemy>("skeleton", 4, 4);
        // It rests at first, and would then strike after another 0.1 s.
        ground.Run(1.7f);
        DangerArea.Show(ground[column, 4], redSeconds);
        double start = ground.Game.Clock.Time;
        ground.StepUntil(() => Red.LiesOn(ground[3, 5]), maxSeconds: 3);
        Assert.InRange(ground.Game.Clock.Time - start, from, to);
    }

    /// <summary>It has waited for long when the hero's cell turns red anew.</summary>
    [Fact]
    public void Even_an_impatient_foe_spares_whoever_is_just_fleeing()
    {
        using var ground = GameDriver.Start("ground");
        ground.Put<Player>("warrior", 3, 4);
        ground.Put<Enemy>("skeleton", 4, 4);
        ground.Run(1.7f);
        DangerArea.Show(ground[3, 4], 1.3f);
        ground.Run(1.25f);
        DangerArea.Show(ground[3, 4], 3);
        double start = ground.Game.Clock.Time;
        ground.StepUntil(() => Red.LiesOn(ground[3, 5]), maxSeconds: 3);
        Assert.InRange(ground.Game.Clock.Time - start, 0.7, 0.9);
    }

    [Fact]
    public void Whoever_has_fled_has_time_for_a_blow_before_the_next_red()
    {
        using var ground = GameDriver.Start("ground");
        ground.Put<Player>("warrior", 3, 4);
        ground.Put<Enemy>("skeleton", 4, 5);
        ground.Run(1.5f);
        DangerArea.Show(ground[3, 4], 0.5f);
        ground.Press(Key.W);
        ground.StepUntil(() => ground[3, 4].IsFree, maxSeconds: 1);
        double fled = ground.Game.Clock.Time;
        ground.StepUntil(() => Red.LiesOn(ground[3, 5]), maxSeconds: 3);
        Assert.InRange(ground.Game.Clock.Time - fled, 0.65, 0.9);
    }

    /// <summary>Only two cells beside the hero are free, and one of them is red.</summary>
    [Fact]
    public void Whoever_teleports_leaves_the_hero_his_way_out_of_the_red()
    {
        for (int seed = 1; seed <= 8; seed++)
        {
            using var ground = GameDriver.Start("ground", seed);
            ground.Put<Player>("warrior", 3, 4);
            ground.Put<GridFeature>("obstacle", 2, 4);
            ground.Put<GridFeature>("obstacle", 3, 3);
            ground.Put<Enemy>("nun", 6, 6);
            DangerArea.Show(ground[3, 4], 9);
            DangerArea.Show(ground[4, 4], 9);
            ground.StepUntil(() => !ground[4, 4].IsFree || !ground[3, 5].IsFree, maxSeconds: 4);
            Assert.True(ground[3, 5].IsFree, $"It appeared in his way, with seed {seed}.");
        }
    }

    /// <summary>All cells beside him are ways out. If it came back where it was, it would strike the air.</summary>
    [Fact]
    public void Whoever_would_teleport_into_each_way_out_waits_until_the_red_is_gone()
    {
        using var ground = GameDriver.Start("ground");
        ground.Put<Player>("warrior", 3, 4);
        Enemy nun = ground.Put<Enemy>("nun", 6, 6);
        DangerArea.Show(ground[3, 4], 4.3f);
        ground.StepUntil(() => nun.ThisGrid != ground[6, 6], maxSeconds: 6);
        Assert.Equal(1, GridRepository.Instance.GetManhattanDistance(ground[3, 4], nun.ThisGrid));
        Assert.InRange(ground.Game.Clock.Time, 4.3, 4.9);
    }

    /// <summary>He stands in a corner or in the middle, and all cells beside him are taken.</summary>
    [Theory]
    [InlineData("skeleton", 0, 1)]
    [InlineData("skeleton", 3, 1)]
    [InlineData("tomb-stone", 0, 0)]
    public void One_of_the_foes_around_a_hero_lets_him_out_unless_they_never_move(string foe, int at, int most)
    {
        using GameDriver ground = GameDriver.Start("ground").LayFloor(7, 7);
        ground.Put<Player>("warrior", at, at);
        RoomController room = ground.EnterRoom();
        List<Grid> beside = [];
        foreach (Vector2Int side in Grid.Sides)
            if (GridRepository.Instance.GetGridAt(at + side.x, at + side.y) is { IsFree: true } way)
                beside.Add(way);
        foreach (Grid way in beside)
            room.RegisterSpawnedEnemy(ground.Put<Enemy>(foe, way.x, way.y), countTowardsClear: true);
        int open = 0;
        for (double end = ground.Game.Clock.Time + 4; ground.Game.Clock.Time < end; ground.Step())
            open = Math.Max(open, beside.Count(way => way.IsFree));
        Assert.Equal(most, open);
    }

    /// <summary>He could shoot from there at leisure.</summary>
    [Theory]
    [InlineData(false)]
    [InlineData(true)]
    public void A_foe_fetches_whoever_stays_for_long_where_only_one_cell_leads_out(bool isAnotherNear)
    {
        using GameDriver ground = GameDriver.Start("ground").LayFloor(6, 6);
        Player hero = ground.Put<Player>("warrior", 1, 0);
        ground.Put<GridFeature>("obstacle", 0, 1);
        ground.Press(Key.A);
        ground.StepUntil(() => ground[1, 0].IsFree, maxSeconds: 1);
        RoomController room = ground.EnterRoom();
        room.RegisterSpawnedEnemy(ground.Put<Enemy>("skeleton", isAnotherNear ? 2 : 4, 0), countTowardsClear: true);
        if (isAnotherNear)
            room.RegisterSpawnedEnemy(ground.Put<Enemy>("skeleton", 1, 1), countTowardsClear: true);
        ground.StepUntil(() => !ground[1, 0].IsFree, maxSeconds: 8);
        Assert.Equal(ground[0, 0], hero.ThisGrid);
        Assert.InRange(ground.Game.Clock.Time, 4, 6);
    }

    /// <summary>For half a minute the hero steps out of each red as soon as his player has seen it.</summary>
    static void Flee(string[] foes, int row, bool isFirstBelow, ref int blows, ref int hits, ref int atOnce)
    {
        const int Size = 9;
        using var ground = GameDriver.Start("ground").LayFloor(Size, Size);
        Player hero = ground.Put<Player>("warrior", Size / 2, Size / 2);
        hero.AttributeSystem.SetBaseStat(StatType.DefenceRate, 0);
        RoomController room = ground.EnterRoom();
        for (int i = 0; i < foes.Length; i++)
        {
            bool isBelow = i % 2 == 0 == isFirstBelow;
            Enemy foe = ground.Put<Enemy>(foes[i], 1 + 3 * i, isBelow ? row : Size - 1 - row);
            room.RegisterSpawnedEnemy(foe, countTowardsClear: true);
        }
        Clock clock = ground.Game.Clock;
        Dictionary<Grid, double> redSince = [];
        Key? held = null;
        for (double end = clock.Time + 30, next = 0; clock.Time < end; ground.Step())
        {
            if (hero.CurrentHp < hero.MaxHp)
                hits++;
            hero.HealthSystem.RestoreFullHealth();
            blows += Look();
            atOnce = Math.Max(atOnce, room.SpawnedEnemies.Count(foe => foe.CurrentWindUpSeconds > 0));
            if (clock.Time < next)
                continue;
            if (held is { } pressed)
            {
                ground.KeyUp(pressed);
                (held, next) = (null, clock.Time + RestSeconds);
            }
            else if (hero is { CurrentState: CharacterState.Idle, ThisGrid: { } cell } && IsSeen(cell))
            {
                held = NearestWay.Aside(cell, at => !IsSeen(at)) ?? new NearestWay().Find(cell, at => !IsSeen(at));
                if (held is { } key)
                    ground.KeyDown(key);
                next = clock.Time + TapSeconds;
            }
        }

        bool IsSeen(Grid at) =>
            redSince.TryGetValue(at, out double since) && clock.Time >= since + GameDriver.HandSeconds;

        // Returns 1 when the hero's own cell has just turned red.
        int Look()
        {
            foreach (Grid old in redSince.Keys.ToArray())
                if (!Red.LiesOn(old))
                    redSince.Remove(old);
            int begun = 0;
            foreach (DangerArea area in ground.FindAll<DangerArea>())
                if (
                    GridRepository.Instance.CellAt(area.Object.Position) is { } red
                    && redSince.TryAdd(red, clock.Time)
                    && red == hero.ThisGrid
                )
                    begun = 1;
            return begun;
        }
    }
}
