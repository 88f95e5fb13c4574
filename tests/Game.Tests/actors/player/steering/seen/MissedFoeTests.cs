using Engine;
using Xunit;

public sealed class MissedFoeTests : HeroGround
{
    /// <summary>
    /// The hand was on its way to a blow, or goes on in its rhythm, and the player doesn't mean to run into the gap.
    /// Only out of the red any press is a step.
    /// </summary>
    [Theory]
    [InlineData(0.3f, Gap.Calm, 4)]
    [InlineData(0.3f, Gap.Red, 4)]
    [InlineData(0.3f, Gap.BesideFoe, 4)]
    [InlineData(0.3f, Gap.WayOut, 5)]
    [InlineData(0.15f, Gap.InSameBlow, 4)]
    [InlineData(0.15f, Gap.InNextBlow, 4)]
    [InlineData(0.6f, Gap.Calm, 5)]
    [InlineData(0.6f, Gap.Red, 5)]
    public void A_press_at_a_foe_who_has_just_gone_strikes_the_air(float since, Gap gap, int column)
    {
        Enemy foe = Driver.Put<Enemy>("sparring-foe", 5, 4);
        if (gap == Gap.WayOut)
            DangerArea.Show(Driver[4, 4], 3);
        Driver.Run(0.5f);
        foe.TeleportToGrid(gap == Gap.BesideFoe ? Driver[5, 5] : Driver[8, 8]);
        if (gap is Gap.InSameBlow or Gap.InNextBlow)
            DangerArea.Show(Driver[4, 4], gap == Gap.InSameBlow ? 3 : 2.7f);
        if (gap is Gap.Red or Gap.WayOut or Gap.InSameBlow or Gap.InNextBlow)
            DangerArea.Show(Driver[5, 4], 3);
        Driver.Run(since);
        Driver.Press(Key.D, 0.09f);
        Assert.Equal(column == 4, Hero.CurrentState == CharacterState.Attacking);
        Driver.Run(0.5f);
        Assert.Equal(new Vector2Int(column, 4), Cell);
    }

    /// <summary>
    /// The player saw that cell free and decided to step there. Until the hero is free to do it, a foe hops over it.
    /// Whom he could see there he may have meant.
    /// </summary>
    [Theory]
    [InlineData(0, 5)]
    [InlineData(0.4f, 4)]
    public void A_press_where_a_foe_only_passes_by_is_a_step(float rest, int column)
    {
        Enemy foe = Driver.Put<Enemy>("bat", 5, 5);
        foe.SetAIEnabled(false);
        Driver.Run(1);
        foe.PerformMoveAction(Driver[5, 4]);
        Driver.Run(rest);
        Hero.BeginAction(CharacterState.Attacking, 0.5f);
        Driver.Run(0.3f);
        Driver.KeyDown(Key.D);
        Driver.StepUntil(() => foe.PerformMoveAction(Driver[5, 3]), 0.2f);
        Driver.Run(0.09f);
        Driver.KeyUp(Key.D);
        Driver.Run(0.6f);
        Assert.Equal(new Vector2Int(column, 4), Cell);
    }

    /// <summary>He has come just now and falls by the first blow, which nobody sees before he presses again.</summary>
    [Fact]
    public void One_press_too_many_at_a_foe_who_has_just_come_leads_nowhere()
    {
        Enemy foe = Driver.Put<Enemy>("bat", 5, 5);
        foe.SetAIEnabled(false);
        Driver.Run(1);
        foe.PerformMoveAction(Driver[5, 4]);
        Driver.Run(0.1f);
        Hero.AttributeSystem.SetBaseStat(StatType.Attack, 10000);
        Driver.Press(Key.D, 0.02f);
        Driver.StepUntil(() => foe.IsDie, 0.3f);
        Driver.Press(Key.D, 0.05f);
        Driver.Run(0.6f);
        Assert.Equal(new Vector2Int(4, 4), Cell);
    }

    /// <summary>The foe hops aside, back, or far away, and the hand goes on in its rhythm.</summary>
    [Theory]
    [InlineData(5, 5, 2, 4)]
    [InlineData(5, 5, 4, 6)]
    [InlineData(6, 4, 2, 4)]
    [InlineData(8, 8, 2, 4)]
    [InlineData(8, 8, 3, 5)]
    public void Whoever_goes_on_striking_does_not_run_past_his_foe(int x, int y, int presses, int column)
    {
        Enemy foe = Driver.Put<Enemy>("sparring-foe", 5, 4);
        Driver.Press(Key.D, 0.09f);
        Driver.Run(0.05f);
        foe.TeleportToGrid(Driver[x, y]);
        Driver.Run(0.16f);
        for (int press = 0; press < presses; press++)
        {
            Driver.Press(Key.D, 0.09f);
            Driver.Run(0.21f);
        }
        Assert.Equal(new Vector2Int(column, 4), Cell);
    }

    /// <summary>Each blow was a decision of its own, and so is the step into the gap beside the next foe.</summary>
    [Theory]
    [InlineData(0.3f, 4)]
    [InlineData(0.6f, 5)]
    public void Whoever_strikes_slowly_steps_to_where_his_foe_has_fallen(float pause, int column)
    {
        Enemy foe = Driver.Put<Enemy>("sparring-foe", 5, 4);
        Driver.Put<Enemy>("sparring-foe", 5, 5).SetAIEnabled(false);
        foe.SetAIEnabled(false);
        for (int blow = 0; blow < 2; blow++)
        {
            Driver.Press(Key.D, 0.09f);
            Driver.Run(0.8f);
        }
        foe.HealthSystem.SetCurrentHealth(1, 0);
        Driver.Press(Key.D, 0.09f);
        Driver.Run(pause);
        Assert.True(foe.IsDie);
        Driver.Press(Key.D, 0.09f);
        Driver.Run(0.5f);
        Assert.Equal(new Vector2Int(column, 4), Cell);
    }

    /// <summary>By the time of the blow that foe has gone, and the next key is down.</summary>
    [Fact]
    public void A_blow_that_waits_means_its_foe_whatever_is_pressed_next()
    {
        Enemy foe = Driver.Put<Enemy>("sparring-foe", 5, 4);
        Driver.Press(Key.D, 0.05f);
        Driver.Press(Key.D, 0.05f);
        foe.TeleportToGrid(Driver[5, 5]);
        Driver.Run(0.15f);
        Driver.KeyDown(Key.S);
        Driver.Run(0.19f);
        Driver.KeyUp(Key.S);
        Driver.Run(0.03f);
        Assert.Equal(new Vector2Int(4, 4), Cell);
        Driver.Run(0.6f);
        Assert.Equal(new Vector2Int(4, 3), Cell);
    }

    [Fact]
    public void A_press_at_the_side_of_a_boss_who_has_just_gone_is_a_blow()
    {
        Enemy boss = Driver.Put<Enemy>("king-slime", 6, 4);
        boss.SetAIEnabled(false);
        Driver.Put<Enemy>("sparring-foe", 5, 5);
        Driver.Run(0.5f);
        Assert.Equal(boss, Driver[5, 4].GridEntity);
        boss.TeleportToGrid(Driver[7, 1]);
        Driver.Run(0.3f);
        Driver.Press(Key.D, 0.09f);
        Driver.Run(0.5f);
        Assert.Equal(new Vector2Int(4, 4), Cell);
    }

    /// <summary>He leaves one of his cells after the other, and has covered the last one all the time.</summary>
    [Fact]
    public void A_press_at_a_boss_who_has_just_charged_off_is_a_blow()
    {
        Enemy boss = Driver.Put<Enemy>("king-slime", 4, 5);
        boss.SetAIEnabled(false);
        Driver.Run(0.5f);
        for (int x = 5; x <= 6; x++)
        {
            boss.TeleportToGrid(Driver[x, 5]);
            Driver.Run(0.1f);
        }
        Driver.Press(Key.W, 0.09f);
        Driver.Run(0.5f);
        Assert.Equal(new Vector2Int(4, 4), Cell);
    }

    /// <summary>What the foe has left behind.</summary>
    public enum Gap
    {
        Calm,
        Red,
        BesideFoe,
        WayOut,

        /// <summary>Both cells have turned red too late to be seen.</summary>
        InSameBlow,

        /// <summary>The same, and that one is hit a moment after his.</summary>
        InNextBlow,
    }
}
