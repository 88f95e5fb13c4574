/*
 * Checks how the behaviour modules move, hit and end. Most tests throw a shot from the hero at (2,
 * 2), let time run and compare place, lifetime and hits; Each_mover_goes_its_way does so from the
 * table in Ways. AllThatFly lists a slow module of each kind for the garbage test, and
 * Every_behaviour_is_known_here uses reflection to keep that list complete. Each test has a range
 * of its own.
 */
using System.Numerics;
using Engine;
using Xunit;

public sealed class MoverTests : IDisposable
{
    /// <summary>
    /// The first is where the duel's enemy stands, one cell above the hero. The second is ten cells
    /// to the right, farther than the shots here get.
    /// </summary>
    static readonly Vector3 _above = new(2, 3, 0),
        _far = new(12, 2, 0);

    readonly ShootingRange _range = new();

    Duel Duel => _range.Duel;

    public void Dispose() => _range.Dispose();

    /// <summary>
    /// Places follow from start, speed and time. The first shot waits 0.5 s, then flies 1 s at
    /// speed 4: it lives 1.5 s and ends at 2 + 4 = 6. A chase at speed 3 ends at 5. Lives: 5 is the
    /// limit of TimeOf and means that the flight is still there.
    /// </summary>
    public static TheoryData<string, Way> Ways =>
        new()
        {
            {
                "waits, then flies for its whole time",
                new(new ProjectileBehaviorModule { launchDelay = 0.5f }, Lives: 1.5f, Ends: new(6, 2))
            },
            { "flies straight without a target", new(new ChaseBehaviorModule { speed = 3 }, Ends: new(5, 2)) },
            { "reaches its target", new(new ChaseBehaviorModule { speed = 3 }, HasTarget: true, Ends: new(2, 3)) },
            { "has nobody to follow", new(new FollowBehaviorModule { speed = 3 }, Lives: 0, Ends: new(2, 2)) },
            {
                "follows and hits at its end",
                new(new FollowBehaviorModule { speed = 3 }, HasTarget: true, Hits: 1, Ends: new(2, 3))
            },
            {
                "lands",
                new(
                    new ParabolicBehaviorModule(),
                    Seconds: 0.5f,
                    HasTarget: true,
                    Lives: 0.5f,
                    Hits: 1,
                    Ends: new(2, 3)
                )
            },
            {
                "lands at once",
                new(new ParabolicBehaviorModule(), Seconds: 0, HasTarget: true, Lives: 0, Hits: 1, Ends: new(2, 3))
            },
            { "stays", new(new StaticBehaviorModule { tickInterval = 0.3f }, Ends: new(2, 2)) },
            { "never hits", new(new StaticBehaviorModule { tickInterval = 0 }, Ends: new(2, 2)) },
            { "never ends", new(new FollowOwnerModule(), Lives: 5, Ends: new(2, 2)) },
        };

    [Theory, MemberData(nameof(Ways))]
    public void Each_mover_goes_its_way(string what, Way way)
    {
        ModuleExecutor flight = _range.Throw(
            ShootingRange.Shot(way.Module, way.Seconds),
            way.HasTarget ? _above : _far,
            way.HasTarget ? Duel.Enemy.Object : null
        );
        Vector2 last = default;
        // The place is noted just before the despawn, since afterwards the body belongs to the
        // pool again. A flight that outlasts the limit never gets here, so its place is read
        // directly below.
        flight.onBeforeDespawnWithoutEndEffects = one => last = one.Object.Position;
        float lived = _range.TimeOf(flight);
        if (flight.IsActive)
            last = flight.Object.Position;
        Duel.Ground.Run(0.05f);
        // One assertion for all three values, so that a failure names the case and shows time,
        // place and hits together.
        Assert.True(
            MathF.Abs(lived - way.Lives) < 0.03f
                && Vector2.Distance(last, way.Ends) < 0.05f
                && Duel.Hits.Count == way.Hits,
            $"{what}: {lived} s, {last}, {Duel.Hits.Count} hits"
        );
    }

    [Fact]
    public void A_zone_hits_with_each_tick_unless_its_owner_knows_the_attack()
    {
        // The zone lasts 1 s and ticks each 0.3 s, so it hits at about 0.3, 0.6 and 0.9: three
        // times.
        AttackData zone = ShootingRange.Shot(new StaticBehaviorModule { tickInterval = 0.3f });
        zone.colliderData.colliderRange = 3;
        Duel.Attacks.GenerateAttack(zone, targetingResult: new([_above]));
        Duel.Ground.Run(1.1f);
        Assert.Equal(3, Duel.Hits.Count);
        // Once the owner has the attack registered, the same zone adds one hit instead of three,
        // which makes 4.
        Duel.Attacks.RegisterAttack(AttackType.Event, zone);
        Duel.Attacks.GenerateAttack(zone, targetingResult: new([_above]));
        Duel.Ground.Run(1.1f);
        Assert.Equal(4, Duel.Hits.Count);
    }

    // The enemy above the hero, a pot behind it, then another enemy.
    [Theory]
    [InlineData(false, false, false, 1)]
    [InlineData(true, false, false, 2)]
    [InlineData(false, true, false, 2)]
    [InlineData(true, false, true, 1)]
    public void An_arrow_ends_at_the_first_body_unless_it_pierces(bool pierces, bool heroPierces, bool isWall, int hurt)
    {
        // Added on a free cell and then moved, so that enemy, pot and second enemy stand in one
        // column at y = 3, 4 and 5.
        Enemy behind = Duel.AddEnemy(4, 4);
        behind.Object.Position = new(2, 5);
        // Both kinds get the same break type, so only the interface on Rampart can make the
        // piercing arrow stop.
        GridFeature pot = isWall ? new Rampart() : new GridFeature();
        pot.breakType = BreakType.AttackBreakable;
        Duel.Ground.Put(pot, 2, 4, new BoxShape { size = new(0.8f) }).Object.Position = new(2, 4);
        Duel.Stats.Tune(this, tuning => tuning.ProjectilePierceEnabled = heroPierces);
        // Speed 8 for one second reaches y = 10, well past all three bodies, so a miss is never
        // due to range.
        AttackData shot = ShootingRange.Arrow(new ProjectileBehaviorModule { isPierce = pierces }, speed: 8);
        _range.TimeOf(_range.Throw(shot, _above));
        Duel.Ground.Run(0.05f);
        // Counts enemies whose health matches one hit; one struck twice would not count.
        Assert.Equal(hurt, new[] { Duel.Enemy, behind }.Count(enemy => enemy.CurrentHp == Duel.HealthAfterHit));
    }

    [Fact]
    public void A_homing_arrow_turns_to_the_nearest_enemy_until_it_has_hit()
    {
        Duel.Enemy.Object.Position = new(5, 4);
        // Piercing keeps the arrow in flight after its hit, otherwise there would be no later
        // direction to check.
        Duel.Stats.Tune(this, tuning =>
        {
            (tuning.ProjectileAimNearestEnemy, tuning.ProjectilePierceEnabled) = (true, true);
            (tuning.ProjectileHomingSearchRadius, tuning.ProjectileHomingTurnSpeedDegrees) = (9, 360);
        });
        AttackData shot = ShootingRange.Arrow(new ProjectileBehaviorModule(), seconds: 2);
        ModuleExecutor flight = _range.Throw(shot, _far);
        // Steps singly to stop right at the hit, so that the direction read next is the one the
        // arrow had then.
        while (Duel.Hits.Count == 0 && flight.IsActive)
            Duel.Ground.Game.Step();
        Assert.Single(Duel.Hits);
        Vector3 way = flight.direction;
        Assert.Equal(1, way.Length(), 3);
        // This enemy lies within the search radius and would bend the path if the arrow were still
        // homing.
        Duel.AddEnemy(0, 0);
        Duel.Ground.Run(0.3f);
        Assert.Equal(way, flight.direction);
    }

    [Fact]
    public void A_homing_arrow_that_loses_its_enemy_finds_the_next_at_once()
    {
        Enemy next = Duel.AddEnemy(4, 0);
        Duel.Stats.Tune(this, tuning =>
        {
            // The interval of 60 s is far longer than the test, so only the loss of the target can
            // cause a new search. The low speed keeps the arrow from hitting anyone meanwhile.
            tuning.ProjectileAimNearestEnemy = true;
            tuning.ProjectileHomingSearchRadius = 9;
            tuning.ProjectileHomingRetargetInterval = 60;
        });
        AttackData shot = ShootingRange.Arrow(new ProjectileBehaviorModule(), speed: 0.1f);
        ModuleExecutor flight = _range.Throw(shot, _far);
        Duel.Ground.Run(0.1f);
        // The duel's enemy is 1 cell away, the other about 2.8, so the nearer one is chosen first.
        Assert.Equal(Duel.Enemy.Object, flight.projectileHomingTarget.Now);
        Duel.Enemy.HealthSystem.ForceKill();
        Duel.Ground.Game.Step();
        Assert.Equal(next.Object, flight.projectileHomingTarget.Now);
    }

    /// <summary>
    /// A new concrete behaviour fails here until it is added to AllThatFly, and so to the garbage
    /// test, or to the exceptions below.
    /// </summary>
    [Fact]
    public void Every_behaviour_is_known_here()
    {
        // These are left out because the garbage test needs flights that are still active after
        // two seconds.
        Type[] goneAtOnce =
        [
            typeof(ChaseTickDamageBehaviorModule),
            typeof(PotrakenAttackBehaviorModule),
            typeof(PotrakenBehaviorModule),
        ];
        Assert.Empty(
            typeof(BaseBehaviorModule)
                .Assembly.GetTypes()
                .Where(static type => type.IsSubclassOf(typeof(BaseBehaviorModule)) && !type.IsAbstract)
                .Except(AllThatFly().Select(static module => module.GetType()))
                .Except(goneAtOnce)
        );
    }

    [Fact]
    public void What_flies_leaves_no_garbage()
    {
        // Homing is switched on so that its search for enemies is measured as well.
        Duel.Stats.Tune(this, tuning =>
            (tuning.ProjectileAimNearestEnemy, tuning.ProjectileHomingSearchRadius) = (true, 9)
        );
        BaseBehaviorModule[] all = AllThatFly();
        foreach (BaseBehaviorModule module in all)
            _range.Throw(ShootingRange.Arrow(module, seconds: 99, speed: 0.001f), _far, Duel.Enemy.Object);
        // A first second lets one-time allocations happen before the measured one.
        Duel.Ground.Run(1);
        Assert.Equal(0, Garbage.Of(() => Duel.Ground.Run(1)));
        // Guards the measurement: flights that had ended early would leave no garbage either.
        Assert.Equal(all.Length, _range.Thrown.Count(static flight => flight.IsActive));
    }

    [Fact]
    public void Nothing_flies_or_ticks_while_the_game_is_paused()
    {
        ModuleExecutor flight = _range.Throw(ShootingRange.Shot(new ProjectileBehaviorModule()), _far);
        Duel.Ground.Manager<GameManager>().onPopupOpen = true;
        // Twice as long as the shot may live, so without the pause it would be over by now.
        Duel.Ground.Run(2);
        Assert.Equal((new Vector2(2, 2), 0), (flight.Object.Position, flight.lifetime));
    }

    [Fact]
    public void A_boomerang_hits_on_its_way_out_and_back()
    {
        // One cell out and one back at speed 4 take 0.5 s, plus the wait of 0.3 s: about 0.8 s.
        // The 5 s allowed leave the return, not the clock, to end it.
        ModuleExecutor flight = _range.Throw(
            ShootingRange.Shot(new BoomerangBehaviorModule { returnDelayTime = 0.3f }, seconds: 5),
            _above
        );
        Assert.InRange(_range.TimeOf(flight), 0.6f, 1.2f);
        Assert.Equal(2, Duel.Hits.Count);
    }

    [Fact]
    public void What_flies_passes_over_those_under_the_ground()
    {
        Duel.PutEnemyUnderGround();
        AttackData shot = ShootingRange.Arrow(new ProjectileBehaviorModule());
        // It flies for its full second; an arrow that met a body would have ended sooner.
        Assert.Equal(1, _range.TimeOf(_range.Throw(shot, _above)), 1);
        Assert.Empty(Duel.Hits);
    }

    /// <summary>A module of each kind, so slow that it neither arrives nor strikes within a few seconds.</summary>
    static BaseBehaviorModule[] AllThatFly() =>
        [
            new ProjectileBehaviorModule(),
            new ChaseBehaviorModule(),
            new FollowBehaviorModule(),
            new FollowOwnerModule(),
            new ParabolicBehaviorModule(),
            new StaticBehaviorModule { tickInterval = 99 },
            new BoomerangBehaviorModule(),
            new ReverseBoomerangBehaviorModule(),
            new ShinobiShadowFinisherBoomerangBehaviorModule(),
            new BeehiveBehaviorModule(),
            new HoarfrostBehaviorModule(),
            new GridHomingProjectileBehaviorModule { gridMoveSpeed = 0.001f },
            new GridPathAttackBehaviorModule(),
            new GridTrailProjectileBehaviorModule(),
            new EgoSwordBehaviorModule(),
            new SoulPrisonBehaviorModule(),
            new SpiritProjectileBehaviorModule(),
            new SoulTrackerCloakBehaviorModule(),
            new LightningSwordBehaviorModule { moveTime = 99 },
            new ShurikenBehaviorModule { chainDelay = 99 },
            new RainbowPrismShotBehaviorModule { moveTime = 99 },
            new FirecrackerBehaviorModule { flightDuration = 99 },
            new LimePowderBehaviorModule { flightDuration = 99 },
            new ChaseThenStrikeBehaviorModule { chaseDuration = 99 },
            new CalamityHollowThunderBehaviorModule { chaseDuration = 99 },
            new MovingAttackBehaviorModule { tickInterval = 99 },
            new SunCloakBehaviorModule { tickInterval = 99 },
            new CasterFollowTickBehaviorModule { tickInterval = 99 },
            new DestroyerHornBehaviorModule(),
        ];

    /// <param name="Seconds">How long its attack lets it fly.</param>
    /// <param name="Lives">After how many seconds it has gone, or 5 if it stays.</param>
    public sealed record Way(
        BaseBehaviorModule Module,
        Vector2 Ends,
        float Seconds = 1,
        bool HasTarget = false,
        float Lives = 1,
        int Hits = 0
    );

    /// <summary>
    /// Adds nothing but the marker interface, by which projectiles are stopped.
    /// </summary>
    sealed class Rampart : GridFeature, IStopsProjectiles;
}
