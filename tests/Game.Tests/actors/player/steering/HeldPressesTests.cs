/*
 * Plays overlapping, lost and forbidden presses and checks that none leaves the hero charging,
 * stepping or held by mistake. Input comes from keys, the mouse, fingers or a direct call to his
 * controller, and its IsPressed, isCharging and charge progress are read together with his state
 * and cell. Many tests first make sure that a press or charge has begun, then break it off by lost
 * input, a lock, a restriction or a second finger. The last one mixes most of these at random and
 * asks for a normal step at the end.
 */
using System.Numerics;
using Audio.SFX;
using Engine;
using Xunit;

public sealed class HeldPressesTests : HeroGround
{
    /// <summary>
    /// The key is held past the line where a tap becomes a charge but let go before the charge is
    /// worth anything, so all that is left is the cancel sound on the same cell.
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
        // A press of 0.25 seconds would be a charge for a hero who is free. Here he isn't, and the
        // sound is the only answer to the key.
        Driver.Press(Key.D, 0.25f);
        Assert.Equal((false, nameof(SfxId.UI_Cancel)), (Hero.IsActionEnable(), Driver.NewestSound));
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
        Driver.LiftAll();
        Driver.Run(0.05f);
        // The check comes 0.05 seconds after the loss, so a charge has to end at once. The later
        // look at his cell catches a step that comes late.
        Assert.Equal((CharacterState.Idle, false), (Hero.CurrentState, Hero.thisController.isCharging));
        Driver.Run(0.5f);
        Assert.Equal(from, Cell);
    }

    /// <summary>Another window has come before the game, or a second thumb onto the screen.</summary>
    [Theory]
    [InlineData("key")]
    [InlineData("pad")]
    [InlineData("mouse")]
    [InlineData("swipe")]
    [InlineData("second thumb")]
    public void A_lost_press_costs_neither_the_blow_under_way_nor_what_he_has_gained(string hand)
    {
        Vector2 floor = new(540, 1400);
        Driver.Open<FixedCanvasManager>();
        Driver.Tap(floor);
        // Half a unit of charge and a blow under way are what the lost press could take from him.
        // Both are set up before the press begins.
        Hero.thisController.AddChargeProgress(0.5f);
        // The setting belongs to the class and not to this game, so it is written in every row,
        // also to switch it off.
        SwipeInputSettings.Enabled = hand is "swipe" or "second thumb";
        Hero.PerformAttackAction(Hero.normalAttack);
        if (hand == "key")
            Driver.KeyDown(Key.D);
        else if (hand == "mouse")
            Driver.Touch(InputEvent.Mouse, floor);
        else
            Driver.Touch(1, hand == "pad" ? Driver.PlaceOf(Driver.Find<VirtualController>().rightButton) : floor);
        if (SwipeInputSettings.Enabled)
            Driver.MoveFinger(1, floor + new Vector2(300, 0));
        Driver.Step();
        // If the press had not counted at all, the check at the end would pass without showing
        // anything.
        Assert.True(Hero.thisController.IsPressed);
        // A second finger ends the swipe while the first is still down. For the other hands
        // everything is lifted at once, as when the window loses its input.
        if (hand == "second thumb")
            Driver.Touch(2, floor);
        else
            Driver.LiftAll();
        Driver.Step();
        Assert.Equal(
            (false, CharacterState.Attacking, 0.5f),
            (Hero.thisController.IsPressed, Hero.CurrentState, Hero.thisController.CurrentTotalChargeProgress)
        );
    }

    /// <summary>
    /// The key pressed last is the first to come up, and the older one follows a single step later.
    /// That is one movement of the hand, so the result is S alone, one cell down.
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

    /// <summary>He has swiped, too, and a second finger ends that.</summary>
    [Fact]
    public void A_lost_press_leaves_the_charge_to_a_key_that_is_still_down()
    {
        Vector2 floor = new(540, 1400);
        Driver.Open<FixedCanvasManager>();
        SwipeInputSettings.Enabled = true;
        Driver.KeyDown(Key.D);
        Driver.Run(0.5f);
        float gained = Hero.thisController.CurrentTotalChargeProgress;
        // The key must have gained some charge by now, or the comparison at the end would hold
        // even for a charge that was lost. The 10 is only a wide upper bound.
        Assert.InRange(gained, 0.01f, 10);
        Driver.Touch(1, floor);
        Driver.MoveFinger(1, floor + new Vector2(0, 300));
        Driver.Step();
        // The second finger breaks off the swipe of the first. D has been down all the time, so
        // the charge must go on from what it had and not start again.
        Driver.Touch(2, floor);
        Driver.Step();
        Assert.True(Hero.thisController.isCharging);
        Assert.InRange(Hero.thisController.CurrentTotalChargeProgress, gained, 10);
    }

    /// <summary>Where he can't charge, a tap may last for as long as the player likes.</summary>
    [Fact]
    public void A_key_that_has_counted_again_steps_no_more_though_another_replaces_it()
    {
        Vector2Int from = Cell;
        // With the skill forbidden, D can stay down for 0.76 seconds in all without turning into a
        // charge.
        KarmaManager.Instance.RegisterActiveSkillUseBlock();
        Driver.KeyDown(Key.D);
        Driver.Run(0.1f);
        // S goes down and up while D is held, which gives the first step down and makes D the key
        // that counts again.
        Driver.Press(Key.S, 0.06f);
        Driver.Run(0.5f);
        // S replaces D a second time. A fresh D that was down for 0.1 seconds would give its step
        // here, but this one has been covered before, so only S adds a step: two down, none to the
        // right.
        Driver.KeyDown(Key.S);
        Driver.Run(0.1f);
        Driver.KeyUp(Key.D);
        Driver.Run(0.05f);
        Driver.KeyUp(Key.S);
        Driver.Run(0.8f);
        Assert.Equal(from - new Vector2Int(0, 2), Cell);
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
        // After 0.1 seconds alone D is a tap of its own, and its step is kept when S comes. After
        // 0.02 the two keys are as good as one press, and only S counts.
        Driver.Run(secondsBetween);
        Driver.KeyDown(Key.S);
        Driver.Run(0.03f);
        Driver.KeyUp(Key.D);
        Driver.Run(0.06f);
        Driver.KeyUp(Key.S);
        // The step itself runs on the slowed clock, so the wait grows as the pace falls, from 0.8
        // seconds to about 5.3.
        Driver.Run(0.8f / pace);
        Assert.Equal(from + new Vector2Int(stepsToTheSide, -1), Cell);
    }

    /// <summary>The second key is one that a lesson doesn't hear.</summary>
    [Fact]
    public void A_key_that_counts_for_nothing_makes_no_second_step_of_the_first()
    {
        Vector2Int from = Cell;
        // S is pressed and let go while only the right is allowed. It may neither step itself nor
        // make the release of D count twice, so he ends one cell to the right.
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

    /// <summary>A lesson takes a step for him, and the player has pressed the same key meanwhile.</summary>
    [Fact]
    public void Whoever_presses_for_the_player_ends_his_own_press()
    {
        PlayerController steering = Hero.thisController;
        steering.VirtualMoveStart(Direction.Right);
        Driver.KeyDown(Key.D);
        Driver.Step();
        // The lesson's cancel names the same direction as the key that the player holds. It ends
        // only the lesson's part, and the press lasts until the player's own key comes up.
        steering.VirtualMoveCancel(Direction.Right);
        Assert.True(steering.IsPressed);
        Driver.KeyUp(Key.D);
        Driver.Run(1);
        Assert.Equal((false, CharacterState.Idle), (steering.IsPressed, Hero.CurrentState));
    }

    /// <summary>
    /// The key press and the order to use a cell both come during the lock. They are dropped and
    /// not kept for later, so unlocking him sets nothing off.
    /// </summary>
    [Fact]
    public void What_is_asked_of_a_locked_hero_does_not_happen_afterwards_either()
    {
        Vector2Int from = Cell;
        Hero.thisController.Lock(this);
        Driver.Press(Key.D);
        Hero.thisController.Use(Driver[4, 6]);
        Hero.thisController.Unlock(this);
        Driver.Run(0.5f);
        Assert.Equal(from, Cell);
    }

    /// <summary>A boss is introduced, and the player waits for him with the key down.</summary>
    [Theory]
    [InlineData(true)]
    [InlineData(false)]
    public void A_key_that_is_still_held_when_play_goes_on_charges_from_then_on(bool wasHeldBefore)
    {
        if (wasHeldBefore)
            Driver.KeyDown(Key.D);
        Driver.Run(0.5f);
        Hero.thisController.Lock(this);
        if (!wasHeldBefore)
            Driver.KeyDown(Key.D);
        Driver.Run(0.5f);
        // Half a second is enough to charge, so the lock must have stopped it, whether the key
        // went down before the lock or during it.
        Assert.Equal(CharacterState.Idle, Hero.CurrentState);
        Hero.thisController.Unlock(this);
        Driver.Run(0.5f);
        // No new key press has come in between: the key that is still down is taken up again when
        // the lock goes.
        Assert.Equal(CharacterState.Casting, Hero.CurrentState);
    }

    [Fact]
    public void What_a_lesson_has_forbidden_is_allowed_again_in_the_next_room()
    {
        Hero.thisController.SetInputRestriction(Direction.Common, null);
        // The start of a room lifts the restriction. D was forbidden by the line before, and now
        // it charges as usual.
        GameManager.Instance.BroadcastRoomStart(new(default, RoomType.Combat, 9, 0, 1));
        Driver.KeyDown(Key.D);
        Driver.Run(0.5f);
        Assert.Equal(CharacterState.Casting, Hero.CurrentState);
    }

    /// <summary>He would charge on through the lesson.</summary>
    [Theory]
    [InlineData(0.1f)]
    [InlineData(0.5f)]
    public void A_lesson_that_forbids_a_way_takes_the_key_that_is_down_already(float secondsBefore)
    {
        Driver.KeyDown(Key.D);
        Driver.Run(secondsBefore);
        // In one row the key is still a tap at this point, in the other he is charging already.
        // Either way the press must end here, though the key stays down.
        Hero.thisController.SetInputRestriction(Direction.Common, null);
        Driver.Run(0.5f);
        Assert.Equal(CharacterState.Idle, Hero.CurrentState);
        // The key comes up before the ban is lifted, so the charge at the end comes from the new
        // press and not from the old one.
        Driver.KeyUp(Key.D);
        Hero.thisController.SetInputRestriction(null, null);
        Driver.KeyDown(Key.D);
        Driver.Run(0.5f);
        Assert.Equal(CharacterState.Casting, Hero.CurrentState);
    }

    /// <summary>Keys and the mouse overlap in any way, while popups and other windows get in between.</summary>
    [Theory]
    [InlineData(1)]
    [InlineData(2)]
    public void Once_all_is_let_go_nothing_is_held_any_more_and_the_next_tap_is_a_step(int seed)
    {
        Driver.Open<FixedCanvasManager>();
        ConfirmPopupUI popup = Popups.Get<GiveUpPopup>();
        PlayerController steering = Hero.thisController;
        var player = new SeededChance(seed);
        // The set and the flag mirror what the driver holds down. They must change together with
        // each call, or a key could go down twice or be left down at the end.
        HashSet<Key> down = [];
        bool isButtonDown = false;
        for (int i = 0; i < 400; i++)
        {
            Key key = player.Pick([Key.A, Key.D, Key.S, Key.W]);
            Vector2 place = Driver.Game.Drawing.Camera.ToCanvas(new(player.Next(0, 9), player.Next(0, 9)));
            // Zero opens or closes the popup, 1 loses all input, 2 locks him briefly, 3 to 8 press
            // or lift the mouse button, and the rest goes to the keys. The guarded cases stand
            // before their plain twins, since the first match wins.
            switch (player.Next(0, 20))
            {
                case 0 when popup.Object.IsActive:
                    popup.GoBack();
                    break;
                case 0:
                    popup.Open(null, null);
                    break;
                case 1:
                    Driver.LiftAll();
                    down.Clear();
                    isButtonDown = false;
                    break;
                case 2:
                    steering.Lock(this);
                    Driver.Run(0.1f);
                    steering.Unlock(this);
                    break;
                case < 9 when isButtonDown:
                    Driver.Lift(InputEvent.Mouse, place);
                    isButtonDown = false;
                    break;
                case < 9:
                    Driver.Touch(InputEvent.Mouse, place);
                    isButtonDown = true;
                    break;
                default:
                    // Add returns false for a key that is down already, so the same key goes down
                    // on one draw and up on the next.
                    if (down.Add(key))
                        Driver.KeyDown(key);
                    else if (down.Remove(key))
                        Driver.KeyUp(key);
                    break;
            }
            // The pauses lie on both sides of the line between a tap and a charge, so presses of
            // either kind get interrupted.
            Driver.Run(player.Between(0, 0.3f));
        }
        if (popup.Object.IsActive)
            popup.GoBack();
        foreach (Key key in down)
            Driver.KeyUp(key);
        if (isButtonDown)
            Driver.Lift(InputEvent.Mouse, new(540, 960));
        // Four seconds let the last walk or action come to its end, so that what is still held now
        // would stay held.
        Driver.Run(4);
        Assert.Equal((false, false, CharacterState.Idle), (steering.IsPressed, steering.isCharging, Hero.CurrentState));
        Vector2Int from = Cell;
        // Column 8 is the last one, and a step to the right would lead off the floor. From there
        // he steps left to 7 instead.
        bool isAtRim = from.x == 8;
        Driver.Press(isAtRim ? Key.A : Key.D, 0.09f);
        Driver.Run(0.5f);
        Assert.Equal(from + new Vector2Int(isAtRim ? -1 : 1, 0), Cell);
    }
}
