/*
 * Checks whom an attack's area hits, when, how often, and how the area and its effect are placed
 * and turned. Most tests change the attack of a Duel, call Strike, which opens areas at the given
 * places, and run the ground for a fraction of a second before reading health. Damage needs that
 * run, while angles and effect positions can be read straight after the strike. A plain hit costs
 * an enemy 100 health, so losses count hits. The small modules at the end stand in for targeting
 * and effects, so that a test can choose the places or record the order of events.
 */
using System.Numerics;
using Engine;
using Xunit;

public sealed class AttackAreaTests : IDisposable
{
    static readonly Vector3 _above = new(2, 3, 0);

    /// <summary>
    /// xUnit builds the class anew for every test case, so changes to the attack, health and
    /// recorded hits don't carry over to the next.
    /// </summary>
    readonly Duel _duel = new();

    public void Dispose() => _duel.Dispose();

    [Fact]
    public void A_lasting_area_knows_who_stands_in_it_until_its_time_is_over()
    {
        // Stays off until the shape and the controller are both attached, so it is never switched
        // on with only one of them.
        var area = new SceneObject("Area") { IsOn = false, LocalPosition = _duel.Enemy.Object.Position };
        area.Add(new BoxShape { layer = AttackCollider.Layer });
        AreaDamageController controller = area.Add(new AreaDamageController());
        area.IsOn = true;
        controller.Setup(
            _duel.Attacks,
            new AttackRecipe { baseDamageMultiplier = 2 },
            null,
            duration: 0.5f,
            tickInterval: 0.1f
        );
        _duel.Ground.Run(0.1f);
        Assert.Same(_duel.Enemy, Assert.Single(controller.TargetsInArea).Object.Get<Enemy>());
        // Five cells to the side is out of the area, and the next 0.1 s is enough for the list to
        // drop him.
        _duel.Enemy.Object.LocalPosition += new Vector2(5, 0);
        _duel.Ground.Run(0.1f);
        Assert.Empty(controller.TargetsInArea);
        // Brings the total to 0.6 s, past the duration of 0.5 s, after which the area's object
        // itself is gone.
        _duel.Ground.Run(0.4f);
        Assert.False(area.IsAlive);
    }

    [Theory]
    [InlineData(false)]
    [InlineData(true)]
    public void The_camera_shakes_when_a_hero_hits_unless_the_attack_keeps_it_still(bool keepsStill)
    {
        Camera camera = _duel.Ground.Find<Camera>();
        _duel.Attacks.attackCollider = _duel.Ground.Content.Get<Template>("attack-area");
        _duel.Attack.suppressCameraShakeOnHit = keepsStill;
        _duel.Strike();
        _duel.Ground.Run(0.05f);
        // The damage is the same in both cases; only the shift of the camera differs.
        Assert.Equal((Duel.HealthAfterHit, keepsStill), (_duel.Enemy.CurrentHp, camera.Shift == default));
        // At 0.2 s in all the camera is back at rest, so a shake leaves no lasting shift.
        _duel.Ground.Run(0.15f);
        Assert.Equal(default, camera.Shift);
    }

    [Fact]
    public void Whoever_stands_there_is_hit_once_in_each_use()
    {
        // The two stand at equal distances on either side of the struck place, so the range of 2.4
        // that reaches one reaches the other. Only the change of faction below explains why the
        // friend keeps his health.
        Enemy beside = _duel.AddEnemy(3, 3),
            friend = _duel.AddEnemy(1, 3);
        friend.HealthSystem.ChangeFaction(Faction.Player);
        _duel.Attack.colliderData.colliderRange = 2.4f;
        // Two places in one use open two areas over the same spot. Each foe is still hit once,
        // because the areas of one use share the knowledge of who was hit.
        _duel.Strike(_above, _above);
        _duel.Ground.Run(0.05f);
        Assert.All([_duel.Enemy, beside], struck => Assert.Equal(Duel.HealthAfterHit, struck.CurrentHp));
        Assert.Equal(Duel.FullHealth, friend.CurrentHp);
        Assert.Equal(2, Areas());
        _duel.Ground.Run(0.1f);
        // Both areas are back in the pool, and the two hits are one for each foe, not one for each
        // area.
        Assert.Equal((0, 2), (Areas(), _duel.Hits.Count));
        // A second strike is a new use, so the same enemy can be hit again and has lost 200 in
        // all.
        _duel.Strike();
        _duel.Ground.Run(0.05f);
        Assert.Equal(Duel.FullHealth - 2 * 100, _duel.Enemy.CurrentHp);

        // Counts the areas taken from the pool and not yet given back. Single throws if the pool
        // doesn't know the template, so call this only after a strike.
        int Areas() => _duel.Ground.Game.Pool.Templates.Single(known => known.Template == _duel.Area).Outstanding;
    }

    /// <summary>On his way from one cell to the next the hero touches both.</summary>
    /// <param name="stays">The foe opens the area by something that stays there.</param>
    [Theory]
    [InlineData(1, 0)]
    [InlineData(2, 50)]
    [InlineData(1, 0, ColliderShapeType.Circle)]
    [InlineData(2, 50, ColliderShapeType.Circle)]
    [InlineData(1, 0, ColliderShapeType.Custom)]
    [InlineData(2, 50, ColliderShapeType.Custom)]
    [InlineData(1, 0, ColliderShapeType.Box, true)]
    [InlineData(2, 50, ColliderShapeType.Box, true)]
    public void A_foe_hits_a_hero_in_his_own_cell_and_not_in_the_one_that_he_has_left(
        int struck,
        int lost,
        ColliderShapeType shape = ColliderShapeType.Box,
        bool stays = false
    )
    {
        // Halfway between cells 1 and 2. He counts as standing in cell 2, so a blow at 1 must miss
        // although his body reaches into it.
        _duel.Hero.Object.Position = new(1.5f, 2);
        // Halves the usual 100, which gives the 50 in the rows that hit.
        _duel.Attack.damageRate = 0.5f;
        _duel.Attack.colliderData.colliderShape = shape;
        _duel.Attack.colliderData.customShapeSize = new(0.8f);
        AttackSystem foe = _duel.Enemy.AttackSystem;
        // The foe attacks through his own system, which needs the templates and the registered
        // attack before it can strike.
        foe.attackCollider = _duel.Area;
        foe.attackModuler = _duel.Ground.Content.Get<Template>("attack-module");
        foe.RegisterAttack(AttackType.Action, _duel.Attack);
        Vector3 place = new(struck, 2, 0);
        if (stays)
        {
            // The tick and the duration both fit into the 0.05 s that are run below, and the hero
            // must still lose only one hit of 50.
            _duel.Attack.behaviorModule = new StaticBehaviorModule { tickInterval = 0.02f };
            _duel.Attack.behaviorDuration = 0.03f;
            foe.CreateModuleExecutor(_duel.Attack, _duel.Enemy, null, place, place);
        }
        else
            foe.GenerateAttack(_duel.Attack, targetingResult: new([place]));
        _duel.Ground.Run(0.05f);
        Assert.Equal(lost, 100 - _duel.Hero.CurrentHp);
    }

    [Fact]
    public void A_zone_hits_each_once_also_those_who_come_later()
    {
        _duel.Attack.colliderData = new()
        {
            colliderShape = ColliderShapeType.Circle,
            colliderRange = 1,
            colliderType = AttackColliderType.Sanctuary,
            colliderDuration = 3,
        };
        _duel.Strike();
        _duel.Ground.Run(2);
        // Added away from the zone and then moved into it, so that he enters a zone that is
        // already 2 s old.
        Enemy late = _duel.AddEnemy(4, 4);
        late.Object.Position = new(2, 3);
        // At 2.9 s the zone still lies there, and the first enemy has lost only one hit although
        // he stood in it from the start.
        _duel.Ground.Run(0.9f);
        Assert.All([_duel.Enemy, late], struck => Assert.Equal(Duel.HealthAfterHit, struck.CurrentHp));
        Assert.Equal(1, Game.Current.Pool.Outstanding);
        // At 3.1 s the duration of 3 s is over and the zone has gone back to the pool.
        _duel.Ground.Run(0.2f);
        Assert.Equal(0, Game.Current.Pool.Outstanding);
    }

    // A strip of 3 × 1 cells lies across the way of whoever strikes, and its effect is drawn pointing left.
    [Theory]
    [InlineData(Direction.Up, false, 0, 270, 1)]
    [InlineData(Direction.Down, false, 180, 90, 1)]
    [InlineData(Direction.Left, false, 90, 0, 0)]
    [InlineData(Direction.Right, false, 270, 180, 0)]
    [InlineData(Direction.Right, true, 0, 180, 1)]
    public void An_area_and_its_effect_turn_with_their_owner(
        Direction facing,
        bool isLocked,
        float areaAngle,
        float effectAngle,
        int hits
    )
    {
        // Stands one cell to the right of the struck place. A strip lying flat covers him, as when
        // the hero looks up or down; one turned upright by a look to the side misses him. The
        // locked strip stays flat even then and hits.
        Enemy side = _duel.AddEnemy(3, 3);
        _duel.Attack.colliderData = new()
        {
            colliderShape = ColliderShapeType.Custom,
            customShapeSize = new(3, 0.5f),
            lockCustomColliderToWorldAxes = isLocked,
        };
        // The effect borrows the area's template, so it carries an AttackCollider as well and
        // Angles finds it as the second entry.
        _duel.Attack.visualData = new()
        {
            attackEffectPrefab = _duel.Area,
            rotateAttackEffectWithCasterDirection = true,
        };
        _duel.Hero.Direction = facing;
        _duel.Strike(_above);
        Assert.Equal([areaAngle, effectAngle], Angles());
        _duel.Ground.Run(0.05f);
        Assert.Equal(hits * 100, Duel.FullHealth - side.CurrentHp);
    }

    // A strip of 3 × 1 cells over (2, 3), so that one above is hit only by a blow to the side.
    [Theory]
    [InlineData(1, 0, 90, 100)]
    [InlineData(-2, 0, 90, 100)]
    [InlineData(0, 1, 0, 0)]
    [InlineData(0, 0, null, 0)]
    public void An_area_can_be_turned_to_a_side_and_spare_somebody(float x, float y, int? angle, int lost)
    {
        Enemy above = _duel.AddEnemy(2, 4);
        _duel.Attack.colliderData = new() { colliderShape = ColliderShapeType.Custom, customShapeSize = new(3, 0.5f) };
        // Only the axis of the direction counts: (1, 0) and (-2, 0) both set the strip upright, so
        // it reaches the enemy at (2, 4). With (0, 1) it lies flat and misses him, and with (0, 0)
        // no area appears. The enemy in the middle is spared by the exclusion.
        _duel.Attacks.GenerateCardinalAreaAttackTrigger(
            _duel.Attack,
            _above,
            new(x, y),
            excludeFromHit: _duel.Enemy.HealthSystem
        );
        // A strip looks the same after half a turn, so the sign and half turns are dropped: -90
        // and 270 both count as 90. Null stands for an empty list.
        Assert.Equal(angle is { } one ? [one] : [], Angles().Select(turn => (int)MathF.Round(MathF.Abs(turn) % 180)));
        _duel.Ground.Run(0.05f);
        Assert.Equal((Duel.FullHealth, Duel.FullHealth - lost), (_duel.Enemy.CurrentHp, above.CurrentHp));
    }

    [Fact]
    public void The_tick_of_a_condition_is_told_as_its_damage()
    {
        var told = new List<(Character?, Character?, int, int)>();
        _duel.Ground.Manager<EventManager>().OnStatusEffectDotDamage += (target, caster, info, _, grade) =>
            told.Add((target, caster, info.DamageAmount, grade));
        _duel.Attack.applyDebuffDotDamageMultiplier = true;
        // A direct hit with the same attack must not be reported as the tick of a condition.
        _duel.Strike();
        _duel.Ground.Run(0.2f);
        Assert.Empty(told);
        // With a tick every second, a duration of 2.1 s has room for ticks at 1 s and 2 s but not
        // for a third. The last argument comes back as the grade in the event.
        _duel.Enemy.ConditionHandler.AddEffect(
            new()
            {
                behaviorType = EffectBehaviorType.ActiveAbility,
                duration = 2.1f,
                tickFrequency = 1,
                tickAttackData = _duel.Attack,
            },
            _duel.Hero,
            this,
            2
        );
        _duel.Ground.Run(3);
        Assert.Equal([(_duel.Enemy, _duel.Hero, 100, 2), (_duel.Enemy, _duel.Hero, 100, 2)], told);
    }

    // The effect is seen at (4, 4), if anything was found to show it at, and else where it hits.
    [Theory]
    [InlineData(true, 4)]
    [InlineData(false, 2)]
    public void An_attack_can_be_seen_elsewhere_than_it_hits(bool isFound, float x)
    {
        Template effect = _duel.Plant("effect", "<Object><AttackBurst/></Object>");
        _duel.Attack.visualData = new()
        {
            attackEffectPrefab = effect,
            visualTargetingModule = new Places(isFound ? [new(4, 4, 0)] : []),
        };
        _duel.Strike();
        // Read before any time has passed, so the effect must be there as soon as the strike is
        // made.
        Assert.Equal(x, Game.Current.Scenes.Find<AttackBurst>().Object.Position.X);
        // The enemy loses his health in both cases, so moving the effect doesn't move the hit.
        _duel.Ground.Run(0.05f);
        Assert.Equal(Duel.HealthAfterHit, _duel.Enemy.CurrentHp);
    }

    [Fact]
    public void An_area_waits_and_comes_again_when_it_should()
    {
        _duel.Attack.synergyTags = AttackSynergyTag.Area;
        (_duel.Attack.colliderData.isColliderHasDelay, _duel.Attack.colliderData.colliderDelayTime) = (true, 0.5f);
        // Two repeats on top of the first blow make three hits, 300 in all.
        _duel.Stats.Tune(this, tuning => tuning.AreaAttackExtraRepeatCount = 2);
        _duel.Strike();
        var lost = new List<int>();
        // The sums are 0.45, 0.55, 0.67, 0.82 and 1.32 s. The first ends just before the delay of
        // 0.5 s is over, the next three each catch one more hit, and the last shows that no fourth
        // one follows.
        foreach (float seconds in new[] { 0.45f, 0.1f, 0.12f, 0.15f, 0.5f })
        {
            _duel.Ground.Run(seconds);
            lost.Add(Duel.FullHealth - _duel.Enemy.CurrentHp);
        }
        Assert.Equal([0, 100, 200, 300, 300], lost);
    }

    [Fact]
    public void An_area_that_comes_again_looks_as_it_did_at_first_wherever_its_owner_looks_by_then()
    {
        _duel.Attack.synergyTags = AttackSynergyTag.Area;
        _duel.Attack.visualData = new()
        {
            attackEffectPrefab = _duel.Plant("effect", "<Object><AttackBurst/></Object>"),
            rotateAttackEffectWithCasterDirection = true,
        };
        _duel.Stats.Tune(this, tuning => tuning.AreaAttackExtraRepeatCount = 1);
        _duel.Hero.Direction = Direction.Left;
        _duel.Strike();
        // The hero turns after the first blow but before its repeat. Facing left gives angle 0, so
        // a repeat that followed his present look would not.
        _duel.Hero.Direction = Direction.Right;
        _duel.Ground.Run(0.2f);
        Assert.Equal([0, 0], _duel.Ground.FindAll<AttackBurst>().Select(effect => effect.Object.Angle));
    }

    [Fact]
    public void A_dodged_hit_can_be_tried_again_in_the_same_use()
    {
        bool isDodged = false;
        // The assignment is also the handler's answer, so it says true, false, true in turn. Of
        // the three areas the first is dodged and the second lands. The third finds him already
        // hit, which leaves two entries in Hits.
        _duel.Enemy.HealthSystem.OnBeforeDamageTaken += _ => isDodged = !isDodged;
        _duel.Strike(_above, _above, _above);
        _duel.Ground.Run(0.1f);
        Assert.Equal((Duel.HealthAfterHit, 2), (_duel.Enemy.CurrentHp, _duel.Hits.Count));
    }

    [Fact]
    public void Those_under_the_ground_are_safe_from_arrows_alone()
    {
        _duel.PutEnemyUnderGround();
        _duel.Attack.synergyTags = AttackSynergyTag.Projectile;
        _duel.Strike();
        _duel.Ground.Run(0.2f);
        Assert.Equal(Duel.FullHealth, _duel.Enemy.CurrentHp);
        // Only the tag differs from the strike before, so it alone decides whether the enemy is
        // reached.
        _duel.Attack.synergyTags = AttackSynergyTag.Area;
        _duel.Strike();
        _duel.Ground.Run(0.2f);
        Assert.Equal(Duel.HealthAfterHit, _duel.Enemy.CurrentHp);
    }

    [Fact]
    public void All_who_listen_to_a_hit_are_told_in_one_order()
    {
        var told = new List<string>();
        AttackSystem attacks = _duel.Attacks;
        _duel.Attack.isNormalAttack = true;
        _duel.Attack.synergyTags = AttackSynergyTag.Area;
        // Makes this hit critical, so that the critical effect and event appear in the list.
        _duel.Instance.AddOneTimeModifier(new(this, BonusType.OnetimeCritical, 0));
        // Each trigger gets one note that may run and one with a rate of 0, which must not appear.
        foreach (EffectTriggerType when in Enum.GetValues<EffectTriggerType>())
        {
            _duel.Attack.onHitEffects.Add(new() { effectData = new Note($"{when}", told), triggerType = when });
            _duel.Attack.onHitEffects.Add(
                new()
                {
                    effectData = new Note("never", told),
                    triggerType = when,
                    effectRate = 0,
                }
            );
        }
        _duel.Attack.onStartEffects.Add(new() { effectData = new Note("start", told) });
        // The rate of 0 doesn't hold back an end effect: its note is expected in the list.
        _duel.Attack.onEndEffects.Add(new() { effectData = new Note("end", told), effectRate = 0 });
        attacks.onBeforeAttackApplied += (_, _) => told.Add($"before wave {attacks.ApplyingHitWaveSerial}");
        _duel.Enemy.HealthSystem.OnDamaged += info => told.Add($"damaged, normal {info.IsPlayerNormalAttack}");
        // The same hit is not yet marked as normal when the enemy reports his damage, but is by
        // the time this is called. Listeners to OnDamaged can't rely on that mark.
        attacks.onAttackHit += (_, info) => told.Add($"hit, normal {info.IsPlayerNormalAttack}");
        attacks.onAreaAttackHit += (_, _) => told.Add("area");
        attacks.onCriticalHit += (_, _) => told.Add("critical");
        attacks.onNormalAttackHit += (_, _) => told.Add("normal");
        attacks.onSkillAttackHit += (_, _) => told.Add("skill");
        _duel.Strike();
        _duel.Ground.Run(0.05f);
        // The notes still read 1000, so the effects run before the health is taken, and the events
        // of the attacker follow after it. No skill event comes for a normal attack.
        Assert.Equal(
            [
                "start",
                "end at 1000",
                "before wave 1",
                "OnHit at 1000",
                "OnCriticalHit at 1000",
                "OnHitCharacter at 1000",
                "damaged, normal False",
                "hit, normal True",
                "area",
                "critical",
                "normal",
            ],
            told
        );
    }

    /// <summary>The angle of the area, then that of its effect, which comes when the area is armed.</summary>
    List<float> Angles() => [.. _duel.Ground.FindAll<AttackCollider>().Select(one => one.Object.Angle)];

    /// <summary>
    /// Gives the same places whatever the context; an empty list plays the case in which nothing
    /// was found.
    /// </summary>
    sealed class Places(List<Vector3> places) : BaseTargetingModule
    {
        public override TargetingResult? FindTargets(TargetingContext context) => new(places);
    }

    /// <summary>
    /// Writes down the enemy's health at the moment the effect runs, which shows whether it came
    /// before or after the damage. Without an enemy as target it writes only its name.
    /// </summary>
    sealed class Note(string what, List<string> told) : BaseEffectModule
    {
        public override void Execute(EffectContext context) =>
            told.Add(context.TargetObject?.Get<Enemy>() is { } enemy ? $"{what} at {enemy.CurrentHp}" : what);
    }
}

/// <summary>An effect that is seen where an attack lands.</summary>
public sealed class AttackBurst : Component;
