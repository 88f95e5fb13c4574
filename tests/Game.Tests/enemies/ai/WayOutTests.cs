using Engine;
using Xunit;

/// <summary>Several foes around a hero, each of whose blows he could leave if it were the only one.</summary>
public sealed class WayOutTests
{
    /// <summary>An ordinary player's, from the first red to his finger.</summary>
    const double ThinkingSeconds = 0.42;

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

    /// <summary>It would strike three cells, two of which are his ways out.</summary>
    [Theory]
    [InlineData(0.6f, 0.6, 0.75)]
    [InlineData(9f, 1.5, 1.75)]
    public void A_foe_waits_until_the_hero_has_left_the_red_but_not_for_long(float redSeconds, double from, double to)
    {
        using var ground = GameDriver.Start("ground");
        ground.Put<Player>("warrior", 3, 4);
        ground.Put<Enemy>("skeleton", 4, 4);
        // It rests at first, and would then strike after another 0.1 s.
        ground.Run(1.7f);
        DangerArea.Show(ground[3, 4], redSeconds);
        double start = ground.Game.Clock.Time;
        ground.StepUntil(() => DangerArea.LiesOn(ground[3, 5]), maxSeconds: 3);
        Assert.InRange(ground.Game.Clock.Time - start, from, to);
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

        bool IsSeen(Grid at) => redSince.TryGetValue(at, out double since) && clock.Time >= since + ThinkingSeconds;

        // Returns 1 when the hero's own cell has just turned red.
        int Look()
        {
            foreach (Grid old in redSince.Keys.ToArray())
                if (!DangerArea.LiesOn(old))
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
