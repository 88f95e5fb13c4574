/*
 * Checks the hero's own rules with round numbers: cooldowns, charge stages, safety after a hit,
 * sight and kept taps. The constructor puts a hero with 100 health on a floor of five by five and
 * registers one blow and two skills, which the tests then perform directly, without keys. Tests of
 * plain calculations use no game time at all.
 */
using Audio.SFX;
using Engine;
using Xunit;

public sealed class PlayerTests : IDisposable
{
    readonly GameDriver _ground = GameDriver.Start("ground").LayFloor(5, 5);
    readonly AttackData _blow = new()
    {
        damageRate = 1,
        cooldown = 1,
        skipInitialCooldown = true,
        isNormalAttack = true,
    };
    readonly AttackData _skill = new() { damageRate = 2, isSkillAttack = true },
        _second = new() { damageRate = 3, isSkillAttack = true };
    readonly Player _hero;

    public PlayerTests()
    {
        // A seeded chance replaces the game's own before he is made, so that draws are the same in
        // each run.
        _ground.Game.Add<IChance>(new SeededChance(1));
        _hero = _ground.PutHero(
            1,
            1,
            new()
            {
                maxHp = 100,
                attackDamage = 10,
                stepSeconds = 0.2f,
                attackSeconds = 0.5f,
                chargeTime = 0.4f,
            }
        );
        _hero.normalAttack = _blow;
        _hero.chargeAttack = _skill;
        _hero.extraChargeAttacks = [_second];
        // An attack must be registered before its instance can be asked for its modifiers, as the
        // charge tests do.
        foreach (AttackData attack in new[] { _blow, _skill, _second })
            _hero.AttackSystem.RegisterAttack(AttackType.Action, attack);
    }

    public void Dispose() => _ground.Dispose();

    [Fact]
    public void Somebody_busy_keeps_the_cooldown_of_a_blow()
    {
        _ground.Run(1);
        Assert.True(_hero.PerformMoveAction(_ground[2, 1]));
        // He is still stepping, so the blow is refused. It works 0.25 s later, when the step of
        // 0.2 s is over; a refusal that used up the cooldown of 1 s would still block it.
        Assert.False(_hero.PerformAttackAction(_blow));
        _ground.Run(0.25f);
        Assert.True(_hero.PerformAttackAction(_blow));
    }

    [Theory]
    [InlineData("javelin-wide", SfxId.Blessing_JavelinExplode)]
    [InlineData("phantom-sword", SfxId.Blessing_GhostSwordHit)]
    public void An_attack_with_a_sound_of_its_own_is_heard_where_it_hits(string attack, SfxId sound)
    {
        _hero.OnAttackHit(_ground.Content.Get<AttackData>(attack), null, default);
        SoundManager sounds = _ground.Find<SoundManager>();
        Assert.Equal(sounds.soundDatabase.GetClip(sound), sounds.NewestSfx);
        // Without this, a missing clip would equal a missing sound and the check above would pass.
        Assert.NotNull(sounds.NewestSfx);
    }

    [Theory]
    [InlineData(1, 0, false, 0.5f)]
    [InlineData(2, 0, true, 1)]
    [InlineData(3, 0, true, 1)]
    [InlineData(3, 1, true, 1.5f)]
    [InlineData(9, 1, true, 1.5f)]
    public void Each_stage_of_a_charge_adds_to_the_skill(int level, int extraStages, bool isSecond, float bonus)
    {
        // With one extra skill the stages end at 2 plus the extra count, and each adds 0.5. Level
        // 3 without extras counts as 2 and gives 1; level 9 with one extra counts as 3 and gives
        // 1.5.
        _hero.AttributeSystem.Tune(this, tuning =>
        {
            tuning.ChargeStageDamageBonusPerStage = 0.5f;
            tuning.ChargeStageExtraCount = extraStages;
        });
        AttackData released = _hero.GetChargeAttack(level);
        Assert.Equal(isSecond ? _second : _skill, released);
        _hero.StartCasting();
        _hero.PerformSkillActionFromCasting(released, chargeSkillLevel: level);
        Assert.Equal(
            (CharacterState.Attacking, bonus),
            (
                _hero.CurrentState,
                _hero.AttackSystem.GetAttackInstance(released).ConsumeOneTimeModifiers().Sum(modifier => modifier.Value)
            )
        );
    }

    [Fact]
    public void What_a_skill_has_earned_goes_with_it_when_it_is_cut_short()
    {
        _hero.AttributeSystem.Tune(this, tuning => tuning.ChargeStageDamageBonusPerStage = 0.5f);
        // Each cut must drop its bonus. Otherwise three of them would have piled up on the skill
        // by the end.
        for (int times = 0; times < 3; times++)
        {
            _hero.StartCasting();
            _hero.PerformSkillActionFromCasting(_skill, chargeSkillLevel: 1);
            Assert.Equal(CharacterState.Attacking, _hero.CurrentState);
            _hero.CancelCurrentAction();
        }
        Assert.Null(_hero.AttackSystem.GetAttackInstance(_skill).ConsumeOneTimeModifiers());
    }

    /// <summary>
    /// The longer time needs a draw strictly below the chance: 0.2 against 0.3 gives 1.5 s, while
    /// 0.3 against 0.3 stays at 0.5 s.
    /// </summary>
    [Theory]
    [InlineData(0, 0, 0.5f)]
    [InlineData(0.3f, 0.3f, 0.5f)]
    [InlineData(0.3f, 0.2f, 1.5f)]
    [InlineData(1, 0.999f, 1.5f)]
    public void A_stone_can_keep_it_safe_for_longer(float chance, float drawn, float seconds) =>
        Assert.Equal(seconds, Player.CalculateHitInvincibilityDuration(chance, drawn));

    [Fact]
    public void After_a_hit_it_is_safe_for_half_a_second()
    {
        HealthSystem health = _hero.HealthSystem;
        // The second hit falls into the time of safety and costs nothing, so 90 are left and not
        // 80.
        for (int hit = 0; hit < 2; hit++)
            health.TakeDamage(Fighters.Hit(10));
        Assert.Equal(90, health.CurrentHp);
        _ground.Run(0.52f);
        health.TakeDamage(Fighters.Hit(10));
        Assert.Equal(80, health.CurrentHp);
    }

    [Fact]
    public void One_that_waits_allocates_nothing()
    {
        _ground.Find<CameraController>().PrepareFollowTargetImmediate(_hero.Object);
        // Two seconds pass first, so that whatever is allocated once at the start is not counted.
        _ground.Run(2);
        Assert.Equal(0, Garbage.Of(() => _ground.Run(2)));
    }

    [Fact]
    public void Its_sight_never_ends()
    {
        new SceneObject("Light", _hero.Object).Add(new RoomLight());
        PlayerVisionModifiers sight = PlayerVisionModifiers.For(_hero);
        // Each source has its own share. Together they take 1.1 from 1, which would fall below
        // zero, so the result stops at 0.1. Without the second one it is 0.5 again.
        sight.Set(this, -0.5f);
        sight.Set(_hero, -0.6f);
        Assert.Equal(0.1f, sight.Multiplier);
        sight.Remove(_hero);
        Assert.Equal((0.5f, sight), (sight.Multiplier, PlayerVisionModifiers.For(_hero)));
    }

    /// <summary>
    /// The elapsed part of the action must reach the threshold: 0.14 of 0.3 s is less than half and
    /// is not kept, 0.15 is exactly half and is.
    /// </summary>
    [Theory]
    [InlineData(0.1f, 0, true)]
    [InlineData(0.14f, 0.5f, false)]
    [InlineData(0.15f, 0.5f, true)]
    [InlineData(0.29f, 1, false)]
    public void A_tap_is_kept_from_a_part_of_the_action_on(float elapsed, float threshold, bool isKept) =>
        Assert.Equal(isKept, InputBufferSettings.CanBufferDuringAction(elapsed, 0.3f, threshold));
}
