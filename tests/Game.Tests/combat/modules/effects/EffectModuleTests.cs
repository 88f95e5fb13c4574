/*
 * Runs effect modules one at a time and checks what they leave behind: further attacks,
 * conditions, health, or the cell somebody stands on. Most tests go through Execute, which builds
 * a context with the hero as caster and the enemy as target. Tests with another caster build their
 * own context. Effects that come later need the game to run on, and are checked for what happens
 * when the caster or the target is gone by then. Note stands in as an effect that just records its
 * target.
 */
using Engine;
using Xunit;

/// <summary>The hero at (2, 2) does something to the enemy at (2, 3), who has 1000 hit points.</summary>
public sealed class EffectModuleTests : IDisposable
{
    /// <summary>
    /// Aims at the target of the context, so an effect that needs somebody to aim at finds the
    /// enemy.
    /// </summary>
    static readonly BaseTargetingModule _target = new TargetSelfTargetingModule();

    readonly ShootingRange _range = new();

    Duel Duel => _range.Duel;
    Enemy Enemy => Duel.Enemy;

    public void Dispose() => _range.Dispose();

    [Theory]
    [InlineData(false, 4)]
    [InlineData(true, 1)]
    public void An_area_that_lingers_hits_again_and_again_unless_its_caster_has_registered_it(
        bool isRegistered,
        int hits
    )
    {
        // A life of 1.1 s holds four full ticks of 0.25 s. Registered with the caster, the same
        // zone hits once.
        AttackData zone = ShootingRange.Shot(new StaticBehaviorModule { tickInterval = 0.25f }, seconds: 1.1f);
        Duel.Attack.onHitEffects.Add(
            new()
            {
                effectData = new TargetAdditionalAttackEffectModule { additionalAttack = zone },
                triggerType = EffectTriggerType.OnHit,
                targetingData = _target,
            }
        );
        // Has to come before the strike, whose hit sets off the zone.
        if (isRegistered)
            Duel.Attacks.RegisterAttack(AttackType.Event, zone);
        Duel.Strike();
        Duel.Ground.Run(2);
        // Hits are told apart by their attack data, so the strike that started it is not counted
        // as one of the zone's.
        Assert.Equal(
            (1, hits),
            (Duel.Hits.Count(hit => hit.AttackData == Duel.Attack), Duel.Hits.Count(hit => hit.AttackData == zone))
        );
        Assert.Equal(new(2, 3), Assert.Single(_range.Thrown).Object.Position);
    }

    [Fact]
    public void Another_attack_of_the_caster_needs_somebody_to_aim_at()
    {
        var shot = new CasterAdditionalAttackEffectModule
        {
            additionalAttack = ShootingRange.Shot(new StaticBehaviorModule()),
        };
        Execute(shot, _target);
        // The attack starts at the caster's cell, not at the enemy's.
        Assert.Equal(new(2, 2), Assert.Single(_range.Thrown).Object.Position);
        // Neither a missing aim nor an aim that finds nobody may let go of an attack, so the count
        // stays at one.
        Execute(shot);
        Execute(shot, new CasterNearestEnemiesTargetingModule { maxTargets = 0 });
        Assert.Single(_range.Thrown);
    }

    [Theory]
    [InlineData("main_001", CampaignDifficulty.Normal, 0, 0)]
    [InlineData("main_001", CampaignDifficulty.Normal, 1, 1)]
    [InlineData("main_001", CampaignDifficulty.Hard, 0, 1)]
    [InlineData("main_002", CampaignDifficulty.Normal, 0, 1)]
    [InlineData("", CampaignDifficulty.Normal, 0, 1)]
    public void The_slime_spares_newcomers(string chapter, CampaignDifficulty difficulty, int stage, int attacks)
    {
        // The route is set before the effect runs. All three conditions must hold for the slime to
        // hold back: main_001, Normal and stage 0. Changing any one of them, or having no chapter,
        // brings the attack.
        Duel.Ground.Manager<SaveLoadDataManager>().ActiveRun.campaignRoute = new()
        {
            chapterId = chapter,
            difficulty = difficulty,
            stageIndex = stage,
        };
        Execute(
            new KingSlimeAdditionalAttackEffectModule
            {
                additionalAttack = ShootingRange.Shot(new StaticBehaviorModule()),
            },
            _target
        );
        Assert.Equal(attacks, _range.Thrown.Count);
    }

    [Fact]
    public void The_next_attack_of_a_row_comes_later_and_only_from_a_caster_who_is_there()
    {
        // The later attack looks for its own target when it comes.
        Duel.Attack.targetingModule = new CasterNearestEnemiesTargetingModule();
        var next = new ChainAttackEffectModule { nextAttackData = Duel.Attack, delayTime = 0.3f };
        Execute(next);
        // 0.25 s is short of the delay of 0.3 s, and the next run takes it to 0.4 s.
        Duel.Ground.Run(0.25f);
        Assert.Empty(Duel.Hits);
        Duel.Ground.Run(0.15f);
        Assert.Single(Duel.Hits);
        Execute(next);
        // Switched off after the effect has begun but before the delay is over, so the second
        // attack does not come.
        Duel.Hero.Object.IsOn = false;
        Duel.Ground.Run(1);
        Assert.Single(Duel.Hits);
    }

    [Fact]
    public void Whoever_falls_while_his_next_attack_is_on_its_way_doesnt_make_it()
    {
        AttackData next = ShootingRange.Shot(new StaticBehaviorModule());
        next.targetingModule = _target;
        var later = new List<SceneObject?>();
        Begin();
        Duel.Ground.Run(1);
        // With a living caster both kinds arrive once. Without this, the unchanged counts further
        // down would prove nothing.
        Assert.Equal((1, 1), (_range.Thrown.Count, later.Count));

        Begin();
        // He must not rise again, or he would be a living caster when the delay is over.
        Duel.Hero.ResurrectionAvailable = false;
        Duel.Hero.HealthSystem.TakeDamage(Fighters.Hit(1000));
        Duel.Ground.Run(1);
        // The body of the fallen hero still lies there, and does nothing more.
        Assert.Equal((true, true), (Duel.Hero.IsDie, Duel.Hero.IsActive));
        Assert.Equal((1, 1), (_range.Thrown.Count, later.Count));

        void Begin()
        {
            // Both wait equally long, so a single run covers the two ways of being late.
            Execute(new ChainAttackEffectModule { nextAttackData = next, delayTime = 0.3f });
            Execute(new DelayedEffectModule { delayTime = 0.3f, realEffect = new Note(later) });
        }
    }

    [Theory]
    [InlineData(false, true)]
    [InlineData(true, false)]
    public void A_condition_may_begin_anew_or_be_left_alone(bool skip, bool isStillStunned)
    {
        var stun = new ConditionData
        {
            behaviorType = EffectBehaviorType.ActiveAbility,
            statusTypeToApply = StatusType.Stun,
            duration = 1,
        };
        // The effect names just a status, and the condition behind it is looked up here, so this
        // has to be filled first.
        Duel.Ground.Manager<DataManager>().ConditionDB = new([new() { statusType = StatusType.Stun, data = stun }]);
        var effect = new TargetApplyConditionEffect
        {
            statusType = StatusType.Stun,
            skipIfTargetAlreadyHasStatus = skip,
        };
        // Without an aim the condition goes to the target of the context.
        Execute(effect);
        Duel.Ground.Run(0.6f);
        Execute(effect, _target);
        Execute(effect, new CasterSelfTargetingModule());
        // 1.2 s have passed since the first stun, which lasts 1 s. Begun anew at 0.6 s it holds
        // until 1.6 s, but if it was left alone it is over. The hero had none before, so he is
        // stunned either way.
        Duel.Ground.Run(0.6f);
        Assert.Equal(
            (isStillStunned, true),
            (Enemy.ConditionHandler.HasStatus(StatusType.Stun), Duel.Hero.ConditionHandler.HasStatus(StatusType.Stun))
        );
    }

    [Theory]
    [InlineData(true, 0, 1000)]
    [InlineData(false, 30, 930)]
    [InlineData(false, -30, 900)]
    public void An_enemy_heals_its_own_and_nobody_else(bool full, int amount, int health)
    {
        Enemy friend = Duel.AddEnemy(1, 2);
        friend.HealthSystem.TakeDamage(Fighters.Hit(100));
        Duel.Hero.HealthSystem.TakeDamage(Fighters.Hit(10));
        var effect = new HealEffectModule { fullHeal = full, healAmount = amount };
        // The caster is the enemy here, so the helper with the hero as caster does not fit.
        effect.Execute(
            new()
            {
                CasterObject = Enemy.Object,
                targetingData = new CasterAdjacentGridTargetingModule { range = 2 },
            }
        );
        // The friend was down to 900. Adding 30 gives 930, a negative amount changes nothing, and
        // a full heal gives 1000. The hero stands in reach too and stays at 90.
        Assert.Equal((health, 90), (friend.CurrentHp, Duel.Hero.CurrentHp));
    }

    /// <summary>Where the enemy is afterwards: it is pushed up, and some cells around it are taken.</summary>
    [Theory]
    [InlineData("", true, 2, 4)]
    [InlineData("up", false, 2, 3)]
    [InlineData("up", true, 1, 3)]
    [InlineData("up left", true, 3, 3)]
    [InlineData("up left right", true, 2, 3)]
    public void A_push_finds_another_way_when_it_is_blocked(string taken, bool another, int x, int y)
    {
        if (taken.Contains("up"))
            Duel.AddEnemy(2, 4);
        if (taken.Contains("left"))
            Duel.AddEnemy(1, 3);
        if (taken.Contains("right"))
            Duel.AddEnemy(3, 3);
        // Seen from the hero at (2, 2) the offset leads to (2, 4), the cell above the enemy.
        Execute(
            new PushEffectModule { fallbackToAdjacentWhenBlocked = another },
            new CasterOffsetGridTargetingModule { offset = new(0, 2) }
        );
        // Left is tried before right: with only the cell above taken it goes to (1, 3), with the
        // left taken too to (3, 3). Without another way it stays at (2, 3).
        Assert.Equal(new(x, y), Enemy.ThisGrid.pos);
    }

    [Theory]
    [InlineData(1, 3, 4)]
    [InlineData(2, 2, 3)]
    public void Only_small_ones_are_knocked_back(int size, int x, int y)
    {
        // The size is read when the effect runs, so changing it now is enough. An enemy of two by
        // two cells withstands both effects, and a small one ends at (2, 2) + (1, 2) = (3, 4).
        Enemy.data.gridSize = new(size, size);
        Execute(new KnockBackEffectModule(), new CasterOffsetGridTargetingModule { offset = new(1, 2) });
        Execute(
            new PushEffectModule { fallbackToAdjacentWhenBlocked = false },
            new CasterOffsetGridTargetingModule { offset = new(1, 2) }
        );
        Assert.Equal(new(x, y), Enemy.ThisGrid.pos);
    }

    [Fact]
    public void Whoever_lands_on_others_takes_their_cell()
    {
        Enemy slime = Duel.AddEnemy(0, 0),
            beside = Duel.AddEnemy(1, 2);
        // The slime comes down on the hero's cell. The hero is moved to (2, 1), and the enemy
        // beside the landing place gives way to (1, 3).
        new KingSlimePushModule().Execute(new() { CasterObject = slime.Object, effectPosition = new(2, 2, 0) });
        Duel.Ground.Run(1);
        Assert.Equal(
            (new(2, 2), new(2, 1), new(1, 3)),
            (slime.ThisGrid.pos, Duel.Hero.ThisGrid.pos, beside.ThisGrid.pos)
        );
        // The cells they left must be free again, or nobody could step there later.
        Assert.Equal((null, null), (Duel.Ground[0, 0].GridEntity, Duel.Ground[1, 2].GridEntity));
    }

    [Fact]
    public void An_effect_that_comes_later_leaves_the_next_life_of_its_target_alone()
    {
        var seen = new List<SceneObject?>();
        var later = new DelayedEffectModule { delayTime = 0.2f, realEffect = new Note(seen) };
        Execute(later);
        Duel.Ground.Run(0.1f);
        Assert.Empty(seen);
        Duel.Ground.Run(0.2f);
        Execute(later);
        // Destroyed while the effect is waiting. The effect still runs, but with null for its
        // target, so it cannot touch whoever uses that object next.
        Enemy.Object.Destroy();
        Duel.Ground.Run(0.3f);
        Assert.Equal([Enemy.Object, null], seen);
    }

    /// <summary>The room ends left of the enemy and behind it.</summary>
    [Fact]
    public void Snakes_come_as_long_as_one_side_is_free()
    {
        Enemy.Object.Position = new(1, 3);
        Execute(
            new GorgonSkill2EffectModule
            {
                effectPrefab = Duel.Ground.Content.Get<Template>("snake-eye"),
                sideAttack = Duel.Attack,
                attackCount = 1,
            },
            new TargetSelfPositionTargetingModule()
        );
        // The left side has no floor, so the one hit comes from the free side.
        Duel.Ground.Run(0.5f);
        Assert.Single(Duel.Hits);
    }

    /// <summary>
    /// Without an aim the context keeps its target but has no targeting data. Some effects then
    /// fall back on the target, others do nothing.
    /// </summary>
    void Execute(BaseEffectModule effect, BaseTargetingModule? aim = null) =>
        effect.Execute(
            new()
            {
                CasterObject = Duel.Hero.Object,
                TargetObject = Enemy.Object,
                targetingData = aim,
            }
        );

    sealed class Note(List<SceneObject?> seen) : BaseEffectModule
    {
        /// <summary>
        /// The target is read when the effect runs and not when it was ordered, which shows what a
        /// delay has done to it.
        /// </summary>
        public override void Execute(EffectContext context) => seen.Add(context.TargetObject);
    }
}
