/*
 * Follows a boss through its healing sleep and its leap, and checks that neither can stall a
 * fight. The first test starts the sleep by hand with the AI off, ends it in one of five ways and
 * counts the completion callbacks. The other two leave the AI on: one wears the boss down with
 * weak blows, the other slows its actions and times the leap. An immortal hero stands in as its
 * target throughout.
 */
using Engine;
using Xunit;

public sealed class ShadowSharkTests : BossGround
{
    public enum WakesBy
    {
        Blows,
        BlockedBlows,
        FullRest,
        Death,
        SwitchedOff,
    }

    /// <summary>It heals while it sleeps, until one of these things wakes it.</summary>
    [Theory]
    [InlineData(WakesBy.Blows)]
    [InlineData(WakesBy.BlockedBlows)]
    [InlineData(WakesBy.FullRest)]
    [InlineData(WakesBy.Death)]
    [InlineData(WakesBy.SwitchedOff)]
    public void Whatever_wakes_it_its_attack_ends_once(WakesBy cause)
    {
        var shark = Put<EnemyShadowShark>("shadow-shark", 4, 6);
        Driver.PutImmortalHero(4, 1);
        shark.aiMachine.OnDisableAI();
        HealthSystem health = shark.HealthSystem;
        // At half health there is room to heal, so a rise above this value shows that the sleep
        // works.
        health.SetCurrentHealth(health.MaxHp / 2, 0);
        int before = health.CurrentHp,
            ends = 0;
        Driver.StepUntil(shark.IsSkill2Ready, maxSeconds: 60);
        // The callback only counts. A total of exactly one at the end rules out both a lost
        // completion and a repeated one.
        Assert.True(shark.PerformAttackAction(shark.skill2Attack, onAttackComplete: () => ends++));
        Assert.False(shark.IsSkill2Ready());
        Driver.Run(3.2f);
        Assert.Equal((true, true, 0), (shark.IsSkill2Recovering, health.CurrentHp > before, ends));
        // Only the two kinds of blows act in here. For the other causes the loop passes without
        // effect.
        for (int i = 0; i < shark.hitsToEndRecovery; i++)
        {
            if (cause == WakesBy.Blows)
                health.TakeDamage(Fighters.Hit(1));
            if (cause == WakesBy.BlockedBlows)
                health.NotifyBlocked(default);
        }
        if (cause == WakesBy.Death)
            health.ForceKill();
        if (cause == WakesBy.SwitchedOff)
            shark.Object.IsOn = false;
        // A full rest has to run its course, while the other causes must wake it within a tenth of
        // a second.
        Driver.Run(cause == WakesBy.FullRest ? 10 : 0.1f);
        Assert.Equal((false, 1), (shark.IsSkill2Recovering, ends));
        // The healing is capped and rounded up: with 1,005 maximum health and a cap of 0.1, 100.5
        // becomes 101 points.
        if (cause == WakesBy.FullRest)
            Assert.Equal(before + (int)MathF.Ceiling(health.MaxHp * shark.healCapPercent), health.CurrentHp);
    }

    /// <summary>It heals up to a tenth of its health in each sleep. Sleeping too often, it would never fall.</summary>
    [Fact]
    public void A_weak_hero_hurts_it_faster_than_it_heals()
    {
        // Without any healing, blows of 0.75 percent a second would need about 133 seconds, so the
        // limit leaves ample time for sleeps.
        const float PartASecond = 0.0075f,
            LongestSeconds = 600;
        var shark = Put<EnemyShadowShark>("shadow-shark", 4, 6);
        Driver.PutImmortalHero(4, 1);
        DamageInfo blow = Fighters.Hit((int)(shark.HealthSystem.MaxHp * PartASecond));
        Driver.StepUntil(
            () => shark.IsDie,
            LongestSeconds,
            () =>
            {
                shark.HealthSystem.TakeDamage(blow);
                Driver.Run(1);
            }
        );
    }

    /// <summary>Nobody can hurt it then, so the hero would only wait.</summary>
    [Theory]
    [InlineData(0.9f)]
    [InlineData(0.97f)]
    public void However_slow_it_is_it_soon_comes_down_from_a_leap(float slower)
    {
        var shark = Put<EnemyShadowShark>("shadow-shark", 4, 6);
        Driver.PutImmortalHero(4, 1);
        shark.AttributeSystem.AddActionSpeedModifier(new(-slower, ModifierType.Percent, this, StatModifierLayer.Run));
        // Waiting for the leap first matters, because the second wait would otherwise be met at
        // once by a shark still on the ground.
        Driver.StepUntil(() => shark.IsVanished, maxSeconds: 30);
        Driver.StepUntil(() => !shark.IsVanished, maxSeconds: 4);
    }
}
