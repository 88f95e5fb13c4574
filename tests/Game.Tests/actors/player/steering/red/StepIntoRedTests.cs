using Audio.SFX;
using Engine;
using Xunit;

public sealed class StepIntoRedTests : HeroGround
{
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

    /// <summary>
    /// The player believes him to be one cell further on: he has pressed a little too long, or a foe came there first.
    /// </summary>
    [Theory]
    [InlineData(false, 0.1f)]
    [InlineData(false, 0.3f)]
    [InlineData(true, 0.1f)]
    [InlineData(true, 0.4f)]
    public void After_a_step_that_never_came_the_next_press_leads_into_no_red(bool isFoeThere, float pause)
    {
        RoomController room = Driver.MakeRoom(RoomType.Combat);
        Enemy foe = Driver.Put<Enemy>("panic", 6, 4);
        foe.SetAIEnabled(false);
        room.RegisterSpawnedEnemy(foe, countTowardsClear: true);
        Driver.Find<GameManager>().EnterRoom(room);
        DangerArea.Show(Driver[4, 5], 2.5f);
        Driver.Run(0.8f);
        if (isFoeThere)
            foe.PerformMoveAction(Driver[5, 4]);
        Driver.Run(0.25f);
        Driver.Press(Key.D, isFoeThere ? 0.08f : 0.25f);
        Driver.Run(pause);
        Driver.Press(Key.W, 0.08f);
        Driver.Run(0.6f);
        Assert.Equal(new Vector2Int(4, 4), Cell);
    }

    /// <summary>It lands in waves, and the next one always comes sooner than the one before.</summary>
    [Theory]
    [InlineData(0.1f)]
    [InlineData(0.2f)]
    public void Quick_presses_lead_through_red_that_he_has_seen(float pause)
    {
        for (int x = 3; x <= 6; x++)
        for (int y = 2; y <= 6; y++)
            DangerArea.Show(Driver[x, y], 2 - 0.15f * (x - 3));
        Driver.Run(0.6f);
        double began = Driver.Game.Clock.RealTime;
        for (int presses = 0; presses < 12 && Cell.x < 7; presses++)
        {
            Driver.Press(Key.D, 0.08f);
            Driver.Run(pause);
        }
        Assert.InRange(Driver.Game.Clock.RealTime - began, 0, 0.95);
    }
}
