/*
 * Holds and releases keys for set times and checks whether the hero steps, charges or stays where
 * he is. The driver feeds in the keys and moves the game on, and the results are read from his
 * cell, his state and the newest sound. He starts on (4, 4), and D is the key to the right. The
 * order and the lengths of the waits are what is being tested, so a changed number may turn a tap
 * into a charge.
 */
using Audio.SFX;
using Engine;
using Xunit;

public sealed class HeldPressTests : HeroGround
{
    /// <summary>
    /// One step after the key goes down he is drawn at most 90 % as tall. By 0.3 seconds he has his
    /// full height again and is charging. Letting go that early gives the cancel sound and no step.
    /// </summary>
    [Fact]
    public void A_press_is_seen_at_once_and_a_charge_that_comes_to_nothing_is_heard()
    {
        SceneObject seen = Hero.Renderer.Object;
        float tall = seen.LocalScale.Y;
        Driver.KeyDown(Key.D);
        Driver.Step();
        Assert.InRange(seen.LocalScale.Y, 0, tall * 0.9f);
        Driver.Run(0.3f);
        Assert.Equal((tall, CharacterState.Casting), (seen.LocalScale.Y, Hero.CurrentState));
        Driver.KeyUp(Key.D);
        Driver.Run(0.05f);
        Assert.Equal((nameof(SfxId.UI_Cancel), new Vector2Int(4, 4)), (Driver.NewestSound, Cell));
    }

    [Fact]
    public void Under_a_curse_that_forbids_the_skill_a_long_press_steps_and_the_curse_shows_itself()
    {
        KarmaManager karma = KarmaManager.Instance;
        bool isShown = false;
        karma.RegisterActiveSkillUseBlock();
        // The handler has to be in place before the key is pressed, or the refusal would go by
        // unseen.
        karma.OnActiveSkillRefused += _ => isShown = true;
        Driver.Press(Key.D, 0.6f);
        Driver.Run(0.5f);
        Assert.Equal((true, new Vector2Int(5, 4)), (isShown, Cell));
    }

    /// <summary>Otherwise the player would believe that the key is broken.</summary>
    [Theory]
    [InlineData(true)]
    [InlineData(false)]
    public void A_long_press_that_was_over_before_he_could_charge_is_heard(bool isStunned)
    {
        if (isStunned)
            Hero.ConditionHandler.AddEffect(StatusType.Stun, 0, Hero, this);
        else
            Hero.BeginAction(CharacterState.Moving, 0.6f);
        Driver.Press(Key.D, 0.25f);
        Assert.Equal((false, nameof(SfxId.UI_Cancel)), (Hero.IsActionEnable(), Driver.NewestSound));
    }

    /// <summary>A slow hand wants to walk where nobody is to be struck, or away from what is about to land.</summary>
    [Theory]
    [InlineData(0.3f, false, false, 5)]
    [InlineData(0.3f, true, false, 4)]
    [InlineData(0.3f, true, true, 5)]
    [InlineData(0.4f, true, true, 5)]
    [InlineData(0.5f, false, false, 4)]
    public void A_slow_tap_is_a_step_where_no_foe_or_no_time_is_left(float seconds, bool hasFoe, bool isRed, int column)
    {
        // Without foes 0.3 seconds is still a step, and 0.5 is not. With a foe alive 0.3 is too
        // long already, unless his own cell is red: then even 0.4 seconds takes him to column 5.
        RoomController room = Driver.MakeRoom(RoomType.Combat);
        if (hasFoe)
            room.RegisterSpawnedEnemy(Driver.Put<Enemy>("sparring-foe", 8, 8), countTowardsClear: true);
        Driver.Find<GameManager>().EnterRoom(room);
        if (isRed)
            DangerArea.Show(Driver[4, 4], 2);
        Driver.Press(Key.D, seconds);
        Driver.Run(0.5f);
        Assert.Equal(new Vector2Int(column, 4), Cell);
    }

    /// <summary>He has pressed the next key before the first was up.</summary>
    [Fact]
    public void A_slow_tap_is_a_step_whatever_key_goes_down_meanwhile()
    {
        // The room has no foes, so D, held for 0.3 seconds in all, still counts as a slow tap. S
        // is down for the last 0.05 of them and must not spoil that step. Its own short tap then
        // leads down, from (5, 4) to (5, 3).
        Driver.Find<GameManager>().EnterRoom(Driver.MakeRoom(RoomType.Combat));
        Driver.KeyDown(Key.D);
        Driver.Run(0.25f);
        Driver.KeyDown(Key.S);
        Driver.Run(0.05f);
        Driver.KeyUp(Key.D);
        Driver.Run(0.05f);
        Driver.KeyUp(Key.S);
        Driver.Run(0.8f);
        Assert.Equal(new Vector2Int(5, 3), Cell);
    }

    /// <summary>The other key may come before the first is up, and the charge may be full by then.</summary>
    [Theory]
    [InlineData(0.25f, null)]
    [InlineData(0.25f, -0.03f)]
    [InlineData(0.9f, null)]
    [InlineData(0.9f, 0.04f)]
    [InlineData(0.25f, 0.04f)]
    public void Another_key_takes_a_charging_hero_out_of_the_red_as_quickly_as_ever(float charged, float? letsGoAfter)
    {
        Driver.KeyDown(Key.W);
        Driver.Run(charged);
        DangerArea.Show(Driver[4, 4], 3);
        Driver.LetPlayerSee();
        // Only the sign of letsGoAfter is read: below zero W comes up before D goes down, above
        // zero 0.04 seconds after. Null fails both comparisons, so W stays down to the end.
        if (letsGoAfter < 0)
            Driver.KeyUp(Key.W);
        Driver.KeyDown(Key.D);
        Driver.Run(0.04f);
        if (letsGoAfter > 0)
            Driver.KeyUp(Key.W);
        Driver.Run(0.05f);
        Driver.KeyUp(Key.D);
        Driver.Step();
        Assert.Equal(new Vector2Int(5, 4), Cell);
        // His cell has changed already, but his picture is still on its way. It gets 0.055 seconds
        // to pass the middle between columns 4 and 5.
        Driver.StepUntil(() => Hero.Object.Position.X >= 4.5f, maxSeconds: 0.055f);
    }

    /// <summary>The red goes with its foe while the hand is still on its way.</summary>
    [Fact]
    public void Another_key_is_a_step_also_when_the_red_has_gone_meanwhile()
    {
        Driver.KeyDown(Key.W);
        Driver.Run(0.9f);
        SceneObject red = DangerArea.Show(Driver[4, 4], 3);
        Driver.Run(0.15f);
        Pool.Return(red);
        // When D goes down, the red has been gone for 0.27 seconds and came up 0.42 seconds ago.
        // The press still counts as a step out of it, though W is held throughout.
        Driver.Run(0.27f);
        Driver.Press(Key.D, 0.09f);
        Driver.KeyUp(Key.W);
        Driver.Run(0.1f);
        Assert.Equal(new Vector2Int(5, 4), Cell);
    }

    /// <summary>
    /// The line between a step and a charge lies between 0.19 and 0.25 seconds. While the key is
    /// down his cell stays the same in all rows, so the step comes only with the release.
    /// </summary>
    [Theory]
    [InlineData(0.05f, 1, CharacterState.Idle)]
    [InlineData(0.19f, 1, CharacterState.Idle)]
    [InlineData(0.25f, 0, CharacterState.Casting)]
    [InlineData(0.7f, 0, CharacterState.Casting)]
    public void A_short_press_steps_and_a_long_one_charges(float seconds, int steps, CharacterState atEnd)
    {
        Vector2Int from = Cell;
        Driver.KeyDown(Key.D);
        Driver.Run(seconds);
        Assert.Equal((from, atEnd), (Cell, Hero.CurrentState));
        Driver.KeyUp(Key.D);
        Driver.Run(0.6f);
        Assert.Equal((from + new Vector2Int(steps, 0), CharacterState.Idle), (Cell, Hero.CurrentState));
    }

    /// <summary>He looks at another window, and has let go of nothing.</summary>
    [Theory]
    [InlineData(0.05f)]
    [InlineData(1.2f)]
    public void A_key_that_is_lost_neither_steps_nor_uses_the_skill(float seconds)
    {
        Vector2Int from = Cell;
        Driver.KeyDown(Key.D);
        Driver.Run(seconds);
        // This takes the key away without a release by the player. After 0.05 seconds a release
        // would have been a step, and after 1.2 he is well into a charge; neither may have an
        // effect.
        Driver.LiftAll();
        Driver.Run(0.05f);
        Assert.Equal((CharacterState.Idle, false), (Hero.CurrentState, Hero.thisController.isCharging));
        Driver.Run(0.5f);
        Assert.Equal(from, Cell);
    }

    /// <summary>
    /// D goes down first but comes up one step after S. As S was the newer key and left first, only
    /// its step down counts, and the late release of D adds none.
    /// </summary>
    [Fact]
    public void Two_fingers_that_leave_together_step_once()
    {
        Vector2Int from = Cell;
        Driver.KeyDown(Key.D);
        Driver.Run(0.1f);
        Driver.KeyDown(Key.S);
        Driver.Run(0.1f);
        Driver.KeyUp(Key.S);
        Driver.Step();
        Driver.KeyUp(Key.D);
        Driver.Run(0.6f);
        Assert.Equal(from - new Vector2Int(0, 1), Cell);
    }

    /// <summary>After a popup in a fight, time is slow at first, but hands aren't.</summary>
    [Theory]
    [InlineData(0.1f, 1, 1)]
    [InlineData(0.02f, 1, 0)]
    [InlineData(0.1f, 0.15f, 1)]
    [InlineData(0.02f, 0.15f, 0)]
    public void Who_presses_the_next_key_before_the_last_is_up_takes_both_steps(
        float secondsBetween,
        float pace,
        int stepsToTheSide
    )
    {
        Vector2Int from = Cell;
        Driver.Game.Clock.Slow(this, pace);
        Driver.KeyDown(Key.D);
        Driver.Run(secondsBetween);
        Driver.KeyDown(Key.S);
        Driver.Run(0.03f);
        Driver.KeyUp(Key.D);
        Driver.Run(0.06f);
        Driver.KeyUp(Key.S);
        // The keys are timed by the hand and not by the slowed clock, so both paces give the same
        // steps. Only the wait for the walk is stretched: at a pace of 0.15 it is about 5.3
        // seconds.
        Driver.Run(0.8f / pace);
        Assert.Equal(from + new Vector2Int(stepsToTheSide, -1), Cell);
    }

    /// <summary>The second key is one that a lesson doesn't hear.</summary>
    [Fact]
    public void A_key_that_counts_for_nothing_makes_no_second_step_of_the_first()
    {
        Vector2Int from = Cell;
        // From here on only the way to the right is heard. S goes down and up around the release
        // of D, and D must still give exactly one step.
        Hero.thisController.SetInputRestriction(Direction.Right, null);
        Driver.KeyDown(Key.D);
        Driver.Run(0.06f);
        Driver.KeyDown(Key.S);
        Driver.Run(0.03f);
        Driver.KeyUp(Key.D);
        Driver.Run(0.06f);
        Driver.KeyUp(Key.S);
        Driver.Run(0.8f);
        Assert.Equal(from + new Vector2Int(1, 0), Cell);
    }
}
