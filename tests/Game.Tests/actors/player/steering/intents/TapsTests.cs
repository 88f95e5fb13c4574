using Audio.SFX;
using Engine;
using Xunit;

public sealed class TapsTests : HeroGround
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
    [InlineData(0.6f, Gap.Calm, 5)]
    [InlineData(0.6f, Gap.Red, 5)]
    public void A_press_at_a_foe_who_has_just_gone_strikes_the_air(float since, Gap gap, int column)
    {
        Enemy foe = Driver.Put<Enemy>("sparring-foe", 5, 4);
        if (gap == Gap.WayOut)
            DangerArea.Show(Driver[4, 4], 3);
        Driver.Run(0.5f);
        foe.TeleportToGrid(gap == Gap.BesideFoe ? Driver[5, 5] : Driver[8, 8]);
        if (gap is Gap.Red or Gap.WayOut)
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

    /// <summary>Out of other red any step may be a flight once he can have seen it.</summary>
    [Theory]
    [InlineData(0.3f, false, 4)]
    [InlineData(0.5f, false, 5)]
    [InlineData(0.3f, true, 4)]
    [InlineData(0.5f, true, 5)]
    public void A_press_leads_into_no_red_that_the_hand_can_not_have_seen(float since, bool isInRed, int column)
    {
        DangerArea.Show(Driver[5, 4], 3);
        if (isInRed)
            DangerArea.Show(Driver[4, 4], 4);
        Driver.Run(since);
        Driver.Press(Key.D, 0.09f);
        Driver.Run(0.5f);
        Assert.Equal(new Vector2Int(column, 4), Cell);
    }

    /// <summary>
    /// Beside the hero everything has just turned red. He can go nowhere yet, or is to step out of the red first.
    /// </summary>
    [Theory]
    [InlineData(false)]
    [InlineData(true)]
    public void A_step_from_red_to_red_that_he_does_not_take_is_seen_and_heard(bool isFleeing)
    {
        DangerArea.Show(Driver[4, 4], 3);
        if (isFleeing)
        {
            Driver.LetPlayerSee();
            Hero.BeginAction(CharacterState.Attacking, 0.6f);
            Driver.Press(Key.S, 0.09f);
        }
        DangerArea.Show(Driver[5, 4], 1);
        List<string?> heard = Driver.Listen();
        Driver.Press(Key.D, 0.09f);
        Driver.Run(0.05f);
        Assert.Equal((new Vector2Int(4, 4), true), (Cell, Hero.ChildTransform.LocalPosition.X > 0));
        Assert.Contains(nameof(SfxId.UI_Cancel), heard);
    }

    /// <summary>He would be hit for sure where he stands, and has time to go on from there.</summary>
    [Theory]
    [InlineData(1, 1)]
    [InlineData(1, 2)]
    public void From_where_a_blow_lands_first_he_steps_also_into_red_that_nobody_has_seen_yet(
        float secondsHere,
        float secondsThere
    )
    {
        DangerArea.Show(Driver[4, 4], secondsHere);
        DangerArea.Show(Driver[5, 4], secondsThere);
        Driver.Press(Key.D, 0.09f);
        Driver.Run(0.3f);
        Assert.Equal(new Vector2Int(5, 4), Cell);
    }

    /// <summary>
    /// He has seen the red where he stands, and is still busy. Where he flees to, it appears and lands first.
    /// </summary>
    [Fact]
    public void A_flight_that_waits_leads_into_no_red_that_lands_sooner()
    {
        DangerArea.Show(Driver[4, 4], 3);
        Driver.LetPlayerSee();
        Hero.BeginAction(CharacterState.Attacking, 0.5f);
        Driver.Press(Key.D, 0.09f);
        DangerArea.Show(Driver[5, 4], 1);
        Driver.Run(0.7f);
        Assert.Equal(new Vector2Int(4, 4), Cell);
    }

    [Fact]
    public void A_tap_that_waits_leads_into_no_red_that_appears_meanwhile_but_the_next_one_does()
    {
        Driver.Press(Key.D, 0.09f);
        Driver.Run(0.05f);
        Driver.Press(Key.D, 0.09f);
        DangerArea.Show(Driver[6, 4], 3);
        Driver.Run(0.7f);
        Assert.Equal(new Vector2Int(5, 4), Cell);
        Driver.Press(Key.D, 0.09f);
        Driver.Run(0.5f);
        Assert.Equal(new Vector2Int(6, 4), Cell);
    }

    [Fact]
    public void Who_keeps_pressing_towards_red_that_he_sees_gets_there()
    {
        DangerArea.Show(Driver[6, 4], 3);
        Driver.Run(0.5f);
        for (int i = 0; i < 5; i++)
        {
            Driver.Press(Key.D, 0.09f);
            Driver.Run(0.21f);
        }
        Assert.Equal(new Vector2Int(6, 4), Cell);
    }

    /// <summary>
    /// He was about to leave it anyway, and the press that was to save him would bring him back, or into the next red.
    /// </summary>
    [Theory]
    [InlineData(Key.A, 4)]
    [InlineData(Key.D, 6)]
    public void A_press_out_of_the_red_leads_into_none_when_he_has_just_left_it(Key key, int column)
    {
        DangerArea.Show(Driver[4, 4], 3);
        DangerArea.Show(Driver[6, 4], 3);
        Driver.Run(0.25f);
        Driver.Press(Key.D, 0.09f);
        Driver.Run(0.15f);
        Driver.Press(key, 0.09f);
        Driver.Run(0.7f);
        Assert.Equal(new Vector2Int(5, 4), Cell);
        Driver.Press(key, 0.09f);
        Assert.Equal(new Vector2Int(column, 4), Cell);
    }

    [Theory]
    [InlineData("altar")]
    [InlineData("fence on the edge")]
    [InlineData("roots")]
    public void Who_walks_against_something_is_seen_to_bump_into_it(string hindrance)
    {
        if (hindrance == "altar")
            Driver.Put<Alter>("first-altar", 5, 4);
        else if (hindrance == "roots")
            Hero.ConditionHandler.AddEffect(StatusType.Root, 0, null, this);
        else
            Driver.Put<IcePuzzleWall>("ice-fence", 4, 4, static fence => fence.wallType = WallType.I_Right);
        Driver.Press(Key.D);
        Driver.StepUntil(() => Hero.ChildTransform.LocalPosition.X > 0.1f, 0.2f);
        Driver.Run(0.5f);
        Assert.Equal((new(4, 4), 0f), (Cell, Hero.ChildTransform.LocalPosition.X));
    }

    /// <summary>What the foe has left behind.</summary>
    public enum Gap
    {
        Calm,
        Red,
        BesideFoe,
        WayOut,
    }
}
