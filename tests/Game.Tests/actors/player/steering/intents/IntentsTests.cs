using Engine;
using Xunit;

public sealed class IntentsTests : HeroGround
{
    [Fact]
    public void Of_the_taps_during_a_step_the_newest_waits_for_its_end()
    {
        Vector2Int from = Cell;
        Driver.Press(Key.S, 0.02f);
        Driver.Press(Key.D, 0.02f);
        Driver.Press(Key.A, 0.02f);
        Assert.Equal(from - new Vector2Int(0, 1), Cell);
        Driver.Run(0.6f);
        Assert.Equal(from - new Vector2Int(1, 1), Cell);
    }

    /// <summary>He has chosen that no early press counts, but means no harm to himself by that.</summary>
    [Theory]
    [InlineData(0, 4)]
    [InlineData(1, 3)]
    [InlineData(2, 2)]
    public void Whoever_wants_no_early_presses_still_flees_by_them(int columnsOfRed, int column)
    {
        InputBufferSettings.Threshold = 1;
        for (int x = 0; x < columnsOfRed; x++)
        for (int y = 2; y <= 6; y++)
            DangerArea.Show(Driver[4 - x, y], 5);
        DangerArea.Show(Driver[5, 4], 5);
        Driver.LetPlayerSee();
        Hero.BeginAction(CharacterState.Attacking, 0.6f);
        for (int press = 0; press < Math.Max(columnsOfRed, 1); press++)
        {
            Driver.Press(Key.A, 0.09f);
            Driver.Run(0.1f);
        }
        Driver.Run(1);
        Assert.Equal(new Vector2Int(column, 4), Cell);
    }

    /// <summary>Slime swallows the first one, so he takes it anew. Or a foe is about to take its cell.</summary>
    [Theory]
    [InlineData(true, 3, 5)]
    [InlineData(false, 4, 4)]
    public void Of_two_steps_out_of_the_red_the_second_waits_until_the_first_has_led_on(bool isSlime, int x, int y)
    {
        if (isSlime)
            Driver.Put<SlimeTrap>("slime-pool", 4, 4);
        Hero.TeleportToGrid(Driver[5, 4]);
        Driver.Press(Key.A, 0.05f);
        Driver.Run(0.5f);
        foreach (Vector2Int red in (ReadOnlySpan<Vector2Int>)[new(4, 4), new(4, 5), new(3, 4), new(4, 3), new(5, 4)])
            DangerArea.Show(Driver[red.x, red.y], 3);
        Driver.LetPlayerSee();
        Hero.BeginAction(CharacterState.Attacking, 0.4f);
        Driver.Press(Key.A, 0.09f);
        Driver.Press(Key.W, 0.09f);
        if (!isSlime)
            Driver[3, 4].Reserve(Driver.Put<Enemy>("sparring-foe", 2, 4));
        Driver.Run(1.2f);
        Assert.Equal(new Vector2Int(x, y), Cell);
    }

    /// <summary>A foe is about to free that cell, so the hero only hops on the spot, and that frees him.</summary>
    [Fact]
    public void A_click_beside_him_outlasts_the_slime_that_holds_him()
    {
        Driver.Put<SlimeTrap>("slime-pool", 4, 4);
        Hero.TeleportToGrid(Driver[5, 4]);
        Driver.Press(Key.A, 0.05f);
        Driver.Run(0.5f);
        Enemy foe = Driver.Put<Enemy>("sparring-foe", 2, 4);
        Driver[3, 4].Reserve(foe);
        Hero.thisController.Use(Driver[3, 4]);
        Driver.Run(0.1f);
        Driver[3, 4].ReleaseReservation(foe);
        Driver.Run(0.8f);
        Assert.Equal(new Vector2Int(3, 4), Cell);
    }

    [Fact]
    public void A_blow_gives_way_to_a_step_once_it_has_lasted_as_long_as_one()
    {
        Driver.Put<Enemy>("panic", 3, 4);
        Vector2Int from = Cell;
        Driver.Press(Key.A, 0.02f);
        Assert.Equal(CharacterState.Attacking, Hero.CurrentState);
        Driver.Press(Key.D, 0.02f);
        Driver.Run(0.12f);
        Assert.Equal((from, CharacterState.Attacking), (Cell, Hero.CurrentState));
        Driver.StepUntil(() => Hero.CurrentState == CharacterState.Moving, maxSeconds: 0.12f);
    }

    /// <summary>He has chosen that no early press counts, but this one needn't wait.</summary>
    [Theory]
    [InlineData(0.1f, false)]
    [InlineData(0.25f, true)]
    public void Whoever_wants_no_early_presses_cuts_a_blow_short_by_a_step(float since, bool isStep)
    {
        InputBufferSettings.Threshold = 1;
        Driver.Put<Enemy>("panic", 3, 4);
        Driver.Press(Key.A, 0.02f);
        Assert.Equal(CharacterState.Attacking, Hero.CurrentState);
        Driver.Run(since);
        Assert.Equal(CharacterState.Attacking, Hero.CurrentState);
        Driver.Press(Key.D, 0.02f);
        Driver.Run(0.5f);
        Assert.Equal(new Vector2Int(isStep ? 5 : 4, 4), Cell);
    }

    [Fact]
    public void A_skill_gives_way_to_no_step()
    {
        Driver.Press(Key.D, 0.9f);
        Driver.StepUntil(() => Hero.CurrentState == CharacterState.Attacking, maxSeconds: 0.5f);
        Vector2Int from = Cell;
        Driver.Press(Key.D, 0.02f);
        Driver.Run(0.4f);
        Assert.Equal((from, CharacterState.Attacking), (Cell, Hero.CurrentState));
    }

    /// <summary>
    /// He decides on a step during a skill, sees the red before its end, and presses the other way. The step has led
    /// him out by then.
    /// </summary>
    [Fact]
    public void A_flight_does_not_lead_back_into_the_red_that_an_older_step_has_left()
    {
        Driver.Press(Key.D, 0.9f);
        Driver.StepUntil(() => Hero.CurrentState == CharacterState.Attacking, maxSeconds: 0.5f);
        Driver.Press(Key.D, 0.05f);
        Vector2Int from = Cell;
        DangerArea.Show(Hero.ThisGrid, 3);
        Driver.Run(0.46f);
        Assert.Equal((from, CharacterState.Attacking), (Cell, Hero.CurrentState));
        Driver.Press(Key.A, 0.09f);
        Driver.Run(0.5f);
        Assert.Equal(from + new Vector2Int(1, 0), Cell);
    }

    /// <summary>
    /// A second blow is still due when the first one ends, and begins while the key that leads away is down. A slow
    /// hand holds it longer, and a quick one presses it before the last key is up.
    /// </summary>
    [Theory]
    [InlineData(0.23f, 0.4f, 0.49f)]
    [InlineData(0.23f, 0.28f, 0.53f)]
    [InlineData(0.42f, 0.4f, 0.49f)]
    public void Who_strikes_twice_and_then_presses_out_of_the_red_cuts_short_the_second_blow(
        float secondBlow,
        float awayDown,
        float awayUp
    )
    {
        const float Tap = 0.09f;
        Driver.Put<Enemy>("sparring-foe", 5, 4);
        DangerArea.Show(Driver[4, 4], 2);
        Clock clock = Driver.Game.Clock;
        double start = clock.Time;
        (float At, Action Press)[] hand =
        [
            (0, () => Driver.KeyDown(Key.D)),
            (Tap, () => Driver.KeyUp(Key.D)),
            (secondBlow - Tap, () => Driver.KeyDown(Key.D)),
            (secondBlow, () => Driver.KeyUp(Key.D)),
            (awayDown, () => Driver.KeyDown(Key.A)),
            (awayUp, () => Driver.KeyUp(Key.A)),
        ];
        foreach ((float at, Action press) in hand.OrderBy(static one => one.At))
        {
            Driver.Run((float)(start + at - clock.Time));
            press();
        }
        Driver.StepUntil(() => Cell == new Vector2Int(3, 4), maxSeconds: 0.2f);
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
