/*
 * Checks the weapons whose path depends on enemies, walls or their owner: chains, lobbed shots,
 * boomerangs, waves and trails. Each test sets up bodies around the hero, throws one attack and
 * compares the time it takes, where it is and whom it hits. Where an attack must start away from
 * the hero, the test calls CreateModuleExecutor with a start instead of Throw. Expected times come
 * from speed, delays and distance, with a margin for the steps.
 */
using System.Numerics;
using Engine;
using Xunit;

/// <summary>Attacks that hunt, jump or return. All start at the hero, (2, 2); one enemy stands at (2, 3).</summary>
public sealed class WeaponTests : IDisposable
{
    static readonly Vector3 _above = new(2, 3, 0),
        _farAside = new(12, 2, 0);

    readonly ShootingRange _range = new();

    Duel Duel => _range.Duel;

    public void Dispose() => _range.Dispose();

    /// <summary>
    /// A limit of 0 still gives one strike, and -1, the value of an unset limit, gives 2. With 9
    /// the four added enemies run out first.
    /// </summary>
    [Theory]
    [InlineData(3, 3)]
    [InlineData(0, 1)]
    [InlineData(-1, 2)]
    [InlineData(9, 4)]
    public void Lightning_jumps_from_its_first_target_to_one_after_the_other(int limit, int strikes)
    {
        foreach ((int x, int y) in new[] { (0, 0), (4, 0), (0, 4), (4, 4) })
            Duel.AddEnemy(x, y);
        // Both values must be set before the throw, which uses them up: afterwards they are null
        // and -1 again, so the next attack does not inherit them.
        Duel.Attacks.PendingLightningSwordPrimaryTarget = Duel.Enemy.Object;
        Duel.Attacks.PendingLightningSwordMaxChain = limit;
        ModuleExecutor flight = _range.Throw(
            ShootingRange.Shot(new LightningSwordBehaviorModule(), seconds: 9),
            _above
        );
        Assert.Equal(
            (new Vector2(2, 3), null, -1),
            (
                flight.Object.Position,
                Duel.Attacks.PendingLightningSwordPrimaryTarget,
                Duel.Attacks.PendingLightningSwordMaxChain
            )
        );
        // A rest at the start and after each strike, and one more when nobody is left.
        Assert.Equal(0.25f + strikes * 0.33f + (limit == 9 ? 0.25f : 0), _range.TimeOf(flight), 0.06f);
        // Equal counts prove two things: nobody is struck twice, and the first target itself is
        // not struck.
        Assert.Equal(
            (strikes, strikes),
            (
                Duel.Hits.Count,
                Duel.Hits.Select(hit => hit.Target).Where(target => target != Duel.Enemy).Distinct().Count()
            )
        );
    }

    [Theory]
    [InlineData(true, 0.45f)]
    [InlineData(false, 0.2f)]
    public void A_shuriken_strikes_as_many_as_its_attack_may_find(bool useLerp, float seconds)
    {
        foreach ((int x, int y) in new[] { (3, 3), (4, 4), (0, 0) })
            Duel.AddEnemy(x, y);
        BlessingTimeHelper.GlobalTimeScale = 20;
        AttackData shot = ShootingRange.Shot(new ShurikenBehaviorModule { useLerp = useLerp });
        // The number of strikes comes from the targeting of the attack, so the fourth enemy, at
        // (0, 0), goes free.
        shot.targetingModule = new CasterNearestEnemiesTargetingModule { maxTargets = 3 };
        Assert.InRange(_range.TimeOf(_range.Throw(shot, _above)), seconds / 2, seconds + 0.05f);
        Duel.Ground.Run(0.05f);
        // The order matters too. From the hero (4, 4) and (0, 0) are equally far, but from (3, 3)
        // the former is much nearer.
        Assert.Equal([(2, 3), (3, 3), (4, 4)], Duel.Hits.Select(hit => ((int)hit.HitPoint.X, (int)hit.HitPoint.Y)));
    }

    [Fact]
    public void Those_who_are_dead_are_no_targets_for_a_chain()
    {
        Assert.True(ShurikenBehaviorModule.HasFlyableChainTarget(Duel.Hero.Vector3Pos, Duel.Enemy.Object, 5));
        // The only enemy is passed in as the current target and does not count as its own
        // successor, while the shuriken check above asks about that very target.
        Assert.False(LightningSwordBehaviorModule.HasChainableEnemyNear(Duel.Hero.Vector3Pos, Duel.Enemy.Object));
        Duel.Enemy.HealthSystem.ForceKill();
        Assert.False(ShurikenBehaviorModule.HasFlyableChainTarget(Duel.Hero.Vector3Pos, Duel.Enemy.Object, 5));
    }

    [Fact]
    public void What_is_lobbed_lands_where_its_target_is_by_then()
    {
        foreach (
            LobBehaviorModule module in new LobBehaviorModule[]
            {
                new FirecrackerBehaviorModule { randomOffset = 0 },
                new LimePowderBehaviorModule { randomOffset = 0 },
            }
        )
        {
            // Both rounds share one duel, so place and hits are set back before each throw.
            Duel.Enemy.Object.Position = new(2, 3);
            Duel.Hits.Clear();
            ModuleExecutor flight = _range.Throw(ShootingRange.Shot(module, seconds: 9), _above, Duel.Enemy.Object);
            Duel.Ground.Run(0.25f);
            // Halfway through its 0.5 s the shot would be at 2.5 on a straight line; the arc lifts
            // it by 2.
            Assert.Equal(4.5f, flight.Object.Position.Y, 0.05f);
            Duel.Enemy.Object.Position = new(4, 0);
            Assert.Equal(0.25f, _range.TimeOf(flight), 0.02f);
            // The target moved in mid-flight and the shot still lands exactly on it, as the random
            // offset is 0.
            Assert.Equal(new Vector2(4, 0), flight.Object.Position);
            Duel.Ground.Run(0.05f);
            Assert.Single(Duel.Hits);
        }
    }

    [Fact]
    public void A_reverse_boomerang_comes_through_its_owner_and_goes_back()
    {
        Duel.Enemy.Object.Position = new(4, 2);
        // Start, enemy, hero and aim lie on one line at x = 6, 4, 2 and 1, so the way out and the
        // way back both cross the enemy.
        Vector3 start = new(6, 2, 0);
        Duel.Attacks.CreateModuleExecutor(
            ShootingRange.Shot(new ReverseBoomerangBehaviorModule(), seconds: 9, speed: 10),
            Duel.Hero,
            Duel.Hero.Object,
            new(1, 2, 0),
            start
        );
        ModuleExecutor flight = _range.Thrown[^1];
        Duel.Ground.StepUntil(() => flight.isBoomerangReturning, maxSeconds: 1);
        // It turns beyond the hero, half a cell short of its aim, and below ends half a cell short
        // of its start.
        Assert.Equal(1.5f, flight.Object.Position.X, 0.1f);
        _range.TimeOf(flight);
        Assert.Equal(5.5f, flight.Object.Position.X, 0.1f);
        Assert.Equal(2, Duel.Hits.Count);
    }

    // An enemy, a cell on which a wall may stand, and another enemy.
    [Theory]
    [InlineData(false, 2)]
    [InlineData(true, 1)]
    public void A_path_wave_strikes_each_cell_up_to_the_wall(bool hasWall, int hurt)
    {
        Duel.AddEnemy(4, 3);
        if (hasWall)
            Duel.Ground.Put(new RoomWall(), 3, 3, new BoxShape()).Object.Position = new(3, 3);
        Vector3 start = new(0, 3, 0);
        Duel.Attacks.CreateModuleExecutor(
            ShootingRange.Shot(new GridPathAttackBehaviorModule { launchDelay = 0.4f }, speed: 4.1f),
            Duel.Hero,
            null,
            new(12, 3, 0),
            start
        );
        ModuleExecutor wave = _range.Thrown[^1];
        // Just under the delay of 0.4 s, so the wave must not have moved or hit yet.
        Duel.Ground.Run(0.39f);
        Assert.Equal((new Vector2(0, 3), 0), (wave.Object.Position, Duel.Hits.Count));
        // Without a wall, 1 s of flight at speed 4.1 is just enough to reach the enemy at x = 4.
        // With one, the wave ends after about 0.56 s of flight, some 2.3 cells on.
        Assert.Equal(hasWall ? 0.57f : 1, _range.TimeOf(wave), 0.05f);
        Duel.Ground.Run(0.05f);
        Assert.Equal(hurt, Duel.Hits.Count);
    }

    [Fact]
    public void A_trail_lies_on_every_cell_but_the_first()
    {
        _range.Throw(
            ShootingRange.Shot(
                new GridTrailProjectileBehaviorModule
                {
                    pathEffectPrefab = Duel.Plant("ember", "<Object name=\"Ember\"/>"),
                },
                speed: 2.1f
            ),
            _farAside
        );
        Duel.Ground.Run(1.1f);
        // The embers hang in the pool under a shelf named after their template, so they are found
        // there by name.
        SceneObject[] left =
        [
            .. Duel
                .Ground.Game.Pool.Home.Children.First(shelf => shelf.Name.StartsWith("ember", StringComparison.Ordinal))
                .Children,
        ];
        // Speed 2.1 for one second leads from x = 2 just past 4. The starting cell gets no ember.
        Assert.Equal([new(3, 2), new(4, 2)], left.Select(ember => ember.Position));
    }

    [Fact]
    public void A_boomerang_turns_at_a_wall_however_long_it_likes_to_wait()
    {
        Duel.Ground.Put(new RoomWall(), 4, 2, new BoxShape()).Object.Position = new(4, 2);
        ModuleExecutor flight = _range.Throw(
            ShootingRange.Shot(new BoomerangBehaviorModule { returnDelayTime = 1 }, seconds: 5),
            _farAside
        );
        // The limit of 0.5 s is shorter than the wait of 1 s, so only the wall can have caused the
        // turn.
        Duel.Ground.StepUntil(() => flight.isBoomerangReturning, maxSeconds: 0.5f);
        Assert.InRange(flight.Object.Position.X, 3, 3.5f);
    }
}
