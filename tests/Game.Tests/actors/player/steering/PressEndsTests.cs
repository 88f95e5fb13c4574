using Engine;
using Xunit;

public sealed class PressEndsTests : MouseGround
{
    public enum Place
    {
        /// <summary>No foe is left.</summary>
        Calm,
        Fight,

        /// <summary>In a fight, too, and something is about to land on the hero.</summary>
        Red,

        /// <summary>The same, but the player presses too early to have seen it.</summary>
        NewRed,
    }

    public enum End
    {
        Step,
        Skill,

        /// <summary>The player sees and hears that it was let go too early.</summary>
        Fizzle,

        /// <summary>An archer only stops shooting.</summary>
        Nothing,
    }

    /// <summary>The press leads up. The other key leads to the right, and stays down.</summary>
    /// <param name="seconds">How long the press is.</param>
    /// <param name="otherSeconds">For how long another key is down before it; 0 for none.</param>
    [Theory]
    [InlineData("warrior", "key", Place.Fight, 0.05f, 0, End.Step)]
    [InlineData("warrior", "key", Place.Fight, 0.19f, 0, End.Step)]
    [InlineData("warrior", "key", Place.Fight, 0.25f, 0, End.Fizzle)]
    [InlineData("warrior", "key", Place.Fight, 0.7f, 0, End.Fizzle)]
    [InlineData("warrior", "key", Place.Fight, 0.9f, 0, End.Skill)]
    [InlineData("warrior", "key", Place.Fight, 0.09f, 0.3f, End.Step)]
    [InlineData("warrior", "key", Place.Fight, 0.25f, 0.3f, End.Fizzle)]
    [InlineData("warrior", "key", Place.Fight, 0.09f, 0.9f, End.Skill)]
    [InlineData("warrior", "key", Place.Fight, 0.9f, 0.3f, End.Skill)]
    [InlineData("warrior", "key", Place.Calm, 0.3f, 0, End.Step)]
    [InlineData("warrior", "key", Place.Calm, 0.5f, 0, End.Fizzle)]
    [InlineData("warrior", "key", Place.Calm, 0.9f, 0, End.Skill)]
    [InlineData("warrior", "key", Place.Calm, 0.09f, 0.9f, End.Step)]
    [InlineData("warrior", "key", Place.Red, 0.3f, 0, End.Step)]
    [InlineData("warrior", "key", Place.Red, 0.4f, 0, End.Step)]
    [InlineData("warrior", "key", Place.Red, 0.5f, 0, End.Fizzle)]
    [InlineData("warrior", "key", Place.Red, 0.09f, 0.9f, End.Step)]
    [InlineData("warrior", "key", Place.NewRed, 0.3f, 0, End.Step)]
    [InlineData("warrior", "key", Place.NewRed, 0.09f, 0.9f, End.Skill)]
    [InlineData("warrior", "mouse", Place.Fight, 0.09f, 0, End.Step)]
    [InlineData("warrior", "mouse", Place.Fight, 0.3f, 0, End.Step)]
    [InlineData("warrior", "mouse", Place.Fight, 0.5f, 0, End.Fizzle)]
    [InlineData("warrior", "mouse", Place.Fight, 0.9f, 0, End.Skill)]
    [InlineData("warrior", "mouse", Place.Fight, 0.09f, 0.3f, End.Step)]
    [InlineData("warrior", "mouse", Place.Fight, 0.09f, 0.9f, End.Skill)]
    [InlineData("warrior", "mouse", Place.Calm, 0.5f, 0, End.Step)]
    [InlineData("warrior", "mouse", Place.Calm, 0.9f, 0, End.Skill)]
    [InlineData("warrior", "mouse", Place.Red, 0.9f, 0, End.Step)]
    // He has no soul yet, and each skill costs one.
    [InlineData("dudi", "key", Place.Fight, 0.3f, 0, End.Step)]
    [InlineData("dudi", "key", Place.Fight, 0.09f, 1.2f, End.Step)]
    [InlineData("dudi", "mouse", Place.Calm, 0.5f, 0, End.Step)]
    [InlineData("archer", "key", Place.Fight, 0.09f, 0, End.Step)]
    [InlineData("archer", "key", Place.Fight, 0.3f, 0, End.Nothing)]
    [InlineData("archer", "key", Place.Fight, 0.09f, 0.8f, End.Step)]
    [InlineData("archer", "key", Place.Fight, 0.3f, 0.8f, End.Nothing)]
    [InlineData("archer", "key", Place.Red, 0.35f, 0, End.Step)]
    [InlineData("archer", "key", Place.Red, 0.09f, 0.8f, End.Step)]
    [InlineData("archer", "mouse", Place.Fight, 0.3f, 0, End.Nothing)]
    [InlineData("archer", "mouse", Place.Fight, 0.09f, 0.8f, End.Step)]
    public void What_comes_of_a_press(string name, string by, Place place, float seconds, float otherSeconds, End end)
    {
        Player hero = name == "warrior" ? Hero : PutInstead(name);
        RoomController room = Driver.MakeRoom(RoomType.Combat);
        if (place != Place.Calm)
            room.RegisterSpawnedEnemy(Stand(8, 8), countTowardsClear: true);
        Driver.Find<GameManager>().EnterRoom(room);
        Vector2Int from = hero.ThisGrid.pos;
        int fizzled = 0;
        hero.FizzledOut += () => fizzled++;

        if (otherSeconds > 0)
            Driver.KeyDown(Key.D);
        Driver.Run(otherSeconds);
        if (place is Place.Red or Place.NewRed)
            DangerArea.Show(hero.ThisGrid, 4);
        if (place == Place.Red)
            Driver.LetPlayerSee();
        if (by == "key")
            Driver.Press(Key.W, seconds);
        else
            Driver.Tap(PlaceOf(from.x, from.y + 1), seconds, InputEvent.Mouse);

        // A shot that has begun can only be cut short once it has lasted as long as a step.
        Driver.Run(0.23f);
        Vector2Int soon = hero.ThisGrid.pos - from;
        Driver.Run(0.6f);
        Vector2Int moved = hero.ThisGrid.pos - from;
        Vector2Int step = new(0, 1),
            dash = otherSeconds > 0 ? new(3, 0) : new(0, 3);
        Assert.Equal(
            end,
            moved == dash ? End.Skill
                : fizzled > 0 ? End.Fizzle
                : moved == step && soon == step ? End.Step
                : End.Nothing
        );
        Assert.Equal(end is End.Step or End.Skill, moved != default);
    }

    /// <summary>She steps aside from her own line of fire, and has never let go of what she held first.</summary>
    [Theory]
    [InlineData("key", "key")]
    [InlineData("mouse", "key")]
    [InlineData("key", "mouse")]
    public void After_a_step_aside_an_archer_shoots_on(string held, string aside)
    {
        Player archer = PutInstead("archer");
        if (held == "key")
            Driver.KeyDown(Key.D);
        else
            Driver.Touch(InputEvent.Mouse, PlaceOf(7, 2));
        Driver.Run(0.8f);
        if (aside == "key")
            Driver.Press(Key.W, 0.09f);
        else
            Click(4, 3, 0);
        Driver.Run(0.8f);
        Assert.Equal(
            (new Vector2Int(4, 3), Direction.Right, true),
            (archer.ThisGrid.pos, archer.Direction, archer.IsHoldChannelActive)
        );
    }

    /// <summary>He has pressed the next key before the first was up. In a fight the first one has charged.</summary>
    [Theory]
    [InlineData(false, 5)]
    [InlineData(true, 4)]
    public void Of_two_keys_that_overlap_each_that_is_a_tap_is_a_step(bool isFight, int column)
    {
        if (!isFight)
            Driver.Find<GameManager>().EnterRoom(Driver.MakeRoom(RoomType.Combat));
        Driver.KeyDown(Key.D);
        Driver.Run(0.25f);
        Driver.KeyDown(Key.S);
        Driver.Run(0.05f);
        Driver.KeyUp(Key.D);
        Driver.Run(0.05f);
        Driver.KeyUp(Key.S);
        Driver.Run(0.8f);
        Assert.Equal(new Vector2Int(column, 3), Cell);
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
        Driver.StepUntil(() => Hero.Object.Position.X >= 4.5f, maxSeconds: 0.055f);
    }

    /// <summary>He steps by a key while the button of the mouse is down, and lets that go right after it.</summary>
    [Fact]
    public void A_press_during_which_he_has_stepped_doesnt_fizzle_out()
    {
        int fizzled = 0;
        Hero.FizzledOut += () => fizzled++;
        Driver.Touch(InputEvent.Mouse, PlaceOf(7, 4));
        Driver.Run(0.4f);
        Driver.Press(Key.W, 0.09f);
        Driver.Run(0.02f);
        Driver.Lift(InputEvent.Mouse, PlaceOf(7, 4));
        Driver.Run(0.2f);
        Assert.Equal(0, fizzled);
    }

    /// <summary>Both leave together, and only the newer one counts.</summary>
    [Fact]
    public void A_full_charge_isnt_lost_to_the_button_that_is_let_go_with_the_key()
    {
        Enemy foe = Stand(4, 6);
        int health = foe.CurrentHp;
        Driver.Touch(InputEvent.Mouse, PlaceOf(4, 6));
        Driver.Run(0.9f);
        Driver.KeyDown(Key.W);
        Driver.Run(0.5f);
        Driver.KeyUp(Key.W);
        Driver.Lift(InputEvent.Mouse, PlaceOf(4, 6));
        Driver.Run(0.8f);
        Assert.True(foe.CurrentHp < health);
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
        Driver.Run(0.27f);
        Driver.Press(Key.D, 0.09f);
        Driver.KeyUp(Key.W);
        Driver.Run(0.1f);
        Assert.Equal(new Vector2Int(5, 4), Cell);
    }

    /// <summary>He holds the key for the next skill already, and sees that he has to get away first.</summary>
    [Theory]
    [InlineData(0.22f)]
    [InlineData(1)]
    public void A_tap_during_a_skill_counts_whatever_key_is_still_held(float heldOn)
    {
        Driver.Press(Key.D, 0.9f);
        Driver.StepUntil(() => Hero.CurrentState == CharacterState.Attacking, maxSeconds: 0.5f);
        Driver.KeyDown(Key.D);
        Driver.Run(0.1f);
        Driver.Press(Key.S, 0.09f);
        int row = Cell.y;
        Driver.Run(heldOn);
        Driver.KeyUp(Key.D);
        Driver.Run(0.6f);
        Assert.Equal(row - 1, Cell.y);
    }

    [Fact]
    public void Under_a_curse_that_forbids_the_skill_a_long_press_steps_and_the_curse_shows_itself()
    {
        KarmaManager karma = KarmaManager.Instance;
        bool isShown = false;
        karma.RegisterActiveSkillUseBlock();
        karma.OnActiveSkillRefused += _ => isShown = true;
        Driver.Press(Key.D, 0.6f);
        Driver.Run(0.5f);
        Assert.Equal((true, new Vector2Int(5, 4)), (isShown, Cell));
    }

    /// <summary>Nobody can charge, so a single press may last as long as it likes and still be a step.</summary>
    [Fact]
    public void A_key_that_was_held_long_before_the_red_doesnt_keep_him_there()
    {
        KarmaManager.Instance.RegisterActiveSkillUseBlock();
        Driver.KeyDown(Key.D);
        Driver.Run(0.5f);
        foreach ((int x, int y) in new[] { (4, 4), (5, 4), (6, 4), (5, 3), (5, 5) })
            DangerArea.Show(Driver[x, y], 1);
        Driver.LetPlayerSee();
        Driver.KeyDown(Key.S);
        Driver.Run(0.06f);
        Driver.KeyUp(Key.D);
        Driver.Run(0.03f);
        Driver.KeyUp(Key.S);
        Driver.Run(0.5f);
        Assert.Equal(new Vector2Int(4, 3), Cell);
    }
}
