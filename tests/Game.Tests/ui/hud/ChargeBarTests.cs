/*
 * Checks the ring and the bar that show a mage how far a charged skill has come. Each test holds
 * or presses the skill key, lets the driver step the game, and compares ring, goal and fill with
 * the state of the hero's controller. The constructor puts the hero on cell 4, 4, and the bar is
 * looked up among his children.
 */
using Engine;
using Xunit;

public sealed class ChargeBarTests : IDisposable
{
    readonly GameDriver _driver = GameDriver.Start("ground");
    readonly Player _hero;
    readonly ChargeBarController _bar;

    public ChargeBarTests()
    {
        _hero = _driver.Put<Player>("mage", 4, 4);
        _bar = _hero.Object.GetInChildren<ChargeBarController>();
    }

    Sprite Ring => _bar.ring!; // Its file names it.

    public void Dispose() => _driver.Dispose();

    [Fact]
    public void The_ring_flashes_in_the_very_step_from_which_on_the_skill_can_be_let_go()
    {
        _driver.KeyDown(Key.D);
        _driver.StepUntil(() => _hero.thisController.isCharging, maxSeconds: 1);
        // Infinity leaves the first comparison without an upper bound. From then on the ring may
        // shrink or stand still, but neither grow nor pass its closed size.
        float before = float.PositiveInfinity;
        while (!_hero.thisController.IsChargeSkillReadyToRelease())
        {
            Assert.InRange(Ring.Object.LocalScale.X, _bar.closedRing, before);
            before = Ring.Object.LocalScale.X;
            _driver.Step();
        }
        // No step lies between the end of the loop and this check, so a flash that came one step
        // late would fail.
        Assert.Equal(Color.White, Ring.tint);
        Assert.True(Ring.Object.LocalScale.X > _bar.closedRing * 1.5f);
        _driver.Run(0.5f);
        Assert.Equal((_bar.readyColor, _bar.closedRing), (Ring.tint, Ring.Object.LocalScale.X));
    }

    /// <summary>From the first moment on the player sees how far it has to close.</summary>
    [Fact]
    public void Whoever_holds_a_key_during_a_blow_sees_that_the_charge_waits_for_its_end()
    {
        // The foe gives the first key press something to hit, and without its AI it can't disturb
        // the blow.
        _driver.Put<Enemy>("ghoul", 5, 4).SetAIEnabled(false);
        _driver.Press(Key.D);
        _driver.StepUntil(() => _hero.CurrentState == CharacterState.Attacking, 0.2f);
        _driver.KeyDown(Key.D);
        _driver.Run(0.25f);
        Assert.Equal((CharacterState.Attacking, false), (_hero.CurrentState, _hero.thisController.isCharging));
        Assert.False(_bar.skill.IsActive);
        // The ring waits wide open around the goal, which already has the closed size, while the
        // part for the skill stays hidden until the charge begins.
        Assert.Equal(
            (true, _bar.openRing, true, _bar.closedRing),
            (Ring.IsActive, Ring.Object.LocalScale.X, _bar.goal.IsActive, _bar.goal.Object.LocalScale.X)
        );
        _driver.StepUntil(() => _hero.thisController.isCharging, 1);
        Assert.True(_bar.skill.IsActive);
        _driver.StepUntil(() => _hero.thisController.IsChargeSkillReadyToRelease(), 2);
        _driver.Run(0.1f);
        Assert.Equal((true, false), (Ring.IsActive, _bar.goal.IsActive));
    }

    [Fact]
    public void The_ring_is_red_for_as_long_as_red_lies_on_the_heros_cell()
    {
        _driver.KeyDown(Key.D);
        _driver.StepUntil(() => _hero.thisController.isCharging, maxSeconds: 1);
        // Red on a neighbouring cell must leave the ring alone.
        DangerArea.Show(_driver[5, 4], fillSeconds: 3);
        _driver.Run(0.1f);
        Assert.NotEqual(_hero.dangerColor, Ring.tint);
        DangerArea.Show(_hero.ThisGrid, fillSeconds: 1);
        _driver.Run(0.1f);
        Assert.Equal((_hero.dangerColor, false), (Ring.tint, _bar.goal.IsActive));
        _driver.Run(0.8f);
        Assert.True(_hero.thisController.IsChargeSkillReadyToRelease());
        // About 0.9 s of the 1 s have passed and the skill is ready, yet danger still goes before
        // the ready colour.
        Assert.Equal(_hero.dangerColor, Ring.tint);
        _driver.Run(0.4f);
        Assert.Equal((true, _bar.readyColor), (Ring.IsActive, Ring.tint));
    }

    [Fact]
    public void Let_go_too_early_it_runs_out_before_the_players_eyes()
    {
        _driver.Press(Key.D, 0.7f);
        _driver.Run(0.1f);
        float seen = _bar.fillRenderer!.size.X; // Its file names it.
        Assert.True(seen > 0);
        // The ring may already be fading, so its alpha is left out of the comparison.
        Assert.Equal((true, _bar.lostColor), (Ring.Object.IsActive, Ring.tint.WithAlpha(1)));
        _driver.Run(0.1f);
        // The fill has to shrink in steps one can see: smaller than before, but not yet empty.
        Assert.InRange(_bar.fillRenderer.size.X, 0.01f, seen * 0.9f);
        _driver.Run(0.4f);
        Assert.Equal((false, 0), (Ring.Object.IsActive, _bar.fillRenderer.size.X));
    }
}
