using System.Numerics;
using Audio.SFX;
using Engine;
using Xunit;

public sealed class StepsOutTests : RedGround
{
    /// <summary>
    /// He decides to step aside during a skill, and presses on the foe before it is over: for a blow, or to charge. A
    /// click still means that foe afterwards.
    /// </summary>
    /// <param name="seconds">For how long he presses on the foe.</param>
    [Theory]
    [InlineData(0.09f, false)]
    [InlineData(0.09f, true)]
    [InlineData(0.25f, false)]
    [InlineData(0.25f, true)]
    // Too long for a tap, and over before the hero can charge.
    [InlineData(0.44f, false)]
    [InlineData(2, false)]
    [InlineData(2, true)]
    public void A_step_out_of_the_red_comes_before_what_was_pressed_later(float seconds, bool byMouse)
    {
        using var ground = GameDriver.Start("ground");
        Player hero = PutBare(ground, "mage");
        ground.Open<FixedCanvasManager>();
        ground.Put<Enemy>("skeleton", 4, 5).Direction = Direction.Down;
        ground.StepUntil(() => Red.LiesOn(ground[4, 4]), maxSeconds: 5);
        int health = hero.CurrentHp;
        ground.LetPlayerSee();
        Keep(ground, hero, Busy.UsingSkill);
        Press(Key.S, 3, 0.09f);
        ground.Run(0.05f);
        Press(Key.W, 5, seconds);
        ground.StepUntil(() => hero.ThisGrid == ground[4, 3], maxSeconds: 1);
        ground.StepUntil(() => !Red.LiesOn(ground[4, 4]), maxSeconds: 1);
        ground.Run(0.3f);
        Assert.Equal((health, seconds > 1), (hero.CurrentHp, hero.thisController.isCharging));
        if (byMouse && seconds < 1)
            ground.StepUntil(() => hero.CurrentState == CharacterState.Attacking, maxSeconds: 1);

        // Ends by itself only if that is before the blow.
        void Press(Key key, int y, float seconds)
        {
            Vector2 place = PlaceOf(ground, 4, y);
            if (byMouse)
                ground.Touch(InputEvent.Mouse, place);
            else
                ground.KeyDown(key);
            if (seconds > 1)
                return;
            ground.Run(seconds);
            if (byMouse)
                ground.Lift(InputEvent.Mouse, place);
            else
                ground.KeyUp(key);
        }
    }

    /// <summary>Two steps lead out, and he is busy. A third press goes on that way, or deeper into the red.</summary>
    [Theory]
    [InlineData(Key.D, false)]
    [InlineData(Key.W, true)]
    public void Only_a_press_that_would_keep_him_in_the_red_is_refused(Key third, bool isRefused)
    {
        using var ground = GameDriver.Start("ground");
        Player hero = PutBare(ground);
        foreach ((int x, int y) in new[] { (4, 4), (5, 4), (4, 5) })
            DangerArea.Show(ground[x, y], 3);
        ground.LetPlayerSee();
        hero.BeginAction(CharacterState.Attacking, 0.6f);
        foreach (Key key in new[] { Key.D, Key.D, third })
        {
            ground.Press(key, 0.05f);
            ground.Run(0.02f);
        }
        Assert.Equal(isRefused, ground.NewestSound == nameof(SfxId.UI_Cancel));
        ground.Run(1);
        Assert.Equal(ground[6, 4], hero.ThisGrid);
    }

    /// <summary>That step only leads through more of the red, and the key would have led out of it.</summary>
    [Fact]
    public void A_key_that_is_held_charges_once_the_step_before_it_is_done()
    {
        using var ground = GameDriver.Start("ground");
        Player hero = PutBare(ground);
        DangerArea.Show(ground[4, 4], 5);
        DangerArea.Show(ground[3, 4], 5);
        ground.LetPlayerSee();
        Keep(ground, hero, Busy.UsingSkill);
        ground.Press(Key.A, 0.09f);
        ground.KeyDown(Key.S);
        ground.Run(0.8f);
        Assert.Equal((ground[3, 4], true), (hero.ThisGrid, hero.thisController.isCharging));
    }

    /// <summary>
    /// At a wall, below a boss three cells wide whose cross covers the hero's row and column. The third key may still
    /// meet the boss, who looks narrower than he is.
    /// </summary>
    /// <param name="who">The mage is charging when she sees the red, and her skill holds her up.</param>
    /// <param name="keys">"!" is a click on the boss.</param>
    [Theory]
    [InlineData("warrior", "AAW", false)]
    [InlineData("warrior", "AWW", false)]
    [InlineData("warrior", "AW", false)]
    [InlineData("mage", "AAW", false)]
    [InlineData("mage", "AWW", false)]
    [InlineData("warrior", "", true)]
    [InlineData("warrior", "A", true)]
    [InlineData("warrior", "A!", true)]
    [InlineData("warrior", "WWW", true)]
    [InlineData("mage", "AA", true)]
    public void A_way_of_several_steps_leads_out_of_the_red(string who, string keys, bool isHit)
    {
        using var ground = GameDriver.Start("ground");
        Player hero = PutBare(ground, who, y: 0);
        var lich = ground.Put<EnemyLich>("lich", 4, 1);
        AttackData cross = lich.patternAttacks.Single(attack => attack.Name == "lich-cross");
        lich.BeginAction(CharacterState.Attacking, 1);
        if (who == "mage")
            ground.KeyDown(Key.W);
        ground.StepUntil(() => lich.PerformAttackAction(cross), maxSeconds: 2);
        int health = hero.CurrentHp;
        ground.LetPlayerSee();
        ground.KeyUp(Key.W);
        foreach (char key in keys)
        {
            if (key == '!')
                hero.thisController.Hunt(lich);
            else
                ground.Press(Enum.Parse<Key>(key.ToString()), 0.09f);
            ground.Run(0.21f);
        }
        ground.StepUntil(() => !Red.LiesOn(ground[4, 0]), maxSeconds: 2);
        ground.Run(0.3f);
        Assert.Equal(isHit, hero.CurrentHp < health);
    }

    /// <summary>
    /// He stands where a cross of red meets. A skill holds him up, so the player presses the same key until he sets
    /// out.
    /// </summary>
    /// <param name="lastRed">The row in which the arm below him ends.</param>
    [Theory]
    [InlineData(0, 3, false)]
    [InlineData(2, 1, false)]
    [InlineData(0, 1, true)]
    public void Pressing_until_he_sets_out_leads_no_further_than_to_where_he_can_step_aside(
        int lastRed,
        int row,
        bool isLavaBeside
    )
    {
        using var ground = GameDriver.Start("ground");
        Player hero = PutBare(ground);
        for (int at = 0; isLavaBeside && at < 4; at++)
        {
            ground.Put<TrapLava>("lava", 3, at);
            ground.Put<TrapLava>("lava", 5, at);
        }
        for (int at = 0; at <= 8; at++)
        {
            DangerArea.Show(ground[at, 4], 5);
            if (at != 4 && at >= lastRed)
                DangerArea.Show(ground[4, at], 5);
        }
        ground.LetPlayerSee();
        Keep(ground, hero, Busy.UsingSkill);
        for (int press = 0; press < 3; press++)
        {
            ground.Press(Key.S, 0.09f);
            ground.Run(0.05f);
        }
        ground.Run(1);
        Assert.Equal(ground[4, row], hero.ThisGrid);
    }

    /// <summary>A quick blow has just been announced beside him, and a slow one where he stands.</summary>
    [Theory]
    [InlineData(0.1f)]
    [InlineData(0.4f)]
    public void Two_quick_presses_lead_out_through_red_that_has_just_appeared(float since)
    {
        using var ground = GameDriver.Start("ground");
        Player hero = PutBare(ground);
        Enemy foe = ground.Put<Enemy>("panic", 5, 5);
        foe.SetAIEnabled(false);
        foe.Direction = Direction.Left;
        ground.Run(2);
        DangerArea.Show(ground[4, 4], 3);
        ground.Run(0.6f);
        int health = hero.CurrentHp;
        foe.PerformAttackAction(foe.attacks[0]);
        ground.StepUntil(() => Red.LiesOn(ground[4, 5]), maxSeconds: 1);
        ground.Run(since);
        for (int presses = 0; presses < 2; presses++)
        {
            ground.Press(Key.W, 0.08f);
            ground.Run(0.05f);
        }
        ground.StepUntil(() => !Red.LiesOn(ground[4, 5]), maxSeconds: 3);
        ground.Run(0.3f);
        Assert.Equal((ground[4, 6], health), (hero.ThisGrid, hero.CurrentHp));
    }

    /// <summary>The next foe has come to where the last one fell, and each blow at it is meant.</summary>
    [Fact]
    public void After_blows_at_one_cell_a_step_leads_into_red_that_he_has_seen()
    {
        using var ground = GameDriver.Start("ground");
        Player hero = PutBare(ground);
        Enemy foe = ground.Put<Enemy>("sparring-foe", 5, 4),
            next = ground.Put<Enemy>("sparring-foe", 6, 4);
        DangerArea.Show(ground[3, 4], 5);
        ground.Run(1);
        ground.Press(Key.D, 0.08f);
        ground.Run(0.32f);
        foe.HealthSystem.ForceKill();
        next.PerformMoveAction(ground[5, 4]);
        for (int blows = 0; blows < 2; blows++)
        {
            ground.Press(Key.D, 0.08f);
            ground.Run(0.32f);
        }
        ground.Run(0.05f);
        ground.Press(Key.A, 0.08f);
        ground.Run(0.4f);
        Assert.Equal(ground[3, 4], hero.ThisGrid);
    }

    /// <summary>He is busy, and has pressed to the right before the red could be seen. Two steps up lead out.</summary>
    [Theory]
    [InlineData(0.1f, 0.15f)]
    [InlineData(0.05f, 0.15f)]
    public void A_press_from_before_the_red_is_no_part_of_the_way_out(float first, float pause)
    {
        using var ground = GameDriver.Start("ground");
        Player hero = PutBare(ground);
        hero.BeginAction(CharacterState.Attacking, 0.5f);
        for (int x = 3; x <= 6; x++)
        for (int y = 2; y <= 6; y++)
            if ((x, y) != (4, 6))
                DangerArea.Show(ground[x, y], 1.3f);
        ground.Run(first);
        ground.Press(Key.D);
        ground.Run(pause);
        ground.Press(Key.W);
        ground.Run(0.05f);
        ground.Press(Key.W);
        ground.Run(0.75f);
        Assert.Equal(ground[4, 6], hero.ThisGrid);
    }

    /// <summary>
    /// He decides on both during a skill. On the left the red has gone, but its blow is still landing.
    /// </summary>
    [Fact]
    public void A_step_out_of_the_red_gives_way_to_none_into_a_blow_that_is_landing()
    {
        using var ground = GameDriver.Start("ground");
        Player hero = PutBare(ground);
        DangerArea.Show(ground[4, 4], 3);
        DangerArea.Show(ground[3, 4], 0.8f);
        ground.Run(0.5f);
        Keep(ground, hero, Busy.UsingSkill);
        ground.Press(Key.S, 0.09f);
        ground.StepUntil(() => !Red.LiesOn(ground[3, 4]), maxSeconds: 0.5f);
        ground.Press(Key.A, 0.01f);
        ground.StepUntil(() => hero.ThisGrid != ground[4, 4], maxSeconds: 0.5f);
        Assert.Equal(ground[4, 3], hero.ThisGrid);
    }

    /// <summary>
    /// No single step leads out, and he is still busy when the red goes with its foe. Then the last press counts, as
    /// anywhere else.
    /// </summary>
    [Fact]
    public void Of_several_steps_out_of_the_red_one_is_left_once_it_has_gone()
    {
        using var ground = GameDriver.Start("ground");
        Player hero = PutBare(ground);
        List<SceneObject> red = [];
        for (int x = 2; x <= 7; x++)
        for (int y = 2; y <= 6; y++)
            red.Add(DangerArea.Show(ground[x, y], 5));
        ground.LetPlayerSee();
        Keep(ground, hero, Busy.UsingSkill);
        foreach (Key key in (Key[])[Key.D, Key.D, Key.S])
        {
            ground.Press(key, 0.09f);
            ground.Run(0.08f);
        }
        red.ForEach(Pool.Return);
        ground.Run(1);
        Assert.Equal(ground[4, 3], hero.ThisGrid);
    }

    /// <summary>The face of the foe whom he strikes covers the cell to which he clicks away.</summary>
    [Fact]
    public void A_click_past_a_foe_out_of_the_red_cuts_short_the_blow_before_it()
    {
        using var ground = GameDriver.Start("ground");
        Player hero = PutBare(ground);
        ground.Open<FixedCanvasManager>();
        ground.Put<Enemy>("sparring-foe", 5, 4).ChildTransform.LocalScale *= 3;
        DangerArea.Show(ground[4, 4], 3);
        ground.LetPlayerSee();
        Keep(ground, hero, Busy.UsingSkill);
        ground.Press(Key.D, 0.09f);
        ground.Run(0.41f);
        ground.Tap(PlaceOf(ground, 5, 5), 0.15f, InputEvent.Mouse);
        ground.StepUntil(() => hero.ThisGrid == ground[4, 5], maxSeconds: 0.2f);
    }
}
