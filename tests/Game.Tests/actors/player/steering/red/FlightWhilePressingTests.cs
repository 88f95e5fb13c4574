using System.Numerics;
using Engine;
using Xunit;

public sealed class FlightWhilePressingTests : RedGround
{
    /// <param name="before">How many seconds before the blow the player presses the key.</param>
    /// <param name="key">Null for a click on the cell below the hero.</param>
    [Theory]
    [InlineData(Busy.No, 0.02, Key.S, 0.09f, false)]
    [InlineData(Busy.Striking, 0.05, Key.S, 0.09f, false)]
    [InlineData(Busy.Stepping, 0.05, Key.S, 0.09f, false)]
    [InlineData(Busy.UsingSkill, 0.5, Key.S, 0.09f, false)]
    [InlineData(Busy.UsingSkill, 0.5, null, 0.09f, false)]
    [InlineData(Busy.No, 0.3, Key.S, 0.35f, false)]
    [InlineData(Busy.No, 0.3, Key.S, 0.9f, false)]
    [InlineData(Busy.UsingSkill, 0.3, Key.S, 0.9f, false)]
    [InlineData(Busy.FacingFoeWhoGoes, 0.05, Key.S, 0.09f, false)]
    // She begins to shoot where others charge.
    [InlineData(Busy.No, 0.3, Key.S, 0.35f, false, "archer")]
    // Too late, held to charge, into the same blow, and at the foe.
    [InlineData(Busy.No, -0.02, Key.S, 0.09f, true)]
    [InlineData(Busy.No, 0.45, Key.S, 0.6f, true)]
    [InlineData(Busy.Striking, 0.05, Key.A, 0.09f, true)]
    [InlineData(Busy.No, 0.05, Key.W, 0.09f, true)]
    public void Whoever_has_pressed_in_time_is_not_hit(
        Busy busy,
        double before,
        Key? key,
        float seconds,
        bool isHit,
        string who = "warrior"
    )
    {
        double blow = Fight(null);
        Assert.Equal(isHit, Fight(blow - before) < double.PositiveInfinity);

        // Returns when the hero is hit.
        double Fight(double? pressAt)
        {
            using var ground = GameDriver.Start("ground");
            Player hero = PutBare(ground, who);
            ground.Put<Enemy>("skeleton", 4, 5).Direction = Direction.Down;
            int health = hero.CurrentHp;
            Clock clock = ground.Game.Clock;
            if (pressAt is { } at)
            {
                ground.StepUntil(() => clock.Time >= at - 0.05, maxSeconds: 5);
                Keep(ground, hero, busy);
                ground.StepUntil(() => clock.Time >= at, maxSeconds: 1);
                if (key is { } pressed)
                    ground.KeyDown(pressed);
                else
                    hero.thisController.Use(ground[4, 3]);
                ground.StepUntil(() => hero.CurrentHp < health || clock.Time >= at + seconds, maxSeconds: 1);
                if (key is { } held)
                    ground.KeyUp(held);
            }
            double end = clock.Time + (pressAt is null ? 5 : 0.5);
            while (hero.CurrentHp == health)
            {
                if (clock.Time > end)
                {
                    Assert.Equal(ground[4, 3], hero.ThisGrid);
                    return double.PositiveInfinity;
                }
                ground.Step();
            }
            return clock.Time;
        }
    }

    /// <summary>His own blow still holds him up when the red lands.</summary>
    [Fact]
    public void Of_two_keys_that_both_lead_out_the_newer_one_counts()
    {
        using var ground = GameDriver.Start("ground");
        Player hero = PutBare(ground);
        DangerArea.Show(ground[4, 4], 1);
        ground.Run(0.8f);
        hero.BeginAction(CharacterState.Attacking, 0.6f);
        ground.KeyDown(Key.A);
        ground.Run(0.07f);
        ground.KeyDown(Key.D);
        ground.Run(1);
        Assert.Equal(ground[5, 4], hero.ThisGrid);
    }

    /// <summary>He has held it until the blow landed, and lets it go a moment later.</summary>
    [Fact]
    public void A_slow_press_that_has_led_out_doesnt_fizzle_out()
    {
        using var ground = GameDriver.Start("ground");
        Player hero = PutBare(ground);
        int fizzled = 0;
        hero.FizzledOut += () => fizzled++;
        DangerArea.Show(ground[4, 4], 1);
        ground.Run(0.85f);
        ground.Press(Key.D, 0.4f);
        ground.Run(0.2f);
        Assert.Equal((ground[5, 4], 0), (hero.ThisGrid, fizzled));
    }

    /// <summary>He has held another one all the time, and shoots or charges that way again.</summary>
    [Theory]
    [InlineData("warrior")]
    [InlineData("archer")]
    public void After_a_slow_press_out_of_the_red_he_goes_on_by_the_key_that_is_still_down(string who)
    {
        using var ground = GameDriver.Start("ground");
        Player hero = PutBare(ground, who);
        ground.KeyDown(Key.D);
        ground.Run(0.5f);
        DangerArea.Show(ground[4, 4], 1);
        ground.Run(0.93f);
        ground.Press(Key.S, 0.4f);
        ground.Run(1);
        Assert.Equal(
            (ground[4, 3], Direction.Right, true),
            (hero.ThisGrid, hero.Direction, hero.thisController.isCharging)
        );
    }

    /// <summary>Only the first key leads out, and as the blow lands both are down.</summary>
    [Fact]
    public void Whoever_has_pressed_another_key_before_the_first_was_up_is_not_hit()
    {
        using var ground = GameDriver.Start("ground");
        Player hero = PutBare(ground);
        ground.Put<Enemy>("skeleton", 4, 5).Direction = Direction.Down;
        ground.StepUntil(() => Red.LiesOn(ground[4, 4]), maxSeconds: 5);
        int health = hero.CurrentHp;
        double red = ground.Game.Clock.Time;
        ground.StepUntil(() => hero.CurrentHp < health, maxSeconds: 2);
        double blow = ground.Game.Clock.Time - red;
        ground.StepUntil(() => Red.LiesOn(ground[4, 4]), maxSeconds: 5);
        health = hero.CurrentHp;
        ground.Run((float)blow - 0.15f);
        ground.KeyDown(Key.S);
        ground.Run(0.08f);
        ground.KeyDown(Key.A);
        ground.Run(0.12f);
        ground.KeyUp(Key.S);
        ground.KeyUp(Key.A);
        ground.Run(0.5f);
        Assert.Equal(health, hero.CurrentHp);
    }

    /// <summary>A curse forbids his skill, so the key may become a step however long he holds it.</summary>
    [Fact]
    public void Whoever_waits_for_a_blow_with_the_key_down_is_hit()
    {
        using var ground = GameDriver.Start("ground");
        Player hero = PutBare(ground);
        KarmaManager.Instance.RegisterActiveSkillUseBlock();
        ground.Put<Enemy>("skeleton", 4, 5).Direction = Direction.Down;
        int health = hero.CurrentHp;
        ground.KeyDown(Key.S);
        ground.StepUntil(() => Red.LiesOn(ground[4, 4]), maxSeconds: 5);
        ground.StepUntil(() => !Red.LiesOn(ground[4, 4]), maxSeconds: 2);
        ground.Run(0.3f);
        Assert.True(hero.CurrentHp < health);
    }

    /// <summary>His finger never comes to rest, so he charges nothing either.</summary>
    [Fact]
    public void Whoever_waits_for_a_blow_with_a_finger_that_moves_is_hit()
    {
        using var ground = GameDriver.Start("ground");
        Player hero = PutBare(ground);
        ground.Open<FixedCanvasManager>();
        SwipeInputSettings.Enabled = true;
        ground.Put<Enemy>("skeleton", 4, 5).Direction = Direction.Down;
        int health = hero.CurrentHp;
        Vector2 start = new(540, 1400);
        ground.Touch(1, start);
        for (int moves = 0; hero.CurrentHp == health && moves < 40; moves++)
        {
            ground.MoveFinger(1, start - new Vector2(0, moves % 2 == 0 ? 300 : 350));
            ground.Run(0.1f);
        }
        Assert.True(hero.CurrentHp < health);
    }

    /// <summary>He has nothing to flee from any more.</summary>
    [Fact]
    public void Whoever_charges_when_his_foe_falls_stays_where_he_is()
    {
        using var ground = GameDriver.Start("ground");
        Player hero = ground.Put<Player>("warrior", 4, 4);
        Enemy foe = ground.Put<Enemy>("skeleton", 4, 5);
        ground.StepUntil(() => Red.LiesOn(ground[4, 4]), maxSeconds: 5);
        ground.Run(0.4f);
        ground.KeyDown(Key.S);
        ground.Run(0.25f);
        foe.HealthSystem.ForceKill();
        ground.Run(0.3f);
        Assert.Equal((ground[4, 4], CharacterState.Casting), (hero.ThisGrid, hero.CurrentState));
    }

    /// <summary>He has to let go of that key before he can press another one.</summary>
    [Fact]
    public void Whoever_charges_is_warned_for_longer()
    {
        Assert.InRange(Warned(charges: true) - Warned(charges: false), 0.19, 0.21);

        static double Warned(bool charges)
        {
            using var ground = GameDriver.Start("ground");
            Player hero = PutBare(ground);
            ground.Put<Enemy>("ghoul", 4, 6);
            if (charges)
                ground.KeyDown(Key.D);
            int health = hero.CurrentHp;
            ground.StepUntil(() => Red.LiesOn(ground[4, 4]), maxSeconds: 5);
            double seen = ground.Game.Clock.Time;
            ground.StepUntil(() => hero.CurrentHp < health, maxSeconds: 2);
            return ground.Game.Clock.Time - seen;
        }
    }

    /// <summary>
    /// The blow comes down while the button is still held on a free cell, into which the foe beside him reaches.
    /// </summary>
    [Fact]
    public void A_slow_click_out_of_the_red_counts_also_on_a_face()
    {
        using var ground = GameDriver.Start("ground");
        Player hero = PutBare(ground, "mage");
        ground.Open<FixedCanvasManager>();
        ground.Put<Enemy>("skeleton", 4, 5).Direction = Direction.Down;
        ground.Put<Enemy>("sparring-foe", 5, 4).ChildTransform.LocalScale *= 3;
        ground.StepUntil(() => Red.LiesOn(ground[4, 4]), maxSeconds: 5);
        double since = ground.Game.Clock.Time;
        ground.StepUntil(() => !Red.LiesOn(ground[4, 4]), maxSeconds: 2);
        float warned = (float)(ground.Game.Clock.Time - since);
        ground.StepUntil(() => Red.LiesOn(ground[4, 4]), maxSeconds: 5);
        int health = hero.CurrentHp;
        ground.Run(warned - 0.28f);
        Vector2 place = PlaceOf(ground, 4.3f, 3.3f);
        ground.Tap(place, 0.34f, InputEvent.Mouse);
        ground.Run(0.5f);
        Assert.Equal((ground[4, 3], health), (hero.ThisGrid, hero.CurrentHp));
    }

    /// <summary>The button is still held, and she has begun to charge by it.</summary>
    [Fact]
    public void A_long_click_past_more_red_sends_the_hero_off_as_soon_as_the_blow_comes_down()
    {
        using var ground = GameDriver.Start("ground");
        Player hero = PutBare(ground, "mage");
        ground.Open<FixedCanvasManager>();
        SceneObject red = DangerArea.Show(ground[4, 4], 0.8f);
        DangerArea.Show(ground[4, 3], 3);
        ground.Run(0.5f);
        ground.Touch(InputEvent.Mouse, PlaceOf(ground, 5, 3));
        ground.StepUntil(() => hero.thisController.isCharging, maxSeconds: 0.25f);
        ground.StepUntil(() => !red.IsActive, maxSeconds: 0.15f);
        ground.StepUntil(() => hero.ThisGrid == ground[5, 3], maxSeconds: 0.7f);
    }

    /// <summary>
    /// The blow comes down while the button is held, and two cells beside him lead nearer to the click.
    /// </summary>
    /// <param name="cover">What lies on one of them; null for red that comes after the click.</param>
    [Theory]
    [InlineData("lava", 4, 3, 5, 4)]
    [InlineData("lava", 5, 4, 4, 3)]
    [InlineData("golden-elevator", 4, 3, 5, 4)]
    [InlineData(null, 4, 3, 5, 4)]
    [InlineData(null, 5, 4, 4, 3)]
    public void A_click_far_away_never_sends_the_hero_onto_a_trap_into_other_red_or_out_of_the_room(
        string? cover,
        int x,
        int y,
        int column,
        int row
    )
    {
        using var ground = GameDriver.Start("ground");
        Player hero = PutBare(ground);
        ground.Open<FixedCanvasManager>();
        if (cover is not null)
            ground.Put<GridCover>(cover, x, y);
        DangerArea.Show(ground[4, 4], 0.8f);
        ground.Run(0.7f);
        ground.Touch(InputEvent.Mouse, PlaceOf(ground, 7, 1));
        if (cover is null)
            DangerArea.Show(ground[x, y], 3);
        ground.Run(0.3f);
        Assert.Equal(ground[column, row], hero.ThisGrid);
    }

    /// <summary>
    /// The blow comes down while the button is held on a chest, on a foe or on the floor. He steps aside at once, and
    /// that is only a part of what a click means.
    /// </summary>
    [Theory]
    [InlineData("ground", 0.09f, 1)]
    [InlineData("foe", 0.09f, 2)]
    [InlineData("ground", 0.3f, 1)]
    // By then he charges.
    [InlineData("ground", 0.6f, 4)]
    [InlineData("foe", 0.6f, 4)]
    public void A_click_further_away_still_counts_once_he_has_fled_by_it(string clicked, float seconds, int row)
    {
        using var ground = GameDriver.Start("ground");
        Player hero = PutBare(ground, y: 5);
        ground.Open<FixedCanvasManager>();
        if (clicked == "foe")
            ground.Put<Enemy>("sparring-foe", 4, 1);
        SceneObject red = DangerArea.Show(hero.ThisGrid, 0.8f);
        ground.Run(0.75f);
        Vector2 place = PlaceOf(ground, 4, 1);
        ground.Touch(InputEvent.Mouse, place);
        ground.Run(seconds);
        Assert.Equal((false, ground[4, 4]), (red.IsActive, hero.ThisGrid));
        ground.Lift(InputEvent.Mouse, place);
        ground.Run(2);
        Assert.Equal(ground[4, row], hero.ThisGrid);
    }

    /// <summary>He has pressed on a foe, sees the danger, and points away from it before the button is up.</summary>
    [Fact]
    public void A_press_that_has_turned_the_hero_lets_him_flee_where_he_looks_by_then()
    {
        using var ground = GameDriver.Start("ground");
        Player hero = PutBare(ground);
        ground.Open<FixedCanvasManager>();
        ground.Put<Enemy>("sparring-foe", 5, 4);
        DangerArea.Show(ground[4, 4], 0.8f);
        ground.Run(0.5f);
        ground.Touch(InputEvent.Mouse, PlaceOf(ground, 5, 4));
        ground.StepUntil(() => hero.thisController.isCharging, maxSeconds: 0.25f);
        ground.MoveFinger(InputEvent.Mouse, PlaceOf(ground, 3, 4));
        ground.Run(0.15f);
        Assert.Equal(ground[3, 4], hero.ThisGrid);
    }

    /// <summary>
    /// Bosses follow up a blow: just as it lands, the cells around it turn red, to which people flee. He still holds
    /// the key or the button, or a skill holds him up.
    /// </summary>
    [Theory]
    [InlineData(0.05, Busy.No)]
    [InlineData(0.3, Busy.UsingSkill)]
    [InlineData(0.05, Busy.No, true)]
    public void Red_that_comes_after_the_press_takes_no_flight_back(double before, Busy busy, bool isFarClick = false)
    {
        double blow = Fight(double.PositiveInfinity);
        Assert.InRange(blow, 0, 10);
        Assert.Equal(double.PositiveInfinity, Fight(blow - before));

        double Fight(double pressAt)
        {
            using var ground = GameDriver.Start("ground");
            Player hero = PutBare(ground);
            ground.Open<FixedCanvasManager>();
            ground.Put<Enemy>("skeleton", 4, 5).Direction = Direction.Down;
            int health = hero.CurrentHp;
            Clock clock = ground.Game.Clock;
            ground.StepUntil(() => hero.CurrentHp < health || clock.Time >= pressAt, maxSeconds: 10);
            if (hero.CurrentHp < health)
                return clock.Time;
            Keep(ground, hero, busy);
            if (isFarClick)
                ground.Touch(InputEvent.Mouse, PlaceOf(ground, 4, 1));
            else
                ground.KeyDown(Key.S);
            ground.StepUntil(() => !Red.LiesOn(ground[4, 4]) || clock.Time >= pressAt + 0.09, maxSeconds: 1);
            if (Red.LiesOn(ground[4, 4]))
                ground.KeyUp(Key.S);
            ground.StepUntil(() => !Red.LiesOn(ground[4, 4]), maxSeconds: 1);
            DangerArea.Show(ground[4, 3], 0.8f);
            ground.Run(0.3f);
            return hero.CurrentHp < health ? clock.Time : double.PositiveInfinity;
        }
    }

    /// <summary>He stands on the last cell that the shot reaches, and steps back. It only just touches him.</summary>
    [Theory]
    [InlineData(Key.D, false)]
    [InlineData(null, true)]
    public void Whoever_steps_back_from_the_end_of_a_shot_is_not_hit(Key? key, bool isHit)
    {
        using GameDriver ground = GameDriver.Start("ground").LayFloor(12, 9);
        Enemy foe = ground.Put<Enemy>("fox-fire", 1, 4);
        foe.aiMachine.OnDisableAI();
        foe.Direction = Direction.Right;
        Player hero = PutBare(ground);
        hero.TeleportToGrid(ground[7, 4]);
        int before = hero.CurrentHp;
        ground.StepUntil(() => foe.PerformAttackAction(foe.attacks[0]), maxSeconds: 10);
        ground.Run(1.4f);
        Assert.Equal((true, false), (Red.LiesOn(ground[7, 4]), Red.LiesOn(ground[8, 4])));
        if (key is { } back)
            ground.Press(back, 0.1f);
        ground.Run(0.5f);
        Assert.Equal(isHit, hero.CurrentHp < before);
    }
}
