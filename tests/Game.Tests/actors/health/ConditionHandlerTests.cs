/*
 * Puts conditions on an enemy and checks how they renew, hurt, weaken, hold it and end. The
 * constructor gives each test a fresh field with a hero as caster and an enemy as target, and
 * Dispose takes the field down again. A test adds conditions through Add, mostly with data from
 * Status, lets game time pass with Run, and then reads health, stats, statuses or the enemy's
 * mind. Several tests rest on the moment at which a condition was added, so moving or shortening a
 * Run changes what they prove.
 */
using Engine;
using Xunit;
using static EffectBehaviorType;
using static Fighters;

public sealed class ConditionHandlerTests : IDisposable
{
    readonly GameDriver _ground = GameDriver.Start("ground").LayFloor(5, 5);
    readonly Player _hero;
    readonly Enemy _enemy;
    readonly HealthSystem _health;
    readonly ConditionHandler _conditions;

    public ConditionHandlerTests()
    {
        _hero = _ground.PutHero(0, 0);
        // The numbers feed the sums below: a hundredth of 1000 health is 10, while the hero keeps
        // the default attack of 100, so a rate of 0.1 of his attack is 10 too.
        _enemy = _ground.PutEnemy(2, 2, Body(maxHp: 1000, attack: 50));
        (_health, _conditions) = (_enemy.HealthSystem, _enemy.ConditionHandler);
        // A fixed draw of 0.5 makes chances repeatable: a critical rate of 60 passes with it.
        _ground.Game.Add<IChance>(new FixedChance(0.5));
    }

    public void Dispose() => _ground.Dispose();

    /// <summary>
    /// The burn of "a" is renewed at 0.5 and ends at 1.5, that of "b" runs from 0.7 to 1.7. At 1.6
    /// only the one of "b" is left, so taking away what "b" owns must leave no status at all.
    /// </summary>
    [Fact]
    public void An_owner_renews_its_condition_and_two_owners_have_two()
    {
        Add(Status(StatusType.Burn, seconds: 1), owner: "a");
        _ground.Run(0.5f);
        Add(Status(StatusType.Burn, seconds: 1), owner: "a");
        _ground.Run(0.2f);
        Add(Status(StatusType.Burn, seconds: 1), owner: "b");
        _ground.Run(0.9f);
        Assert.True(_conditions.HasStatus(StatusType.Burn));
        _conditions.RemoveEffectsByOwner("b");
        Assert.False(_conditions.HasAnyStatus());
    }

    /// <summary>
    /// The stun ends first, and its removal event takes another condition out of the handler in the
    /// middle of its pass over them. The one taken along was added first, so those behind it move
    /// up, which could make the pass skip one or count its time twice.
    /// </summary>
    [Fact]
    public void Time_passes_once_for_all_that_stay_when_others_end()
    {
        EventManager events = _ground.Manager<EventManager>();
        events.OnStatusEffectRemoved += (_, _, _, _, _) => _conditions.RemoveEffectsByOwner("taken along");
        ConditionData longer = new() { behaviorType = ModifyStat, duration = 5 };
        Add(longer, owner: "taken along");
        Add(longer, owner: "before");
        Add(Status(StatusType.Stun, seconds: 1));
        Add(longer, owner: "after");
        _ground.Run(1.1f);
        ActiveCondition[] left = [.. _conditions.GetStatModifyingEffects()];
        Assert.Equal(["before", "after"], left.Select(condition => condition.Owner));
        // Both were added in the same moment with the same duration, so a difference here would
        // mean that one of them missed a step of time or got it twice.
        Assert.Equal(left[0].RemainingDuration, left[1].RemainingDuration);
    }

    /// <summary>
    /// The second stun is refused although it has another owner, while the root passes, since the
    /// limit holds for one status and not for all. Once 0.1 seconds have gone by, "b" can stun as
    /// well, which makes three.
    /// </summary>
    [Fact]
    public void A_status_cannot_come_twice_in_one_moment()
    {
        int applied = 0;
        _conditions.OnStatusEffectApplied += (_, _, _, _) => applied++;
        Add(Status(StatusType.Stun), owner: "a");
        Add(Status(StatusType.Stun), owner: "b");
        Add(Status(StatusType.Root), owner: "b");
        Assert.Equal(2, applied);
        _ground.Run(0.1f);
        Add(Status(StatusType.Stun), owner: "b");
        Assert.Equal(3, applied);
    }

    [Theory]
    [InlineData(StatusType.Stun, false)]
    [InlineData(StatusType.Freeze, false)]
    [InlineData(StatusType.Charm, false)]
    [InlineData(StatusType.Root, true)]
    [InlineData(StatusType.Poison, true)]
    public void A_boss_goes_on_acting_and_some_enemies_suffer_from_nothing(StatusType status, bool isForBosses)
    {
        // The body is set on the boss itself, because PutEnemy uses its data argument only when it
        // has to make the enemy.
        Enemy boss = _ground.PutEnemy(3, 3, enemy: new EnemyBoss { data = Body() }),
            immune = _ground.PutEnemy(4, 4, new CharacterData { maxHp = 100, statusEffectImmune = true });
        // All three get the same status in the same way, so a difference in the outcome comes from
        // the target alone.
        foreach (Enemy one in new[] { _enemy, boss, immune })
            one.ConditionHandler.AddEffect(Status(status), _hero, this, 0);
        Assert.True(_conditions.HasStatus(status));
        Assert.Equal(isForBosses, boss.ConditionHandler.HasStatus(status));
        Assert.False(immune.ConditionHandler.HasStatus(status));
    }

    // How much health is lost after so many seconds. A tick comes a moment after its time is over.
    [Theory]
    [InlineData("fire hurts at once", DamageOverTime, StatusType.Burn, 0.255f, 0.5f, 26)]
    [InlineData("and at each tick", DamageOverTime, StatusType.Burn, 0.255f, 2.5f, 3 * 26)]
    [InlineData("poison takes a part of the target after a while", ActiveAbility, StatusType.Poison, 0.02f, 0.5f, 0)]
    [InlineData("and then at each tick", ActiveAbility, StatusType.Poison, 0.02f, 2.5f, 2 * 20)]
    [InlineData("without a value nothing burns", DamageOverTime, StatusType.Burn, null, 2.5f, 0)]
    [InlineData("without a value poison takes a hundredth", ActiveAbility, StatusType.Poison, null, 1.5f, 10)]
    public void Conditions_hurt_over_time(
        string what,
        EffectBehaviorType behavior,
        StatusType status,
        float? value,
        float seconds,
        int lost
    )
    {
        // Fire takes its part from the caster's attack: 0.255 of 100 is 25.5, rounded to 26, at 0,
        // 1 and 2 seconds. Poison takes its part from the target's maximum: 0.02 of 1000 is 20, at
        // 1 and 2 seconds but not at 0. A null in the row becomes an empty list of values, not a
        // value of 0.
        Add(
            new()
            {
                behaviorType = behavior,
                statusTypeToApply = status,
                duration = 3,
                tickFrequency = 1,
                valuesByGrade = value is { } known ? [known] : [],
            }
        );
        _ground.Run(seconds);
        Assert.True(1000 - lost == _health.CurrentHp, $"{what}: {_health.CurrentHp}");
    }

    /// <summary>
    /// The duration of 4 becomes 6 by the multiplier of 1.5, so the burn is still there at 5.9
    /// seconds and gone at 6. A tick takes 10 seconds, longer than the burn lasts, so only the
    /// damage at the start counts.
    /// </summary>
    [Fact]
    public void A_caster_can_make_its_conditions_longer_stronger_and_critical()
    {
        AttributeSystem caster = _hero.AttributeSystem;
        caster.Tune(this, tuning =>
        {
            tuning.DebuffDurationMultiplier = 1.5f;
            tuning.DebuffDotDamageMultiplier = 2;
            tuning.DebuffPossibleCritical = true;
        });
        // The rate is in percent: 60 beats the fixed draw of 0.5. The hero's critical damage rate
        // of 2 then gives the second doubling.
        caster.SetBaseStat(StatType.CriticalRate, 60);
        Add(
            new()
            {
                behaviorType = DamageOverTime,
                statusTypeToApply = StatusType.Burn,
                duration = 4,
                tickFrequency = 10,
                valuesByGrade = [0.1f],
            }
        );
        _ground.Run(5.9f);
        // Ten, doubled by the multiplier and once more by the critical hit.
        Assert.Equal(1000 - 10 * 2 * 2, _health.CurrentHp);
        Assert.True(_conditions.HasStatus(StatusType.Burn));
        _ground.Run(0.1f);
        Assert.False(_conditions.HasAnyStatus());
    }

    // The number of ticks is rounded first, then the damage of each.
    [Theory]
    [InlineData("fire", DamageOverTime, StatusType.Burn, 2.5f, 1, 0.255f, 2 * 26)]
    [InlineData("poison", ActiveAbility, StatusType.Poison, 3.5f, 1, 0.0125f, 4 * 12)]
    [InlineData("bleeding counts seconds", ActiveAbility, StatusType.Bleed, 3, 0, 0.1f, 3 * 10)]
    [InlineData("what deals no damage is no burst", ActiveAbility, StatusType.Stun, 3, 1, 0.1f, 0)]
    public void All_damage_can_come_at_once(
        string what,
        EffectBehaviorType behavior,
        StatusType status,
        float seconds,
        float tick,
        float value,
        int lost
    )
    {
        // A chance of 1 turns all damage over time of this caster into a burst. Halves go to the
        // even number: 2.5 ticks of fire are 2 and 3.5 of poison are 4, then 25.5 damage is 26 and
        // 12.5 is 12. With a tick of 0, bleeding counts its 3 seconds as 3 ticks.
        _hero.AttributeSystem.Tune(this, tuning => tuning.DebuffDotInOneShotChance = 1);
        Add(
            new()
            {
                behaviorType = behavior,
                statusTypeToApply = status,
                duration = seconds,
                tickFrequency = tick,
                valuesByGrade = [value],
            }
        );
        // Right after adding, no health is lost yet, but a burst has already left no status
        // behind. The stun deals no damage, so it stays as a normal condition. The damage itself
        // shows only after the next Run.
        Assert.Equal((1000, lost == 0), (_health.CurrentHp, _conditions.HasStatus(status)));
        _ground.Run(0.2f);
        Assert.True(1000 - lost == _health.CurrentHp, $"{what}: {_health.CurrentHp}");
    }

    [Fact]
    public void A_burst_of_lightning_springs_over_once()
    {
        var spark = new AttackData
        {
            damageRate = 0.1f,
            colliderData = new() { colliderRange = 2 },
        };
        // Two seconds with a tick of one make two sparks, and each deals 0.1 of the hero's attack,
        // which is 10.
        var shock = new ConditionData
        {
            behaviorType = ActiveAbility,
            statusTypeToApply = StatusType.Shock,
            duration = 2,
            tickFrequency = 1,
            tickAttackData = spark,
        };
        _ground.Manager<DataManager>().ConditionDB = new([new() { statusType = StatusType.Shock, data = shock }]);
        // The far enemy stands right next to the near one, so a spark that sprang on from there
        // would show in its health.
        Enemy near = _ground.PutEnemy(3, 3),
            far = _ground.PutEnemy(4, 4);
        _hero.AttributeSystem.Tune(this, tuning => tuning.DebuffDotInOneShotChance = 1);
        Add(shock);
        _ground.Run(0.5f);
        // Two sparks of ten for both, and none for whoever stands further away.
        Assert.Equal((1000 - 20, 100 - 20, 100), (_health.CurrentHp, near.CurrentHp, far.CurrentHp));
    }

    [Fact]
    public void A_condition_takes_only_its_own_bonus_away()
    {
        const int OtherBonus = 10;
        AttributeSystem stats = _enemy.AttributeSystem;
        // The source of this bonus is the test itself, which is also the default owner in Add. The
        // condition must therefore end its own bonus without clearing all that comes from the same
        // source.
        stats.AddModifier(StatType.Attack, new(OtherBonus, ModifierType.Const, this, StatModifierLayer.Run));
        ConditionData stronger = new()
        {
            behaviorType = ModifyStat,
            statToModify = StatType.Attack,
            duration = 1,
            modifierType = ModifierType.Const,
            valuesByGrade = [5, 20],
        };
        Add(stronger);
        // The grade picks the value from the list, here 20. The same owner renews the condition,
        // so 20 replaces the 5: the attack is 80 and not 85.
        Add(stronger, grade: 1);
        Assert.Equal(50 + OtherBonus + 20, stats.GetCalculateStat(StatType.Attack));
        _ground.Run(1);
        Assert.Equal(50 + OtherBonus, stats.GetCalculateStat(StatType.Attack));
        // An owner who goes takes all his bonuses along, not only those of conditions.
        Add(stronger);
        // Here the plain bonus of 10 goes as well, because it has the same source as the owner who
        // leaves. Only the base attack of 50 remains.
        _conditions.RemoveEffectsByOwner(this);
        Assert.Equal(50, stats.GetCalculateStat(StatType.Attack));
    }

    /// <summary>
    /// The first poison ends at 1.0, the second at 1.5. At 1.2 the end of the first must not have
    /// lifted the weakness that the second still causes, so the attack is 40 and not 50. At 1.7
    /// both are over.
    /// </summary>
    [Fact]
    public void Poison_weakens_once_however_often_it_comes()
    {
        Add(Status(StatusType.Poison, seconds: 1), owner: "a");
        _ground.Run(0.5f);
        Add(Status(StatusType.Poison, seconds: 1), owner: "b");
        _ground.Run(0.7f);
        Assert.Equal(40, _enemy.AttributeSystem.GetCalculateStat(StatType.Attack));
        _ground.Run(0.5f);
        Assert.Equal(50, _enemy.AttributeSystem.GetCalculateStat(StatType.Attack));
    }

    [Fact]
    public void Each_step_hurts_once_for_each_wound()
    {
        foreach (string owner in new[] { "a", "b" })
        {
            Add(
                new()
                {
                    behaviorType = ActiveAbility,
                    statusTypeToApply = StatusType.Bleed,
                    duration = 9,
                    valuesByGrade = [0.125f],
                },
                owner
            );
            // Time has to pass between the two wounds, since the same status is refused when it
            // comes twice in one moment.
            _ground.Run(0.2f);
        }
        // Waiting costs nothing: these wounds have no tick, so they hurt by steps only.
        Assert.Equal(1000, _health.CurrentHp);
        // A wound takes 0.125 of the hero's attack for a step, 12.5 rounded to 12. Two steps with
        // two wounds make 48. Each Run of 0.3 outlasts the step of 0.2 seconds, so the enemy has
        // arrived before the next move begins.
        for (int x = 3; x <= 4; x++)
        {
            Assert.True(_enemy.PerformMoveAction(_ground[x, 2]));
            _ground.Run(0.3f);
        }
        Assert.Equal(1000 - 2 * 2 * 12, _health.CurrentHp);
        // With the wounds released, the step back must leave the health as it was.
        _conditions.ReleaseAllConditions();
        _enemy.PerformMoveAction(_ground[3, 2]);
        _ground.Run(0.3f);
        Assert.Equal(1000 - 2 * 2 * 12, _health.CurrentHp);
    }

    /// <summary>
    /// The enemy is both moving and marked as busy when the stun comes. The mark has to be cleared
    /// too, not only the state.
    /// </summary>
    [Fact]
    public void A_stun_ends_what_its_carrier_was_doing()
    {
        Assert.True(_enemy.PerformMoveAction(_ground[3, 2]));
        _enemy.aiMachine.SetActionInProgress(true);
        Add(Status(StatusType.Stun, seconds: 1));
        Assert.Equal(
            (CharacterState.Idle, false, false),
            (_enemy.CurrentState, _enemy.IsActionEnable(), _enemy.aiMachine.blackBoard.isActionInProgress)
        );
        _ground.Run(1.1f);
        Assert.True(_enemy.IsActionEnable());
    }

    [Fact]
    public void An_enemy_thinks_again_when_nothing_holds_it_any_more()
    {
        Add(Status(StatusType.Freeze, seconds: 1));
        Add(Status(StatusType.Stun, seconds: 2));
        Assert.False(_enemy.aiMachine.IsActiveAI);
        // At 1.5 seconds the freeze is over but the stun runs until 2, so the end of one condition
        // alone must not wake the mind.
        _ground.Run(1.5f);
        Assert.Equal((false, false), (_conditions.HasStatus(StatusType.Freeze), _enemy.aiMachine.IsActiveAI));
        _ground.Run(0.6f);
        Assert.True(_enemy.aiMachine.IsActiveAI);
        // Releasing all conditions has to wake the enemy at once, without any time passing.
        Add(Status(StatusType.Stun));
        _conditions.ReleaseAllConditions();
        Assert.True(_enemy.aiMachine.IsActiveAI);
    }

    /// <summary>
    /// Charm changes two factions: the enemy attacks for the player's side, while its health
    /// becomes neutral, which lets hero and enemy hurt it alike. Both go back when the charm ends.
    /// </summary>
    [Fact]
    public void A_charmed_enemy_fights_its_own_side_and_can_be_hit_by_both()
    {
        Add(Status(StatusType.Charm, seconds: 1));
        Assert.Equal((Faction.Player, Faction.Neutral), (_enemy.AttackSystem.Faction, _health.Faction));
        _health.TakeDamage(Hit(10, _hero));
        _health.TakeDamage(Hit(10, _ground.PutEnemy(3, 3)));
        Assert.Equal(980, _health.CurrentHp);
        _ground.Run(1);
        Assert.Equal((Faction.Enemy, Faction.Enemy), (_enemy.AttackSystem.Faction, _health.Faction));
    }

    [Fact]
    public void Conditions_last_while_a_room_is_off_but_not_into_another_life()
    {
        Template flame = PlantFlame();
        ObjectPoolManager pool = _ground.Manager<ObjectPoolManager>();
        Add(
            new()
            {
                behaviorType = ActiveAbility,
                statusTypeToApply = StatusType.Charm,
                duration = 9,
                vfxPrefab = flame,
                isLoopVfx = true,
            }
        );
        Add(
            new()
            {
                behaviorType = ActiveAbility,
                statusTypeToApply = StatusType.Stun,
                duration = 9,
                vfxPrefab = flame,
            }
        );
        // Both looks are out of the pool now. Only that of the charm loops, and it is the only one
        // left after the object goes off and on, while both conditions go on working.
        Assert.Equal(2, pool.OutstandingTotal);
        _enemy.Object.IsOn = false;
        _enemy.Object.IsOn = true;
        Assert.Equal(
            (1, Faction.Neutral, false),
            (pool.OutstandingTotal, _health.Faction, _enemy.aiMachine.IsActiveAI)
        );
        _enemy.Object.IsOn = false;
        // Only the next life ends the conditions: the last look goes back to the pool, the faction
        // returns and the mind wakes.
        _enemy.Object.BeginNextLife();
        _enemy.Object.IsOn = true;
        Assert.Equal((0, Faction.Enemy, true), (pool.OutstandingTotal, _health.Faction, _enemy.aiMachine.IsActiveAI));
        // No time has run since the first stun, so the rule of one status in one moment would
        // refuse this one if the new life still remembered it.
        Add(Status(StatusType.Stun));
        Assert.True(_conditions.HasStatus(StatusType.Stun));
    }

    /// <summary>
    /// Two burns share one look. The first ends at 1.0 and the second at 1.5, so at 1.2 the look
    /// must still be out, and at 1.7 it must be back in the pool.
    /// </summary>
    [Fact]
    public void A_look_stays_until_the_last_condition_of_its_status_ends()
    {
        Template flame = PlantFlame();
        ObjectPoolManager pool = _ground.Manager<ObjectPoolManager>();
        Add(Burn(), owner: "a");
        _ground.Run(0.5f);
        Add(Burn(), owner: "b");
        Assert.Equal(1, pool.OutstandingTotal);
        _ground.Run(0.7f);
        Assert.Equal(1, pool.OutstandingTotal);
        _ground.Run(0.5f);
        Assert.Equal(0, pool.OutstandingTotal);

        ConditionData Burn() =>
            new()
            {
                behaviorType = ActiveAbility,
                statusTypeToApply = StatusType.Burn,
                duration = 1,
                vfxPrefab = flame,
                isLoopVfx = true,
            };
    }

    /// <summary>A look for a condition.</summary>
    static Template PlantFlame()
    {
        // The folder is disposed on return, so the template has to be read from it before that.
        using var folder = new PlantedContent();
        return folder.With("a/flame.xml", "<Object/>").Read(new TemplateFormat()).Get<Template>("flame");
    }

    /// <summary>
    /// The hero is the caster in all of these. Without an owner the test itself is used, so adding
    /// the same condition again renews it; tests that need two at once name two owners.
    /// </summary>
    void Add(ConditionData data, object? owner = null, int grade = 0) =>
        _conditions.AddEffect(data, _hero, owner ?? this, grade);

    /// <summary>
    /// The default of 5 seconds outlasts the tests that leave it out, so they see no end by time.
    /// </summary>
    static ConditionData Status(StatusType status, float seconds = 5) =>
        new()
        {
            behaviorType = ActiveAbility,
            statusTypeToApply = status,
            duration = seconds,
        };
}
