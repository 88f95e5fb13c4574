/*
 * Checks attacks that do not simply fly and hit: areas around their caster, zones with a bonus,
 * markers, clouds that let go of other attacks, and triggers. Tests throw them through a
 * ShootingRange, then move the hero, the enemy or the attack itself and run the game for set
 * times. Hits, positions and remaining life are compared with the delays given to the modules, so
 * the seconds of the runs in a test add up and cannot be changed one by one.
 */
using System.Numerics;
using Engine;
using Xunit;

/// <summary>Attacks that stay with somebody or at a place. The hero stands at (2, 2), an enemy at (2, 3).</summary>
public sealed class LastingAttackTests : IDisposable
{
    static readonly Vector3 _own = new(2, 2, 0);

    readonly ShootingRange _range = new();

    Duel Duel => _range.Duel;

    public void Dispose() => _range.Dispose();

    [Theory]
    [InlineData(false)]
    [InlineData(true)]
    public void An_area_around_its_caster_hits_with_each_tick_and_ends_with_him(bool isSun)
    {
        // The area gets no lifetime of its own, so that its end comes from the caster.
        AttackData area = ShootingRange.Shot(
            isSun ? new SunCloakBehaviorModule() : new CasterFollowTickBehaviorModule(),
            seconds: 0
        );
        area.colliderData.colliderRange = 3;
        Duel.Attacks.RegisterAttack(AttackType.Event, area);
        // Who throws it is its caster when nobody else is named.
        Duel.Attacks.GenerateAttack(area, isSun ? null : Duel.Hero, targetingResult: new([_own]));
        ModuleExecutor cloak = _range.Thrown[0];
        Duel.Ground.Run(1.6f);
        Assert.Equal(3, Duel.Hits.Count);
        Duel.Hero.Object.Position = new(0, 0);
        Duel.Ground.Run(0.6f);
        // The area has followed the hero to (0, 0), from where the enemy at (2, 3) is out of
        // reach. The count therefore stays at three.
        Assert.Equal((new Vector2(0, 0), 3), (cloak.Object.Position, Duel.Hits.Count));
        Duel.Hero.Object.IsOn = false;
        // One step after the hero is switched off the area is gone too.
        Duel.Ground.Game.Step();
        Assert.False(cloak.IsActive);
    }

    [Theory]
    [InlineData(3.4f, 3)]
    [InlineData(4.6f, 5)]
    public void An_area_that_grows_covers_more_cells(float range, int cells)
    {
        AttackData area = ShootingRange.Shot(new CasterFollowTickBehaviorModule(), seconds: 0),
            larger = ShootingRange.Shot(new StaticBehaviorModule());
        // The planted effect has a TiledSprite, so that the covered cells can be read from its
        // size.
        area.visualData.preparingEffectPrefab = Duel.Plant("cells", "<Object name=\"Cells\"><TiledSprite/></Object>");
        larger.colliderData.colliderRange = range;
        ModuleExecutor flight = _range.Throw(area, _own);
        TiledSprite seen = flight.spawnedVisualObject.Get<TiledSprite>();
        Assert.Equal(new Vector2(3), seen.size);
        flight.RefreshPersistentAreaAttackData(larger);
        // The running area takes over the new range without being thrown again, and the drawing
        // shows whole cells: 3.4 gives 3 and 4.6 gives 5.
        Assert.Equal(new Vector2(cells), seen.size);
    }

    [Fact]
    public void Each_horn_gives_its_bonus_in_its_zone_and_takes_it_back()
    {
        float plain = Duel.Hero.AttackDamage;
        AttackData horn = ShootingRange.Shot(new DestroyerHornBehaviorModule(), seconds: 1);
        horn.colliderData.colliderRange = 1.2f;
        ModuleExecutor first = _range.Throw(horn, _own);
        _range.Throw(horn, _own);
        // Each horn adds a fifth of the plain damage. Two add up to 1.4 and do not multiply to
        // 1.44.
        Assert.Equal(plain * 1.4f, Duel.Hero.AttackDamage, 0.01f);
        first.DespawnWithoutEndEffects();
        Assert.Equal(plain * 1.2f, Duel.Hero.AttackDamage, 0.01f);
        _range.Thrown[1].Object.Position = new(4, 4);
        Duel.Ground.Run(0.3f);
        // From (4, 4) the zone still reaches the hero at (2, 2), but from (4, 5) it does not.
        Assert.Equal(plain * 1.2f, Duel.Hero.AttackDamage, 0.01f);
        _range.Thrown[1].Object.Position = new(4, 5);
        Duel.Ground.Run(0.3f);
        Assert.Equal(plain, Duel.Hero.AttackDamage, 0.01f);
        _range.Thrown[1].Object.Position = new(2, 2);
        Duel.Ground.Run(0.5f);
        // The three runs make 1.1 s, more than the horn's life of 1 s. It ended with the hero in
        // its zone again, and the bonus still had to go.
        Assert.Equal((plain, false), (Duel.Hero.AttackDamage, _range.Thrown[1].IsActive));
    }

    [Fact]
    public void A_moving_attack_lets_go_of_another_one_again_and_again()
    {
        MoveOverEnemy(new StaticBehaviorModule { tickInterval = 0.01f });
        // The cloud itself and two more, let go at 0.4 s and 0.8 s of its 1 s.
        Assert.Equal(3, _range.Thrown.Count);
        Assert.True(Duel.Hits.Count >= 2);
    }

    [Fact]
    public void A_cloud_over_nobody_lets_go_of_no_lightning()
    {
        Duel.Enemy.Object.Position = new(9, 9);
        // Moving the body is not enough. The enemy also has to give up its cell, or the cloud
        // would still find it there.
        Duel.Enemy.GridClear();
        MoveOverEnemy(new LightningSwordBehaviorModule());
        Assert.Single(_range.Thrown);
        Assert.Empty(Duel.Hits);
    }

    [Fact]
    public void A_marker_strikes_where_its_target_was_a_moment_ago()
    {
        ModuleExecutor marker = _range.Throw(
            ShootingRange.Shot(
                new ChaseThenStrikeBehaviorModule { chaseDuration = 0.5f, strikeDelay = 0.3f },
                seconds: 0.2f
            ),
            _own,
            Duel.Enemy.Object
        );
        Assert.Equal(new Vector2(2, 3), marker.Object.Position);
        Duel.Enemy.Object.Position = new(3.2f, 3);
        Duel.Ground.Run(0.52f);
        // The marker follows the enemy but settles on whole cells, so 3.2 becomes 3.
        Assert.Equal(new Vector2(3, 3), marker.Object.Position);
        Duel.Ground.Run(0.2f);
        // The strike is due at 0.5 + 0.3 = 0.8 s. At 0.72 s nothing has happened, at 0.87 s there
        // is one hit.
        Assert.Empty(Duel.Hits);
        Duel.Ground.Run(0.15f);
        Assert.Single(Duel.Hits);
        // The strike lasts 0.2 s and so ends at 1 s, which leaves 0.13 s.
        Assert.Equal(0.13f, _range.TimeOf(marker), 0.03f);
    }

    [Fact]
    public void A_tracker_hits_once_and_clings_to_its_target()
    {
        ModuleExecutor cloak = _range.Throw(
            ShootingRange.Shot(new SoulTrackerCloakBehaviorModule()),
            _own,
            Duel.Enemy.Object
        );
        Duel.Ground.Run(0.1f);
        Duel.Enemy.Object.Position = new(4, 4);
        Duel.Ground.Run(0.4f);
        Assert.Equal(new Vector2(4, 4), cloak.Object.Position);
        // 0.5 s have passed and as much is left. Through all that time, with its target moved
        // away, it hits just once.
        Assert.Equal(0.5f, _range.TimeOf(cloak), 0.02f);
        Assert.Single(Duel.Hits);
    }

    [Fact]
    public void What_only_triggers_is_gone_at_once()
    {
        foreach (
            BaseBehaviorModule module in new BaseBehaviorModule[]
            {
                new PotrakenBehaviorModule(),
                new PotrakenAttackBehaviorModule(),
                new ChaseTickDamageBehaviorModule(),
            }
        )
            Assert.Equal(0, _range.TimeOf(_range.Throw(ShootingRange.Shot(module), _own)), 0.02f);
    }

    /// <summary>A cloud stays at the enemy's first cell for 1 s, and lets go of this every 0.4 s.</summary>
    void MoveOverEnemy(BaseBehaviorModule thrown)
    {
        AttackData tick = ShootingRange.Shot(thrown, seconds: 0.02f);
        // Thrown with speed 0 far from the enemy and then set onto its cell, so it does not depend
        // on any flight.
        ModuleExecutor cloud = _range.Throw(
            ShootingRange.Shot(new MovingAttackBehaviorModule { tickInterval = 0.4f, tickAttackData = tick }, speed: 0),
            new(2, 9, 0)
        );
        cloud.Object.Position = new(2, 3);
        _range.TimeOf(cloud);
        // The last attack let go may outlive the cloud, so it gets a moment to finish before
        // anything is counted.
        Duel.Ground.Run(0.1f);
    }
}
