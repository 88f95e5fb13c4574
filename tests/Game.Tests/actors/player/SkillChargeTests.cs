/*
 * Checks how a held key charges the hero's skill and what happens on release. Progress comes from
 * the hold itself and from gains added directly through the controller, which stand in for steps
 * and blows. The tests then read the foe's health, the bar and its ready sign, or the one-time
 * modifiers on the charge attack. Reading these consumes them, so each test does it once, after
 * the charge has ended.
 */
using Engine;
using Xunit;

public sealed class SkillChargeTests : HeroGround
{
    [Fact]
    public void A_full_charge_strikes_all_around_and_a_short_one_nobody()
    {
        Enemy foe = Driver.Put<Enemy>("panic", 3, 4);
        int hp = foe.CurrentHp;
        // A hold of 0.7 s is too short for the skill, and it must not turn into a normal blow at
        // the foe on the left either. The hold of 0.9 s is long enough.
        Driver.Press(Key.A, 0.7f);
        Driver.Run(0.5f);
        Assert.Equal(hp, foe.CurrentHp);
        Driver.Press(Key.A, 0.9f);
        Driver.StepUntil(() => foe.CurrentHp < hp, maxSeconds: 0.5f);
        Assert.True(hp - foe.CurrentHp >= (int)(Hero.AttackDamage * Hero.chargeAttack.damageRate));
    }

    [Fact]
    public void A_charge_that_was_full_before_it_was_held_says_so()
    {
        // The gain is far more than one stage, so the sign must appear as soon as he is casting,
        // without a moment of filling.
        Hero.thisController.AddChargeProgress(9);
        Driver.KeyDown(Key.A);
        Driver.Run(0.25f);
        Assert.Equal(
            (CharacterState.Casting, true),
            (Hero.CurrentState, Hero.Object.FindBelow("ChargeReady", alsoInactive: true)?.IsActive)
        );
    }

    /// <summary>He steps, cuts a blow short by a step, or lets a charge go too early.</summary>
    [Theory]
    [InlineData(9, 0.05f, false)]
    [InlineData(9, 0.05f, true)]
    [InlineData(0.5f, 0.3f, false)]
    public void What_steps_and_blows_have_charged_stays_in_view(float gained, float heldSeconds, bool strikesBefore)
    {
        Hero.thisController.AddChargeProgress(gained);
        // The press to the right starts a blow at the foe there, and the press to the left 0.1 s
        // later cuts it short.
        if (strikesBefore)
        {
            Driver.Put<Enemy>("panic", 5, 4);
            Driver.Press(Key.D);
            Driver.Run(0.1f);
        }
        Driver.Press(Key.A, heldSeconds);
        Driver.Run(1);
        // The bar shows progress in all cases, but the ready sign only where more than a whole
        // stage was gained: 9 has it, 0.5 does not.
        Assert.Equal(
            (true, gained > 1),
            (
                Hero.chargeBar.fillRenderer.size.X > 0,
                Hero.Object.FindBelow("ChargeReady", alsoInactive: true)?.IsActive == true
            )
        );
    }

    /// <summary>Three thirds of a stage come out a little too small.</summary>
    [Theory]
    [InlineData(2, 0.2f, true)]
    [InlineData(3, 0, false)]
    public void Only_a_hold_that_fills_a_stage_can_end_perfectly(int gains, float secondsToFull, bool isPerfect)
    {
        AttributeSystem stats = Hero.AttributeSystem;
        stats.Tune(this, tuning =>
            (tuning.PerfectChargeWindowSeconds, tuning.PerfectChargeDamageBonus) = (0.05f, 0.5f)
        );
        // Two thirds leave the last third to the hold. Three thirds are a full stage but for
        // rounding, and that tiny rest must not count as filled by the hold.
        for (int gain = 0; gain < gains; gain++)
            Hero.thisController.AddChargeProgressSeconds(Hero.ChargeTime / 3);
        Driver.KeyDown(Key.A);
        Driver.StepUntil(() => Hero.thisController.isCharging, maxSeconds: 0.3f);
        // The release comes 0.02 s after the stage is full, well inside the window of 0.05 s.
        Driver.Run(secondsToFull + 0.02f);
        Driver.KeyUp(Key.A);
        Driver.StepUntil(() => !Hero.thisController.isCharging, maxSeconds: 0.1f);
        List<AttackModifier> bonuses = Hero.AttackSystem.GetAttackInstance(Hero.chargeAttack).ConsumeOneTimeModifiers();
        Assert.Equal(isPerfect, bonuses?.Exists(one => one.Source == Player.PerfectChargeBonusSource) == true);
    }

    /// <summary>A shot of his hits between the end of the press and the skill, and he gains by that.</summary>
    [Fact]
    public void What_he_gains_after_letting_go_costs_no_stage()
    {
        Hero.AttributeSystem.Tune(this, static tuning =>
            (tuning.ChargeStageExtraCount, tuning.ChargeStageDamageBonusPerStage) = (1, 0.1f)
        );
        // This adds progress at the very end of the press, before the skill is released.
        Game.Of<PlayerInputAction>().Move.Ended += _ => Hero.thisController.AddChargeProgress(0.1f);
        Driver.KeyDown(Key.A);
        Driver.StepUntil(() => Hero.thisController.CurrentTotalChargeProgress >= 2, maxSeconds: 3);
        Driver.KeyUp(Key.A);
        Driver.StepUntil(() => !Hero.thisController.isCharging, maxSeconds: 0.1f);
        List<AttackModifier> bonuses = Hero.AttackSystem.GetAttackInstance(Hero.chargeAttack).ConsumeOneTimeModifiers();
        // Two full stages give one bonus of 2 times 0.1. The late gain must neither lower the
        // count nor add a second modifier.
        Assert.Equal([0.2f], bonuses.Where(one => one.Source == Hero).Select(static one => one.Value));
    }
}
