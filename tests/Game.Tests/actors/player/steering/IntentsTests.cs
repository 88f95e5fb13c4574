using Engine;
using Xunit;

public sealed class IntentsTests : HeroGround
{
    /// <summary>
    /// He has decided to step right before he saw the red. It waits while he charges to the left, which leads better
    /// out.
    /// </summary>
    [Fact]
    public void A_skill_that_is_let_go_comes_before_a_step_that_waits()
    {
        Driver.Press(Key.D, 0.9f);
        Driver.StepUntil(() => Hero.CurrentState == CharacterState.Attacking, maxSeconds: 0.5f);
        Driver.Press(Key.D, 0.05f);
        DangerArea.Show(Hero.ThisGrid, 5);
        Driver.Run(0.46f);
        Driver.Press(Key.A, 1.5f);
        Driver.Run(0.05f);
        Assert.Equal(CharacterState.Dash, Hero.CurrentState);
    }

    /// <summary>Blessings count the stages of each charge.</summary>
    [Fact]
    public void After_a_skill_that_a_tap_has_replaced_the_next_charge_begins_at_nothing()
    {
        var told = new List<float>();
        Hero.thisController.OnChargeProgressIncreased += (before, _, _) => told.Add(before);
        Driver.KeyDown(Key.D);
        Driver.Run(1.5f);
        Driver.KeyUp(Key.D);
        Driver.KeyDown(Key.A);
        Driver.KeyUp(Key.A);
        Driver.Run(0.5f);
        Assert.Equal(new Vector2Int(3, 4), Cell);
        told.Clear();
        Driver.Press(Key.D, 0.5f);
        Assert.Equal(0, told.FirstOrDefault(-1));
    }
}
