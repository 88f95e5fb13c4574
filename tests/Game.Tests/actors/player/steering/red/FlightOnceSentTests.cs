using System.Numerics;
using Engine;
using Xunit;

public sealed class FlightOnceSentTests : RedGround
{
    /// <summary>His blow still holds him up, and no cell beside him is safe in that way.</summary>
    [Fact]
    public void Whoever_has_tapped_his_way_out_of_wide_red_is_not_hit()
    {
        using var ground = GameDriver.Start("ground");
        Player hero = PutBare(ground);
        ground.Put<Enemy>("skeleton", 4, 5).Direction = Direction.Down;
        DangerArea.Show(ground[6, 4], 5);
        ground.StepUntil(() => Red.LiesOn(ground[4, 4]), maxSeconds: 5);
        int health = hero.CurrentHp;
        ground.Run(0.6f);
        hero.BeginAction(CharacterState.Attacking, 0.6f);
        for (int taps = 0; taps < 3; taps++)
        {
            ground.Press(Key.D, 0.05f);
            ground.Run(0.03f);
        }
        ground.Run(1);
        Assert.Equal(health, hero.CurrentHp);
    }

    /// <summary>His blow still holds him up, and two steps lead there, both of them through the red.</summary>
    [Theory]
    [InlineData(5, 5, false)]
    [InlineData(5, 3, true)]
    public void A_click_on_a_safe_cell_aslant_comes_in_time(int x, int y, bool isHit)
    {
        using var ground = GameDriver.Start("ground");
        Player hero = PutBare(ground);
        ground.Put<Enemy>("skeleton", 4, 5).Direction = Direction.Down;
        ground.Put<Enemy>("sparring-foe", 4, 3);
        DangerArea.Show(ground[5, 3], 5);
        ground.StepUntil(() => Red.LiesOn(ground[4, 4]), maxSeconds: 5);
        int health = hero.CurrentHp;
        double seen = ground.Game.Clock.Time;
        ground.StepUntil(() => !Red.LiesOn(ground[4, 4]) || ground.Game.Clock.Time > seen + 0.8, maxSeconds: 2);
        hero.BeginAction(CharacterState.Attacking, 0.5f);
        hero.thisController.Use(ground[x, y]);
        ground.Run(0.6f);
        Assert.Equal(isHit, hero.CurrentHp < health);
    }

    /// <summary>
    /// A foe stands on his right, so his first step leads up. His blow or the press still holds him up.
    /// </summary>
    /// <param name="before">How many seconds before a ball lands on him the player clicks.</param>
    [Theory]
    [InlineData(5, 5, 0.05)]
    [InlineData(6, 5, 0.05)]
    [InlineData(6, 5, 0.15)]
    [InlineData(5, 4, 0.15, true)]
    public void A_click_past_a_foe_comes_in_time(int x, int y, double before, bool isHit = false)
    {
        double landing = Fight(double.PositiveInfinity);
        Assert.InRange(landing, 0, 10);
        Assert.Equal(isHit, Fight(landing - before) < 10);

        double Fight(double clickAt)
        {
            using var ground = GameDriver.Start("ground");
            Player hero = PutBare(ground);
            ground.Open<FixedCanvasManager>();
            ground.Put<Enemy>("sparring-foe", 5, 4);
            ground.Put<Enemy>("poison-frog", 1, 4);
            int health = hero.CurrentHp;
            Clock clock = ground.Game.Clock;
            ground.StepUntil(() => hero.CurrentHp < health || clock.Time >= clickAt, maxSeconds: 10);
            if (hero.CurrentHp < health)
                return clock.Time;
            hero.BeginAction(CharacterState.Attacking, 0.4f);
            ground.Tap(PlaceOf(ground, x, y), 0.09f, InputEvent.Mouse);
            ground.Run(0.3f);
            return hero.CurrentHp < health ? clock.Time : double.PositiveInfinity;
        }
    }

    /// <summary>Back to the wall, the only way to the clicked cell leads through more of the red.</summary>
    [Fact]
    public void A_click_past_a_foe_leads_through_the_red_and_not_against_him()
    {
        using var ground = GameDriver.Start("ground");
        Player hero = PutBare(ground, y: 1);
        ground.Put<Enemy>("skeleton", 4, 2).Direction = Direction.Down;
        ground.Put<Enemy>("sparring-foe", 5, 1);
        ground.StepUntil(() => Red.LiesOn(ground[4, 1]), maxSeconds: 5);
        ground.LetPlayerSee();
        int health = hero.CurrentHp;
        hero.thisController.Use(ground[3, 2]);
        ground.StepUntil(() => hero.ThisGrid == ground[3, 2], maxSeconds: 0.5f);
        ground.Run(0.5f);
        Assert.Equal(health, hero.CurrentHp);
    }

    /// <summary>His hand was already on its way, and then he strikes that foe, or can't step yet.</summary>
    /// <param name="before">How many seconds before the press that foe begins its step, or jumps there.</param>
    [Theory]
    [InlineData(0.12f, false)]
    [InlineData(0.02f, false)]
    // It was still in the air when the player decided.
    [InlineData(0.5f, false)]
    [InlineData(1.5f, true)]
    [InlineData(0.4f, false, Busy.UsingSkill)]
    [InlineData(0.4f, false, Busy.Striking, false, true)]
    [InlineData(0.12f, false, Busy.No, true)]
    [InlineData(0.4f, false, Busy.UsingSkill, true)]
    [InlineData(0.4f, false, Busy.Striking, true, true)]
    [InlineData(1.5f, true, Busy.UsingSkill, true)]
    public void Whoever_flees_to_a_cell_that_a_foe_has_just_taken_is_not_hit(
        float before,
        bool isHit,
        Busy busy = Busy.No,
        bool byMouse = false,
        bool jumps = false
    )
    {
        using var ground = GameDriver.Start("ground");
        Player hero = PutBare(ground);
        ground.Open<FixedCanvasManager>();
        ground.Put<Enemy>("skeleton", 4, 5).Direction = Direction.Down;
        Enemy other = ground.Put<Enemy>("sparring-foe", 4, 2),
            far = ground.Put<Enemy>("sparring-foe", 0, 0);
        const float Hand = (float)GameDriver.HandSeconds;
        float left = before < 1 ? MathF.Max(before, Hand) : Hand;
        if (before > left)
        {
            other.PerformMoveAction(ground[4, 3]);
            ground.Run(before - left);
        }
        ground.StepUntil(() => Red.LiesOn(ground[4, 4]), maxSeconds: 5);
        int health = hero.CurrentHp;
        if (before <= left)
        {
            ground.Run(left - before);
            if (jumps)
                other.TeleportToGrid(ground[4, 3]);
            else
                other.PerformMoveAction(ground[4, 3]);
            left = before;
        }
        ground.Run(left);
        Keep(ground, hero, busy);
        if (byMouse)
            ground.Tap(PlaceOf(ground, 4, 3), 0.09f, InputEvent.Mouse);
        else
            ground.Press(Key.S, 0.09f);
        // Whoever else moves meanwhile changes nothing.
        far.TeleportToGrid(ground[0, 1]);
        ground.StepUntil(() => !Red.LiesOn(ground[4, 4]), maxSeconds: 2);
        ground.Run(0.2f);
        Assert.Equal((ground[4, 4], isHit), (hero.ThisGrid, hero.CurrentHp < health));
    }

    /// <summary>His first step leads to where that foe is now, and the one aside through more of the red.</summary>
    [Fact]
    public void A_click_further_away_counts_also_if_a_foe_has_just_got_in_its_way()
    {
        using var ground = GameDriver.Start("ground");
        Player hero = PutBare(ground);
        ground.Put<Enemy>("skeleton", 4, 5).Direction = Direction.Down;
        Enemy other = ground.Put<Enemy>("sparring-foe", 4, 2);
        ground.StepUntil(() => Red.LiesOn(ground[4, 4]), maxSeconds: 5);
        int health = hero.CurrentHp;
        ground.LetPlayerSee();
        other.TeleportToGrid(ground[4, 3]);
        Keep(ground, hero, Busy.UsingSkill);
        hero.thisController.Use(ground[5, 2]);
        ground.StepUntil(() => !Red.LiesOn(ground[4, 4]), maxSeconds: 1);
        ground.Run(0.1f);
        Assert.Equal(health, hero.CurrentHp);
    }

    /// <summary>
    /// The red has gone, but what it has warned of only just comes down. He has more time to leave his own cell.
    /// </summary>
    [Theory]
    [InlineData(false)]
    [InlineData(true)]
    public void Nobody_steps_into_a_blow_that_is_landing(bool isInRed)
    {
        using var ground = GameDriver.Start("ground");
        Player hero = PutBare(ground);
        ground.Put<Enemy>("skeleton", 4, 6).Direction = Direction.Down;
        ground.StepUntil(() => Red.LiesOn(hero.ThisGrid!), maxSeconds: 9); // Not null: he stands there.
        ground.Press(Key.S, 0.09f);
        Grid left = hero.PrevGrid!; // Not null: he has just left it.
        int health = hero.CurrentHp;
        if (isInRed)
            DangerArea.Show(hero.ThisGrid, 3);
        ground.StepUntil(() => !Red.LiesOn(left), maxSeconds: 3);
        ground.Press(Key.W, 0.01f);
        ground.StepUntil(() => hero.ThisGrid == left, maxSeconds: 0.3f);
        ground.Run(0.2f);
        Assert.Equal(health, hero.CurrentHp);
    }

    /// <summary>
    /// A skill holds him up, and the red on the cell to which he flees ends before the blow. The player may have seen
    /// that red, too.
    /// </summary>
    [Theory]
    [InlineData(false, 0)]
    [InlineData(false, 0.5)]
    [InlineData(true, 0)]
    [InlineData(true, 0.5)]
    [InlineData(true, 0, 2)]
    [InlineData(true, 0.5, 2)]
    [InlineData(true, 0, 1)]
    [InlineData(true, 0.5, 1)]
    public void A_press_towards_red_that_ends_before_the_blow_comes_in_time(bool byMouse, double seenFor, int row = 3)
    {
        double blow = Fight(double.PositiveInfinity);
        Assert.InRange(blow, 0, 10);
        Assert.Equal(double.PositiveInfinity, Fight(blow - 0.5));

        double Fight(double pressAt)
        {
            using var ground = GameDriver.Start("ground");
            Player hero = PutBare(ground);
            ground.Open<FixedCanvasManager>();
            ground.Put<Enemy>("skeleton", 4, 5).Direction = Direction.Down;
            int health = hero.CurrentHp;
            Clock clock = ground.Game.Clock;
            ground.StepUntil(() => hero.CurrentHp < health || clock.Time >= pressAt - seenFor, maxSeconds: 10);
            if (hero.CurrentHp < health)
                return clock.Time;
            for (int y = row; y < 4; y++)
                DangerArea.Show(ground[4, y], (float)seenFor + 0.3f);
            ground.StepUntil(() => clock.Time >= pressAt, maxSeconds: 1);
            Keep(ground, hero, Busy.UsingSkill);
            if (byMouse)
                ground.Tap(PlaceOf(ground, 4, row), 0.09f, InputEvent.Mouse);
            else
                ground.Press(Key.S, 0.09f);
            ground.Run(0.6f);
            return hero.CurrentHp < health ? clock.Time : double.PositiveInfinity;
        }
    }

    /// <summary>He has got away already, and is where the ice has carried him.</summary>
    [Fact]
    public void Whoever_slides_on_into_a_blow_is_hit()
    {
        using var ground = GameDriver.Start("ground");
        Player hero = PutBare(ground, y: 1);
        ground.Put<IceTrap>("ice", 4, 2);
        ground.Put<IceTrap>("ice", 4, 3);
        Enemy foe = ground.Put<Enemy>("skeleton", 4, 5);
        foe.aiMachine.OnDisableAI();
        foe.Direction = Direction.Down;
        int health = hero.CurrentHp;
        ground.StepUntil(() => foe.AttackSystem.GetAvailableActionAttacks().Count > 0, maxSeconds: 4);
        foe.PerformAttackAction(foe.attacks[0]);
        ground.StepUntil(() => Red.LiesOn(ground[4, 4]), maxSeconds: 1);
        ground.Run(0.3f);
        ground.Press(Key.W, 0.09f);
        ground.StepUntil(() => !Red.LiesOn(ground[4, 4]), maxSeconds: 2);
        ground.Run(0.2f);
        Assert.Equal((ground[4, 4], true), (hero.ThisGrid, hero.CurrentHp < health));
    }

    /// <summary>
    /// He can't have seen the red yet, so he means the foe who has just fallen beside him. That is a blow at nobody,
    /// also while the button is still down. A curse lets him hold it for as long as he likes.
    /// </summary>
    [Theory]
    [InlineData(3, false)]
    [InlineData(3, true)]
    [InlineData(2, false)]
    public void A_click_at_whom_has_just_fallen_is_no_flight(int row, bool isHeld)
    {
        using var ground = GameDriver.Start("ground");
        Player hero = PutBare(ground);
        ground.Open<FixedCanvasManager>();
        ground.Put<Enemy>("nun", 4, 5).Direction = Direction.Down;
        Enemy fallen = ground.Put<Enemy>("sparring-foe", 4, row);
        fallen.ChildTransform.LocalScale *= 3;
        ground.StepUntil(() => Red.LiesOn(ground[4, 4]), maxSeconds: 5);
        int health = hero.CurrentHp;
        fallen.HealthSystem.ForceKill();
        ground.Run(0.15f);
        KarmaManager.Instance.RegisterActiveSkillUseBlock();
        Vector2 place = PlaceOf(ground, 4.7f, row);
        ground.Touch(InputEvent.Mouse, place);
        ground.Run(0.09f);
        if (!isHeld)
            ground.Lift(InputEvent.Mouse, place);
        ground.StepUntil(() => !Red.LiesOn(ground[4, 4]), maxSeconds: 2);
        ground.Run(0.3f);
        Assert.Equal((ground[4, 4], true), (hero.ThisGrid, hero.CurrentHp < health));
    }
}
