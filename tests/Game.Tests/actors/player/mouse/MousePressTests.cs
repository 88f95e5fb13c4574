using System.Numerics;
using Engine;
using Xunit;

public sealed class MousePressTests : MouseGround
{
    /// <summary>
    /// He charges to the right, red appears below him, and the mouse goes to the cell above him, or stays.
    /// </summary>
    [Theory]
    [InlineData(0.1f, true, true, 5)]
    [InlineData(0.8f, true, true, 5)]
    [InlineData(0.8f, true, false, 4)]
    [InlineData(0.8f, false, true, 4)]
    [InlineData(0.1f, false, true, 4)]
    public void A_charge_that_is_let_go_over_a_way_out_of_the_red_leads_there(
        float charged,
        bool isRed,
        bool isMoved,
        int row
    )
    {
        Vector2 place = PlaceOf(6, 4);
        Driver.Touch(InputEvent.Mouse, place);
        Driver.Run(charged);
        if (isRed)
            DangerArea.Show(Driver[4, 4], 2);
        Driver.LetPlayerSee();
        Driver.Lift(InputEvent.Mouse, isMoved ? PlaceOf(4, 5) : place);
        Driver.Run(0.02f);
        Assert.Equal(row, Cell.y);
    }

    /// <summary>He aims his full charge by the free cell above him, and red appears below him as he lets go.</summary>
    [Theory]
    [InlineData(0.05f, 7)]
    [InlineData(0.42f, 5)]
    public void Red_that_nobody_could_have_seen_costs_no_charge(float redSeconds, int row)
    {
        Driver.Touch(InputEvent.Mouse, PlaceOf(6, 4));
        Driver.Run(0.9f);
        Driver.MoveFinger(InputEvent.Mouse, PlaceOf(4, 5));
        Driver.Run(0.1f);
        DangerArea.Show(Driver[4, 4], 2);
        Driver.Run(redSeconds);
        Driver.Lift(InputEvent.Mouse, PlaceOf(4, 5));
        Driver.Run(0.8f);
        Assert.Equal(new Vector2Int(4, row), Cell);
    }

    /// <summary>
    /// His charge was full before, and the mouse rests on the free cell beside him. He dashes past it.
    /// </summary>
    [Theory]
    [InlineData(0.02f)]
    [InlineData(0.08f)]
    public void A_blow_that_has_come_down_costs_no_charge(float since)
    {
        Vector2 place = PlaceOf(5, 4);
        Driver.Touch(InputEvent.Mouse, place);
        Driver.Run(0.3f);
        DangerArea.Show(Driver[4, 4], 0.9f);
        Driver.StepUntil(() => !Red.LiesOn(Driver[4, 4]), 1);
        Driver.Run(since);
        Driver.Lift(InputEvent.Mouse, place);
        Driver.Run(0.8f);
        Assert.Equal(new Vector2Int(7, 4), Cell);
    }

    /// <summary>
    /// A tall foe reaches into the cell to which he flees, and an impatient hand clicks there once more.
    /// </summary>
    [Theory]
    [InlineData("lich", 6, 4)]
    [InlineData("cup-cake", 5, 4)]
    [InlineData("shadow", 5, 4)]
    public void One_more_click_where_a_charge_was_let_go_means_the_same_cell(string name, int x, int column)
    {
        Enemy foe = PutTall(name, x);
        int health = foe.CurrentHp;
        Driver.Touch(InputEvent.Mouse, PlaceOf(2, 4));
        Driver.Run(0.4f);
        DangerArea.Show(Driver[4, 4], 2);
        Driver.LetPlayerSee();
        Vector2 place = PlaceOf(column, 4.8f);
        Driver.MoveFinger(InputEvent.Mouse, place);
        Driver.Lift(InputEvent.Mouse, place);
        Driver.Run(0.1f);
        Driver.Tap(place, 0.09f, InputEvent.Mouse);
        Driver.Run(0.8f);
        Assert.Equal((new Vector2Int(column, 5), health), (Cell, foe.CurrentHp));
    }

    /// <summary>He has pressed on a foe, and can't charge. As soon as he can step, he does.</summary>
    [Theory]
    [InlineData(StatusType.Stun)]
    [InlineData(null)]
    public void A_press_that_charges_nothing_is_let_go_out_of_the_red_all_the_same(StatusType? held)
    {
        Stand(5, 4);
        if (held is { } status)
            Hero.ConditionHandler.AddEffect(status, 0, Hero, this);
        else
            KarmaManager.Instance.RegisterActiveSkillUseBlock();
        Driver.Touch(InputEvent.Mouse, PlaceOf(5, 4));
        DangerArea.Show(Driver[4, 4], 4);
        Driver.LetPlayerSee();
        Driver.Lift(InputEvent.Mouse, PlaceOf(4, 5));
        Driver.StepUntil(() => Hero.IsActionEnable() || Hero.CurrentState == CharacterState.Moving, maxSeconds: 3);
        Driver.Run(0.1f);
        Assert.Equal(new Vector2Int(4, 5), Cell);
    }

    /// <summary>He can't step yet, and holds the button over a safe cell. The key is what he means by now.</summary>
    [Fact]
    public void A_press_is_let_go_nowhere_once_he_flees_by_key()
    {
        Hero.ConditionHandler.AddEffect(StatusType.Stun, 0, Hero, this);
        Driver.Touch(InputEvent.Mouse, PlaceOf(5, 4));
        DangerArea.Show(Driver[4, 4], 4);
        Driver.LetPlayerSee();
        Driver.KeyDown(Key.W);
        Driver.Run(0.05f);
        Driver.Lift(InputEvent.Mouse, PlaceOf(5, 4));
        Hero.ConditionHandler.RemoveEffectsByOwner(this);
        Driver.Run(0.1f);
        Driver.KeyUp(Key.W);
        Driver.Run(0.5f);
        Assert.Equal(new Vector2Int(4, 5), Cell);
    }

    /// <summary>
    /// He presses on a foe two cells below him. That saves him from a blow, and he charges where he has stepped to.
    /// Then the mouse goes to his right, and is let go there once he is in danger again.
    /// </summary>
    [Fact]
    public void A_press_that_has_led_out_of_the_red_still_turns_him_and_leads_out_once_more()
    {
        Stand(4, 1);
        DangerArea.Show(Driver[4, 4], 0.5f);
        Driver.LetPlayerSee();
        Driver.Touch(InputEvent.Mouse, PlaceOf(4, 1));
        Driver.Run(0.6f);
        Assert.Equal((new Vector2Int(4, 3), CharacterState.Casting), (Cell, Hero.CurrentState));
        Driver.MoveFinger(InputEvent.Mouse, PlaceOf(5, 3));
        Driver.Run(0.1f);
        Assert.Equal(Direction.Right, Hero.Direction);
        DangerArea.Show(Driver[4, 3], 2);
        Driver.LetPlayerSee();
        Driver.Lift(InputEvent.Mouse, PlaceOf(5, 3));
        Driver.Run(0.02f);
        Assert.Equal((new Vector2Int(5, 3), CharacterState.Moving), (Cell, Hero.CurrentState));
    }

    /// <summary>
    /// She charges at a foe on the cell above her or at the one behind it. Before she lets go there, the nearer one has
    /// gone, or the red has.
    /// </summary>
    [Theory]
    [InlineData(true, false, 2, 3)]
    [InlineData(true, true, 2, 2)]
    [InlineData(false, true, 0.2f, 3)]
    [InlineData(false, true, 0.02f, 2)]
    public void A_full_charge_leads_out_of_the_red_unless_it_is_aimed_at_somebody(
        bool isOnCell,
        bool isFoeBehind,
        float redSeconds,
        int row
    )
    {
        Player hero = PutInstead("mage");
        Enemy near = Stand(4, 3);
        Enemy? behind = isFoeBehind ? Stand(4, 5) : null;
        int? health = behind?.CurrentHp;
        Vector2 place = isOnCell ? PlaceOf(4, 3) : PlaceOf(6, 2);
        Driver.Touch(InputEvent.Mouse, place);
        Driver.Run(1.2f);
        near.TeleportToGrid(Driver[0, 0]);
        DangerArea.Show(hero.ThisGrid, redSeconds);
        Driver.LetPlayerSee();
        Driver.MoveFinger(InputEvent.Mouse, PlaceOf(4, 3));
        Driver.Run(0.08f);
        Driver.Lift(InputEvent.Mouse, PlaceOf(4, 3));
        Driver.Run(0.8f);
        Assert.Equal((row, row == 2), (hero.ThisGrid!.y, behind?.CurrentHp < health)); // Not null: she lives.
    }

    /// <summary>The more souls he has, the further it reaches.</summary>
    [Theory]
    [InlineData(1, false)]
    [InlineData(4, true)]
    public void A_full_charge_at_a_foe_two_cells_aslant_counts_if_it_reaches_him(int souls, bool isUsed)
    {
        var hero = (PlayerDudi)PutInstead("dudi");
        for (int soul = 0; soul < souls; soul++)
            hero.AddSoul();
        Enemy foe = Stand(6, 4);
        int health = foe.CurrentHp;
        Driver.Touch(InputEvent.Mouse, PlaceOf(3, 2));
        Driver.Run(1.2f);
        DangerArea.Show(hero.ThisGrid, 2);
        Driver.LetPlayerSee();
        Driver.Lift(InputEvent.Mouse, PlaceOf(3, 2));
        Driver.Run(0.8f);
        Assert.Equal((isUsed ? 4 : 3, isUsed), (hero.ThisGrid!.x, foe.CurrentHp < health)); // Not null: he lives.
    }

    /// <summary>She shoots for as long as the button is held.</summary>
    [Fact]
    public void An_archer_who_shoots_gets_away_in_the_same_way()
    {
        Player archer = PutInstead("archer");
        Stand(7, 2);
        Vector2 place = PlaceOf(7, 2);
        Driver.Touch(InputEvent.Mouse, place);
        Driver.Run(0.8f);
        Assert.True(archer.IsHoldChannelActive);
        DangerArea.Show(Driver[4, 2], 2);
        Driver.LetPlayerSee();
        // On its way there the mouse also turns her.
        Driver.MoveFinger(InputEvent.Mouse, PlaceOf(4, 1));
        Driver.Run(0.1f);
        Driver.Lift(InputEvent.Mouse, PlaceOf(4, 1));
        // The shot that has begun can only be cut short once it has lasted as long as a step.
        Driver.StepUntil(() => archer.ThisGrid.pos == new Vector2Int(4, 1), 0.23f);
    }

    [Fact]
    public void After_a_charge_that_was_let_go_a_click_out_of_the_red_counts_at_once()
    {
        Vector2 place = PlaceOf(6, 4);
        Driver.Touch(InputEvent.Mouse, place);
        Driver.Run(0.3f);
        DangerArea.Show(Driver[4, 4], 2);
        Driver.LetPlayerSee();
        Driver.Lift(InputEvent.Mouse, place);
        Driver.Step();
        Click(4, 5, 0.02f);
        Assert.Equal(new Vector2Int(4, 5), Cell);
    }

    /// <summary>
    /// His blow still holds him up, or a skill for longer. From his old cell the foe is at a corner, where no charge
    /// hits.
    /// </summary>
    [Theory]
    [InlineData("warrior", false)]
    [InlineData("warrior", true)]
    [InlineData("archer", false)]
    [InlineData("archer", true)]
    public void Held_on_a_foe_right_after_a_click_he_takes_that_step_first_and_then_charges_at_the_foe(
        string name,
        bool isSkill
    )
    {
        Player hero = PutInstead(name);
        Stand(3, 2);
        Stand(5, 3);
        Driver.Run(1);
        if (isSkill)
            hero.BeginAction(CharacterState.Attacking, 0.5f);
        else
            Click(3, 2, 0.02f);
        Click(4, 3, 0.02f);
        Driver.Touch(InputEvent.Mouse, PlaceOf(5, 3));
        Driver.StepUntil(() => hero.thisController.isCharging, maxSeconds: 0.8f);
        Assert.Equal(Direction.Right, hero.Direction);
        Driver.Run(0.3f);
        Assert.Equal((new Vector2Int(4, 3), Direction.Right), (hero.ThisGrid.pos, hero.Direction));
        Assert.True(hero.thisController.isCharging);
    }

    /// <summary>He was to go up, out of the red. The cell below, to which the mouse went, is lost meanwhile.</summary>
    [Theory]
    [InlineData("warrior", true, 1)]
    [InlineData("warrior", false, 2)]
    [InlineData("archer", true, 1)]
    public void A_slow_click_that_ends_elsewhere_never_leads_the_other_way(string name, bool isRed, int row)
    {
        Player hero = PutInstead(name);
        DangerArea.Show(Driver[4, 2], 3);
        Driver.Run(0.6f);
        Driver.Touch(InputEvent.Mouse, PlaceOf(4, 3));
        Driver.Run(0.25f);
        if (isRed)
            DangerArea.Show(Driver[4, 1], 3);
        else
            Stand(4, 1);
        Driver.MoveFinger(InputEvent.Mouse, PlaceOf(4, 1));
        Driver.Run(0.05f);
        Driver.Lift(InputEvent.Mouse, PlaceOf(4, 1));
        Driver.Run(0.6f);
        Assert.Equal(row, hero.ThisGrid.y);
    }

    /// <summary>He has charged to the right by a key until then, which is still down.</summary>
    [Theory]
    [InlineData("warrior")]
    [InlineData("archer")]
    public void Held_on_a_foe_it_turns_a_charge_that_a_key_has_begun(string name)
    {
        Player hero = PutInstead(name);
        Stand(4, 5);
        Driver.KeyDown(Key.D);
        Driver.Run(0.5f);
        Driver.Touch(InputEvent.Mouse, PlaceOf(4, 5));
        Driver.Run(0.6f);
        Assert.Equal((Direction.Up, true), (hero.Direction, hero.thisController.isCharging));
    }

    /// <summary>The same key is down, and the mouse moves on before he charges by it.</summary>
    [Fact]
    public void A_charge_that_a_key_has_begun_goes_where_the_mouse_rests()
    {
        Driver.KeyDown(Key.D);
        Driver.Run(0.5f);
        Driver.Touch(InputEvent.Mouse, PlaceOf(2, 4));
        Driver.Run(0.1f);
        Driver.MoveFinger(InputEvent.Mouse, PlaceOf(4, 7));
        Driver.Run(0.5f);
        Assert.Equal((Direction.Up, true), (Hero.Direction, Hero.thisController.isCharging));
    }

    /// <summary>Too little time is left for a charge that began anew.</summary>
    [Theory]
    [InlineData("warrior")]
    [InlineData("mage")]
    [InlineData("archer")]
    public void A_press_that_is_held_turns_with_the_mouse_and_so_do_the_cells_that_it_reaches(string name)
    {
        Player hero = PutInstead(name, x: 2);
        Enemy foe = Stand(2, 4);
        int health = foe.CurrentHp;
        Driver.Touch(InputEvent.Mouse, PlaceOf(5, 2));
        Driver.Run(1.2f);
        Assert.Equal(Direction.Right, hero.Direction);
        Driver.MoveFinger(InputEvent.Mouse, PlaceOf(2, 4));
        Driver.Run(0.1f);
        Sprite[] reached = [.. Driver.FindAll<Sprite>().Where(static one => one.Object.Name == "ReachCell")];
        Assert.NotEmpty(reached);
        Assert.All(reached, static cell => Assert.Equal(2, cell.Object.Position.X));
        Driver.Run(0.1f);
        var ended = new List<Direction>();
        Game.Own<ScreenPresses>().Ended += ended.Add;
        Driver.Lift(InputEvent.Mouse, PlaceOf(2, 4));
        Driver.Run(1);
        Assert.True(foe.CurrentHp < health);
        // The way whose beginning was told.
        Assert.Equal([Direction.Right], ended);
    }

    /// <summary>The mouse points nearly as far up as to the right, and then a little further up.</summary>
    [Theory]
    [InlineData(20, 0, false, Direction.Right)]
    [InlineData(0, 1, false, Direction.Right)]
    [InlineData(60, 0, true, Direction.Right)]
    [InlineData(60, 0, false, Direction.Up)]
    public void Neither_a_trembling_hand_nor_the_view_turns_him_nor_a_lesson_that_allows_one_way(
        float moved,
        float viewMoved,
        bool isLesson,
        Direction way
    )
    {
        if (isLesson)
            Hero.thisController.SetInputRestriction(Direction.Right, null);
        Vector2 place = PlaceOf(6, 6.2f);
        Driver.Touch(InputEvent.Mouse, place);
        Driver.Run(0.5f);
        Driver.Game.Drawing.Camera.Object.Position += new Vector2(0, viewMoved);
        Driver.MoveFinger(InputEvent.Mouse, place + new Vector2(0, moved));
        Driver.Run(0.2f);
        Assert.Equal((CharacterState.Casting, way), (Hero.CurrentState, Hero.Direction));
    }

    /// <summary>The mouse rests on where the foe was, and points to the right.</summary>
    [Fact]
    public void A_foe_who_hops_away_doesnt_turn_whoever_charges()
    {
        Player hero = PutInstead("mage");
        Enemy foe = Stand(5, 3);
        Driver.Touch(InputEvent.Mouse, PlaceOf(5, 2.9f));
        Driver.Run(0.6f);
        foe.PerformMoveAction(Driver[5, 4]);
        Driver.Run(0.5f);
        Assert.Equal((CharacterState.Casting, Direction.Right), (hero.CurrentState, hero.Direction));
    }

    /// <summary>The room is clear without the foe, whom he has found in a secret corner.</summary>
    [Fact]
    public void A_charge_that_was_let_go_too_early_leads_nowhere_also_if_the_foe_does_not_count()
    {
        RoomController room = Driver.MakeRoom(RoomType.Combat);
        room.RegisterSpawnedEnemy(Stand(8, 8), countTowardsClear: false);
        Driver.Find<GameManager>().EnterRoom(room);
        Driver.Tap(PlaceOf(7, 4), 0.6f, InputEvent.Mouse);
        Driver.Run(1);
        Assert.Equal(new Vector2Int(4, 4), Cell);
    }

    [Fact]
    public void A_quick_click_means_where_it_began_though_the_mouse_has_moved_on()
    {
        Driver.Touch(InputEvent.Mouse, PlaceOf(5, 4));
        Driver.Run(0.09f);
        Driver.MoveFinger(InputEvent.Mouse, PlaceOf(3, 4));
        Driver.Lift(InputEvent.Mouse, PlaceOf(3, 4));
        Driver.Run(0.6f);
        Assert.Equal(new Vector2Int(5, 4), Cell);
    }

    /// <summary>
    /// His face reaches into a free cell, which would be a way out of the red. No hand rests for so long.
    /// </summary>
    [Theory]
    [InlineData(0.2f)]
    [InlineData(-0.25f)]
    public void A_full_charge_at_a_face_counts_also_if_the_mouse_has_drifted_there(float drift)
    {
        Player hero = PutInstead("mage");
        Enemy foe = Stand(5, 2);
        foe.ChildTransform.LocalScale *= 2;
        int health = foe.CurrentHp;
        Driver.Run(0.1f);
        Driver.Touch(InputEvent.Mouse, PlaceOf(5, 3));
        Driver.Run(1.2f);
        DangerArea.Show(hero.ThisGrid, 4);
        Driver.Run(0.5f);
        Driver.MoveFinger(InputEvent.Mouse, PlaceOf(5 + drift, 3));
        Driver.Run(0.1f);
        Driver.Lift(InputEvent.Mouse, PlaceOf(5 + drift, 3));
        Driver.Run(1);
        Assert.Equal((new Vector2Int(4, 2), true), (hero.ThisGrid.pos, foe.CurrentHp < health));
    }

    /// <summary>He presses on his right, and means the cell above by the time he lets go.</summary>
    [Fact]
    public void A_slow_click_that_ends_elsewhere_answers_what_was_seen_by_then()
    {
        DangerArea.Show(Driver[4, 5], 2);
        Driver.Run(0.15f);
        Driver.Touch(InputEvent.Mouse, PlaceOf(6, 4));
        Driver.Run(0.35f);
        Driver.MoveFinger(InputEvent.Mouse, PlaceOf(4, 5));
        Driver.Run(0.04f);
        Driver.Lift(InputEvent.Mouse, PlaceOf(4, 5));
        Driver.Run(0.5f);
        Assert.Equal(new Vector2Int(4, 5), Cell);
    }
}
