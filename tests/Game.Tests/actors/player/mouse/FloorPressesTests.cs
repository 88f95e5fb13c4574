using System.Numerics;
using Audio.SFX;
using Engine;
using Xunit;

public sealed class FloorPressesTests : IDisposable
{
    readonly GameDriver _driver = GameDriver.Start("ground");
    readonly Player _hero;

    public FloorPressesTests()
    {
        _hero = _driver.Put<Player>("warrior", 4, 4);
        _driver.Open<FixedCanvasManager>();
        _driver.Run(0.2f);
    }

    Vector2Int Cell => _hero.ThisGrid.pos;

    public void Dispose() => _driver.Dispose();

    [Fact]
    public void A_click_beside_the_hero_is_a_step_or_a_blow_and_brings_no_pad()
    {
        Click(4, 5);
        Assert.Equal(new Vector2Int(4, 5), Cell);
        Enemy foe = _driver.Put<Enemy>("panic", 5, 5);
        int before = foe.CurrentHp;
        // The head of a foe reaches into the row behind it.
        Click(5, 5.7f);
        Assert.True(foe.CurrentHp < before);
        Assert.Equal((new Vector2Int(4, 5), false), (Cell, _driver.Find<VirtualController>().upButton.IsActive));
    }

    /// <summary>A lesson allows only the way of the key.</summary>
    [Fact]
    public void A_click_that_a_lesson_forbids_leaves_a_key_that_is_held_alone()
    {
        _hero.thisController.SetInputRestriction(Direction.Right, null);
        _driver.KeyDown(Key.D);
        _driver.Touch(InputEvent.Mouse, PlaceOf(4, 5));
        _driver.Run(0.05f);
        _driver.Lift(InputEvent.Mouse, PlaceOf(4, 5));
        _driver.Run(0.05f);
        _driver.KeyUp(Key.D);
        _driver.Run(0.5f);
        Assert.Equal(new Vector2Int(5, 4), Cell);
    }

    [Theory]
    [InlineData(0.3f, 6)]
    [InlineData(0.5f, 4)]
    public void Held_down_it_charges_but_a_slow_click_leads_there(float seconds, int row)
    {
        Vector2 place = PlaceOf(4, 6);
        List<string?> heard = _driver.Listen();
        _driver.Touch(InputEvent.Mouse, place);
        _driver.Run(seconds);
        Assert.Equal(CharacterState.Casting, _hero.CurrentState);
        _driver.Lift(InputEvent.Mouse, place);
        _driver.Run(1);
        // Only a charge sounds as if it had come to nothing.
        Assert.Equal((new Vector2Int(4, row), row == 4), (Cell, heard.Contains(nameof(SfxId.UI_Cancel))));
    }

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
        _driver.Touch(InputEvent.Mouse, place);
        _driver.Run(charged);
        if (isRed)
            DangerArea.Show(_driver[4, 4], 2);
        _driver.Run(0.42f);
        _driver.Lift(InputEvent.Mouse, isMoved ? PlaceOf(4, 5) : place);
        _driver.Run(0.02f);
        Assert.Equal(row, Cell.y);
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
        _driver.Touch(InputEvent.Mouse, place);
        _driver.Run(1.2f);
        near.TeleportToGrid(_driver[0, 0]);
        DangerArea.Show(hero.ThisGrid, redSeconds);
        _driver.Run(0.42f);
        _driver.MoveFinger(InputEvent.Mouse, PlaceOf(4, 3));
        _driver.Run(0.08f);
        _driver.Lift(InputEvent.Mouse, PlaceOf(4, 3));
        _driver.Run(0.8f);
        Assert.Equal((row, row == 2), (hero.ThisGrid!.y, behind?.CurrentHp < health)); // Not null: she lives.
    }

    /// <summary>She shoots for as long as the button is held.</summary>
    [Fact]
    public void An_archer_who_shoots_gets_away_in_the_same_way()
    {
        Player archer = PutInstead("archer");
        Stand(7, 2);
        Vector2 place = PlaceOf(7, 2);
        _driver.Touch(InputEvent.Mouse, place);
        _driver.Run(0.8f);
        Assert.True(archer.IsHoldChannelActive);
        DangerArea.Show(_driver[4, 2], 2);
        _driver.Run(0.42f);
        // On its way there the mouse also turns her.
        _driver.MoveFinger(InputEvent.Mouse, PlaceOf(4, 1));
        _driver.Run(0.1f);
        _driver.Lift(InputEvent.Mouse, PlaceOf(4, 1));
        // The shot that has begun can only be cut short once it has lasted as long as a step.
        _driver.StepUntil(() => archer.ThisGrid.pos == new Vector2Int(4, 1), 0.23f);
    }

    [Fact]
    public void After_a_charge_that_was_let_go_a_click_out_of_the_red_counts_at_once()
    {
        Vector2 place = PlaceOf(6, 4);
        _driver.Touch(InputEvent.Mouse, place);
        _driver.Run(0.3f);
        DangerArea.Show(_driver[4, 4], 2);
        _driver.Run(0.42f);
        _driver.Lift(InputEvent.Mouse, place);
        _driver.Step();
        Click(4, 5, 0.02f);
        Assert.Equal(new Vector2Int(4, 5), Cell);
    }

    [Fact]
    public void A_click_past_a_foe_who_bars_the_way_is_answered_by_a_bump()
    {
        for (int y = 3; y <= 5; y++)
            Stand(6, y);
        Click(8, 4, 0);
        _driver.StepUntil(() => _hero.ChildTransform.LocalPosition.X > 0.1f, 0.6f);
        Assert.Equal((new Vector2Int(5, 4), false), (Cell, _hero.thisController.IsOnErrand));
    }

    /// <summary>Only a key that is held for so long does nothing, and says so.</summary>
    [Fact]
    public void A_slow_click_during_a_blow_is_the_next_blow()
    {
        Enemy foe = Stand(4, 5);
        int blows = 0;
        foe.HealthSystem.OnDamaged += _ => blows++;
        List<string?> heard = _driver.Listen();
        Click(4, 5, 0.05f);
        _driver.Tap(PlaceOf(4, 5), 0.25f, InputEvent.Mouse);
        _driver.Run(0.8f);
        Assert.Equal((2, false), (blows, heard.Contains(nameof(SfxId.UI_Cancel))));
    }

    [Fact]
    public void A_press_that_began_in_another_room_leads_nowhere()
    {
        Vector2 place = PlaceOf(4, 6);
        _driver.Touch(InputEvent.Mouse, place);
        EventManager events = _driver.Find<EventManager>();
        Room room = new(default, RoomType.Combat, 80, 0, 1);
        events.OnRoomExit?.Invoke(room);
        events.OnRoomStart?.Invoke(room);
        _driver.Run(0.1f);
        _driver.Lift(InputEvent.Mouse, place);
        _driver.Run(1);
        Assert.Equal(new Vector2Int(4, 4), Cell);
    }

    /// <summary>A trap may lie in the only way out.</summary>
    [Fact]
    public void A_click_on_a_trap_beside_him_leads_onto_it()
    {
        _driver.Put<TrapSpike>("spikes", 4, 5);
        Click(4, 5);
        _driver.Run(1);
        Assert.Equal(new Vector2Int(4, 5), Cell);
    }

    /// <summary>A click on something behind a trap or a pot asks for neither a wound nor a broken pot.</summary>
    [Theory]
    [InlineData("lava", 0, 5)]
    [InlineData("lava", 1, 8)]
    [InlineData("pot", 0, 5)]
    public void Sent_far_away_he_goes_around_what_bars_his_way_or_stops_before_it(string bar, int gaps, int row)
    {
        BarRow(bar, gaps);
        int health = _hero.CurrentHp;
        _hero.thisController.Use(_driver[4, 8]);
        _driver.Run(6);
        Assert.Equal((new Vector2Int(4, row), health), (Cell, _hero.CurrentHp));
        Assert.False(_hero.thisController.IsOnErrand);
    }

    [Theory]
    [InlineData("lava", 4)]
    [InlineData("lava", 8)]
    [InlineData("pot", 4)]
    public void Sent_to_a_trap_or_a_pot_he_stops_beside_the_one_and_breaks_the_other(string bar, int fromRow)
    {
        BarRow(bar);
        _hero.TeleportToGrid(_driver[4, fromRow]);
        int health = _hero.CurrentHp;
        _hero.thisController.Use(_driver[1, 6]);
        _driver.Run(6);
        Assert.Equal(1, GridRepository.Instance.GetManhattanDistance(_hero.ThisGrid, _driver[1, 6]));
        Assert.Null(_driver[1, 6].GridEntity);
        Assert.Equal(health, _hero.CurrentHp);
    }

    /// <summary>The hero goes to the foe wherever on its picture the press was, and strikes it once.</summary>
    [Theory]
    [InlineData(5, 4, 0, 0)]
    [InlineData(4, 7, 0, 0.7f)]
    // At the edge of the room its head is above the last cell.
    [InlineData(4, 8, 0, 0.7f)]
    [InlineData(1, 7, 0.4f, 0.5f)]
    [InlineData(7, 1, -0.4f, 0.2f)]
    public void A_click_on_a_foe_is_one_blow_wherever_it_stands(int x, int y, float right, float up)
    {
        Enemy foe = Stand(x, y);
        int blows = 0;
        foe.HealthSystem.OnDamaged += _ => blows++;
        Click(x + right, y + up);
        _driver.Run(3);
        Assert.Equal((1, 1), (blows, GridRepository.Instance.GetManhattanDistance(_hero.ThisGrid, foe.ThisGrid)));
        Click(x + right, y + up);
        Assert.Equal((2, false), (blows, _hero.thisController.IsOnErrand));
    }

    [Theory]
    [InlineData(1, true)]
    [InlineData(0.95f, true)]
    [InlineData(0.5f, false)]
    public void Who_needs_no_food_walks_around_it(float health, bool isLeft)
    {
        _hero.HealthSystem.SetCurrentHealth(_hero.HealthSystem.MaxHp * health, 0);
        ItemEntity carrot = ItemEntity.Drop(_driver.Content.Get<Item>("Carrot"), null, new(4, 6, 0), "");
        _driver.Run(1);
        Click(4, 8);
        _driver.Run(2);
        Assert.Equal((new Vector2Int(4, 8), isLeft), (Cell, carrot.IsActive));
    }

    /// <summary>
    /// Each blow shakes the view, so a second click might miss. But the first blow is free, and the second one costs a
    /// pickaxe: it must still be meant.
    /// </summary>
    [Theory]
    [InlineData(Meanwhile.Nothing, 1, 0)]
    [InlineData(Meanwhile.Nothing, 0, 0)]
    [InlineData(Meanwhile.Red, 1, 1)]
    [InlineData(Meanwhile.Key, 1, 1)]
    [InlineData(Meanwhile.Fight, 1, 1)]
    public void One_click_on_a_cracked_wall_means_it_until_it_is_open(Meanwhile what, int pickaxes, int left)
    {
        ItemManager bag = ItemManager.Instance;
        bag.AddPickaxes(pickaxes);
        Wall wall = _driver.Put<Wall>("breakable-wall", 4, 6);
        if (what == Meanwhile.Fight)
        {
            Enemy foe = Stand(5, 4);
            Click(5, 4, 0.3f);
            foe.HealthSystem.ForceKill();
        }
        Click(4, 6, 0);
        _driver.StepUntil(() => _hero.CurrentState == CharacterState.Attacking, 1);
        if (what == Meanwhile.Red)
            DangerArea.Show(_hero.ThisGrid, 2);
        else if (what == Meanwhile.Key)
            _driver.Press(Key.A);
        _driver.Run(2);
        Assert.Equal((pickaxes == left, left, false), (wall.IsAlive, bag.Pickaxes, _hero.thisController.IsOnErrand));
    }

    /// <summary>No blow opens a wall in a boss's room. The second click asks for one all the same.</summary>
    [Fact]
    public void Sent_twice_to_a_foe_behind_a_wall_that_never_falls_he_does_not_strike_on_and_on()
    {
        _driver.Find<GameManager>().CurrentRoom = _driver.MakeRoom(RoomType.Boss);
        Enemy foe = Stand(4, 6);
        foreach (Vector2Int side in Grid.Sides)
            _driver.Put<Wall>("breakable-wall", 4 + side.x, 6 + side.y);
        for (int clicks = 0; clicks < 2; clicks++)
        {
            _hero.thisController.Hunt(foe);
            _driver.Run(1.5f);
        }
        Assert.Equal((false, CharacterState.Idle), (_hero.thisController.IsOnErrand, _hero.CurrentState));
    }

    /// <summary>Whoever expects to click twice does so before he can see that the wall is open.</summary>
    [Theory]
    [InlineData(0.2f, 4)]
    [InlineData(0.6f, 5)]
    public void A_second_click_on_a_wall_that_has_just_fallen_leads_nowhere(float pause, int row)
    {
        ItemManager.Instance.AddPickaxes(1);
        Wall wall = _driver.Put<Wall>("breakable-wall", 4, 5);
        Click(4, 5, 0);
        _driver.StepUntil(() => !wall.IsAlive, maxSeconds: 1);
        _driver.Run(pause);
        Click(4, 5);
        Assert.Equal(new Vector2Int(4, row), Cell);
    }

    /// <summary>It tells that there is nothing to use, also where it reaches into the cell behind it.</summary>
    [Theory]
    [InlineData(4, 5, 0)]
    [InlineData(4, 3, 0.6f)]
    [InlineData(7, 7, 0.6f)]
    public void Scenery_answers_each_click_at_once_with_a_dull_knock(int x, int y, float up)
    {
        SceneObject cage = _driver.Put<GridFeature>("stone-block", x, y).Object;
        for (int clicks = 0; clicks < 2; clicks++)
        {
            List<string?> heard = _driver.Listen();
            Click(x, y + up, 0.05f);
            Assert.Contains(nameof(SfxId.World_Wall_Hit), heard);
            Assert.NotEqual(0, cage.GetInChildren<Sprite>().Object.LocalAngle);
            _driver.Run(3);
        }
    }

    [Theory]
    [InlineData("chest", "obstacle", "그리로 가는 길이 없어요!")]
    [InlineData("pot", "obstacle", "그리로 가는 길이 없어요!")]
    [InlineData("chest", "breakable-wall", "막혔어요! 부수고 가세요.")]
    public void A_click_on_what_is_walled_in_says_why_he_does_not_get_there(string thing, string wall, string why)
    {
        _driver.Put<GridFeature>(thing, 6, 6);
        foreach (Vector2Int side in Grid.Sides)
            _driver.Put<GridFeature>(wall, 6 + side.x, 6 + side.y);
        Click(6, 6);
        _driver.Run(1);
        Assert.Equal(why, _driver.Find<InGameMessageView>().Value);
        Assert.InRange(GridRepository.Instance.GetManhattanDistance(_hero.ThisGrid, _driver[6, 6]), 2, 4);
    }

    [Fact]
    public void While_the_view_follows_him_clicks_on_one_place_mean_the_same_foe()
    {
        _driver.Find<CameraController>().PrepareFollowTargetImmediate(_hero.Object);
        Enemy foe = Stand(4, 7);
        int blows = 0;
        foe.HealthSystem.OnDamaged += _ => blows++;
        Vector2 place = PlaceOf(4, 7);
        for (int clicks = 1; clicks <= 2; clicks++)
        {
            _driver.Tap(place, finger: InputEvent.Mouse);
            _driver.Run(2.5f);
            Assert.Equal((clicks, new Vector2Int(4, 6)), (blows, Cell));
        }
    }

    [Fact]
    public void While_the_view_follows_him_a_click_means_the_cell_that_was_seen_there()
    {
        _hero.TeleportToGrid(_driver[4, 6]);
        _driver.Find<CameraController>().PrepareFollowTargetImmediate(_hero.Object);
        _driver.Run(1);
        Click(4, 1, 0.3f);
        Vector2 place = PlaceOf(2, 3);
        _driver.Run(0.2f);
        float moved = Vector2.Distance(place, PlaceOf(2, 3));
        Assert.True(moved >= _driver.Game.Drawing.Camera.UnitsPerCell / 2, $"the view has moved by {moved} only");
        _driver.Tap(place, finger: InputEvent.Mouse);
        _driver.Run(2);
        Assert.Equal(new Vector2Int(2, 3), Cell);
    }

    [Fact]
    public void A_click_on_a_foe_that_is_hopping_away_means_that_foe()
    {
        Enemy foe = Stand(4, 7);
        int blows = 0;
        foe.HealthSystem.OnDamaged += _ => blows++;
        foe.PerformMoveAction(_driver[5, 7]);
        _driver.StepUntil(() => foe.Object.Position.X > 4.8f, 1);
        Click(4, 7, 3);
        Assert.Equal(1, blows);
    }

    /// <summary>The view still follows his last step, and a moment ago he was seen where the mouse is now.</summary>
    [Theory]
    [InlineData(0.3f, 1, 6)]
    [InlineData(0.4f, 0.7f, 6)]
    [InlineData(0.15f, 0, 5)]
    public void A_click_above_his_head_is_a_step_and_a_double_click_only_one(float pause, float up, int row)
    {
        _driver.Find<CameraController>().PrepareFollowTargetImmediate(_hero.Object);
        Vector2 place = PlaceOf(4, 5.4f);
        _driver.Tap(place, finger: InputEvent.Mouse);
        _driver.Run(pause);
        _driver.Tap(up > 0 ? PlaceOf(4, 5 + up) : place, finger: InputEvent.Mouse);
        _driver.Run(1);
        Assert.Equal(new Vector2Int(4, row), Cell);
    }

    [Fact]
    public void Slime_in_the_only_way_holds_him_up_but_he_gets_there()
    {
        for (int x = -20; x < 20; x++)
            if (GridRepository.Instance.GetGridAt(x, 6) is { IsWalkable: true })
                _driver.Put<SlimeTrap>("slime-pool", x, 6);
        Click(4, 8, 3);
        Assert.Equal((new Vector2Int(4, 8), false), (Cell, _driver[4, 6].HasTrap));
    }

    [Fact]
    public void He_follows_the_foe_that_he_is_to_strike()
    {
        Enemy foe = Stand(4, 7);
        Click(4, 7, 0.3f);
        foe.TeleportToGrid(_driver[7, 4]);
        int health = foe.CurrentHp;
        _driver.StepUntil(() => foe.CurrentHp < health, 3);
    }

    /// <summary>The hand is slower than a foe that steps aside.</summary>
    [Fact]
    public void A_click_where_the_foe_stood_a_moment_ago_leads_nowhere()
    {
        _hero.TeleportToGrid(_driver[6, 4]);
        Enemy foe = Stand(7, 4);
        Click(7, 4, 0.3f);
        foe.TeleportToGrid(_driver[7, 6]);
        Click(7, 4, 3);
        Assert.Equal(new Vector2Int(6, 4), Cell);
    }

    [Fact]
    public void He_stops_when_the_foe_that_he_is_to_strike_has_fallen()
    {
        Enemy foe = Stand(1, 1);
        Click(1, 1);
        Assert.True(_hero.thisController.IsOnErrand);
        foe.HealthSystem.ForceKill();
        _driver.Run(0.5f);
        Vector2Int cell = Cell;
        _driver.Run(2);
        Assert.Equal((cell, false), (Cell, _hero.thisController.IsOnErrand));
    }

    /// <summary>One click too many must not carry the hero to where his foe stood, nor anywhere beside it.</summary>
    [Theory]
    [InlineData(0.3f, 5, 4, 4, 4)]
    [InlineData(0.3f, 5, 4.7f, 4, 4)]
    [InlineData(0.3f, 4, 6, 4, 6)]
    [InlineData(0.8f, 5, 4, 4, 4)]
    public void A_click_too_many_leads_nowhere(float pause, float x, float y, int column, int row)
    {
        Enemy foe = Stand(5, 4);
        Click(5, 4, pause);
        foe.HealthSystem.ForceKill();
        Click(x, y);
        Assert.Equal(new Vector2Int(column, row), Cell);
    }

    /// <summary>Lightning was quicker than the hand, and the foe stood in lava.</summary>
    [Theory]
    [InlineData(0.1f, 4)]
    [InlineData(0.6f, 5)]
    public void A_click_on_whom_something_else_has_just_killed_leads_nowhere(float since, int column)
    {
        Enemy foe = Stand(5, 4);
        _driver.Run(0.2f);
        foe.HealthSystem.ForceKill();
        _driver.Run(since);
        Click(5, 4);
        Assert.Equal(new Vector2Int(column, 4), Cell);
    }

    /// <summary>The mouse rests where he struck, so this is one blow too many, however slowly he clicks.</summary>
    [Theory]
    [InlineData(0.3f)]
    [InlineData(0.6f)]
    public void One_click_too_many_leads_nowhere_also_when_each_took_its_time(float pause)
    {
        Enemy foe = Stand(5, 4);
        Stand(5, 5);
        for (int blow = 0; blow < 2; blow++)
            Click(5, 4, 0.8f);
        foe.HealthSystem.SetCurrentHealth(1, 0);
        Click(5, 4, pause);
        Assert.True(foe.IsDie);
        Click(5, 4);
        Assert.Equal(new Vector2Int(4, 4), Cell);
    }

    /// <summary>A shot from afar fells several at once, and the hand is still on its way to one of them.</summary>
    [Theory]
    [InlineData(7, 4)]
    [InlineData(7, 4.7f)]
    [InlineData(6, 6)]
    public void After_a_shot_from_afar_a_click_on_the_fallen_leads_nowhere(float x, float y)
    {
        Player mage = PutInstead("mage");
        Grid cell = mage.ThisGrid;
        Enemy[] foes = [Stand(7, 4), Stand(6, 6)];
        _driver.Run(0.2f);
        foreach (Enemy foe in foes)
            foe.HealthSystem.ForceKill();
        _driver.Run(0.2f);
        Click(x, y, 2);
        Assert.Equal(cell, mage.ThisGrid);
    }

    /// <summary>It has hopped away under the hand, and nobody meant the empty cell in the crowd.</summary>
    [Fact]
    public void A_click_on_whom_has_just_moved_on_still_means_that_foe()
    {
        Enemy foe = Stand(7, 4);
        int health = foe.CurrentHp;
        foe.PerformMoveAction(_driver[7, 5]);
        _driver.StepUntil(() => !foe.MoveSystem.IsMoving, 2);
        _driver.Run(0.1f);
        Click(7, 4, 2);
        Assert.True(foe.CurrentHp < health);
    }

    /// <summary>
    /// The hand is still on its way to a foe beside the hero, or strikes on in its rhythm. He steps aside or back.
    /// </summary>
    [Theory]
    [InlineData(4, 5, 0, 0.2f, 1)]
    [InlineData(4, 5, 0, 0.3f, 1)]
    [InlineData(4, 5, 0, 0.4f, 1)]
    [InlineData(4, 5, 0, 0.3f, 3)]
    [InlineData(4, 5, 1, 0.1f, 1)]
    [InlineData(4, 5, 1, 0.3f, 1)]
    [InlineData(4, 5, 1, 0.4f, 1)]
    [InlineData(4, 5, 1, 0.3f, 3)]
    [InlineData(3, 4, 0, 0.2f, 1)]
    [InlineData(3, 4, 0, 0.3f, 1)]
    [InlineData(3, 4, 0, 0.4f, 1)]
    [InlineData(3, 4, 0, 0.3f, 3)]
    [InlineData(3, 4, 1, 0.1f, 1)]
    [InlineData(3, 4, 1, 0.3f, 1)]
    [InlineData(3, 4, 1, 0.4f, 1)]
    [InlineData(3, 4, 1, 0.3f, 3)]
    public void Clicks_at_a_foe_who_has_just_left_his_side_lead_nowhere(
        int x,
        int y,
        int before,
        float pause,
        int after
    )
    {
        _hero.TeleportToGrid(_driver[5, 4]);
        Enemy foe = Stand(4, 4);
        _driver.Run(0.5f);
        _hero.MoveSystem.OnMoveStart += static (_, cell) => Assert.Fail($"He has gone to {cell.pos}.");
        Strike(before, pause: 0.1f);
        foe.PerformMoveAction(_driver[x, y]);
        _driver.Run(pause);
        Strike(after, pause: 0.21f);
        _driver.Run(2);

        void Strike(int clicks, float pause)
        {
            for (int click = 0; click < clicks; click++)
            {
                _driver.Tap(PlaceOf(4, 4), 0.09f, InputEvent.Mouse);
                _driver.Run(pause);
            }
        }
    }

    /// <summary>It reached into the cell above, and the mouse still rests there.</summary>
    [Theory]
    [InlineData(5, 4, 6, 4)]
    [InlineData(4, 5, 3, 5)]
    public void Clicks_at_the_face_of_a_foe_who_has_just_left_his_side_lead_nowhere(int x, int y, int toX, int toY)
    {
        Enemy foe = Stand(x, y);
        Click(x, y + 0.7f, 0.1f);
        foe.PerformMoveAction(_driver[toX, toY]);
        _driver.Run(0.3f);
        Click(x, y + 0.7f, 0.2f);
        Click(x, y + 0.7f, 1);
        Assert.Equal(new Vector2Int(4, 4), Cell);
    }

    /// <summary>No hand is quick enough to go with him at once. Then it is a blow at where he stood.</summary>
    [Theory]
    [InlineData(0.3f, false)]
    [InlineData(0.6f, true)]
    public void A_mouse_that_has_gone_with_a_foe_who_left_his_side_sends_him_after_it(float since, bool isStruck)
    {
        Enemy foe = Stand(5, 4);
        int health = foe.CurrentHp;
        foe.PerformMoveAction(_driver[5, 5]);
        _driver.Run(since);
        Click(5, 5.2f, 1);
        Assert.Equal(isStruck, foe.CurrentHp < health);
    }

    /// <summary>The foe whom he strikes goes round him, or another one takes the free place.</summary>
    [Theory]
    [InlineData(false)]
    [InlineData(true)]
    public void Clicks_that_go_on_strike_whoever_stands_at_his_side_by_now(bool isAnother)
    {
        Enemy foe = Stand(5, 4),
            other = Stand(5, 6);
        Click(5, 4, 0.3f);
        foe.TeleportToGrid(isAnother ? _driver[7, 4] : _driver[4, 5]);
        if (isAnother)
            other.TeleportToGrid(_driver[5, 4]);
        Enemy struck = isAnother ? other : foe;
        int health = struck.CurrentHp;
        Click(5, 4);
        Assert.Equal((new Vector2Int(4, 4), true), (Cell, struck.CurrentHp < health));
    }

    [Theory]
    [InlineData(0.05f)]
    [InlineData(0.25f)]
    public void Clicks_at_a_foe_whom_his_own_blow_pushes_away_lead_nowhere(float pause)
    {
        Player archer = PutInstead("archer");
        Enemy foe = Stand(4, 1);
        _driver.Run(0.5f);
        archer.MoveSystem.OnMoveStart += static (_, cell) => Assert.Fail($"She has gone to {cell.pos}.");
        for (int clicks = 0; clicks < 4; clicks++)
            Click(4, 1, pause);
        _driver.Run(2);
        Assert.Equal(new Vector2Int(4, 0), foe.ThisGrid.pos);
    }

    /// <summary>The mouse still rests there. If all around him is red, he has to run through it.</summary>
    [Theory]
    [InlineData(0.3f, false, false)]
    [InlineData(0.8f, false, true)]
    [InlineData(0.3f, true, true)]
    public void A_click_where_the_foe_was_is_a_step_once_he_can_have_seen_it_and_in_the_red(
        float since,
        bool isRed,
        bool isStep
    )
    {
        Enemy foe = Stand(5, 4);
        if (isRed)
            foreach (Grid cell in new CellSquare(_hero.ThisGrid, 1))
                DangerArea.Show(cell, 2);
        Click(5, 4, 0.1f);
        foe.PerformMoveAction(_driver[5, 5]);
        _driver.Run(since);
        Click(5, 4, 0.3f);
        Assert.Equal(isStep, Cell != new Vector2Int(4, 4));
    }

    /// <summary>Another foe stands so that he reaches into the cell which that one has left.</summary>
    [Theory]
    [InlineData("bat")]
    [InlineData("panic")]
    public void A_click_on_whom_steps_aside_strikes_nobody_behind_whom_he_stood(string name)
    {
        Enemy meant = _driver.Put<Enemy>(name, 5, 4),
            other = Stand(5, 3);
        meant.SetAIEnabled(false);
        other.ChildTransform.LocalScale *= 2;
        int health = other.CurrentHp;
        _driver.Run(0.1f);
        meant.PerformMoveAction(_driver[6, 4]);
        _driver.Run(0.4f);
        Click(5, 4.4f, 1);
        Assert.Equal((new Vector2Int(4, 4), health), (Cell, other.CurrentHp));
    }

    /// <summary>In the heat of a fight the mouse hardly moves between a blow and a step.</summary>
    [Theory]
    [InlineData(0.1f)]
    [InlineData(0.25f)]
    public void A_click_beside_the_last_blow_leads_nobody_after_a_foe_who_is_far_by_now(float since)
    {
        Enemy foe = Stand(5, 4);
        Click(5, 4, 0.2f);
        foe.TeleportToGrid(_driver[8, 4]);
        _driver.Run(since);
        Click(4.8f, 4.6f, 1);
        Assert.Equal(new Vector2Int(5, 5), Cell);
    }

    /// <summary>It rests there for longer than a hand takes to get there.</summary>
    [Fact]
    public void A_click_where_a_bat_has_just_bitten_him_means_that_bat()
    {
        Enemy bat = _driver.Put<Enemy>("bat", 4, 6);
        int health = _hero.CurrentHp;
        _driver.StepUntil(() => _hero.CurrentHp < health, 3);
        Assert.Equal(new Vector2Int(4, 5), bat.ThisGrid.pos);
        _driver.Run(0.5f);
        Click(4, 5, 0);
        health = bat.CurrentHp;
        _driver.StepUntil(() => bat.CurrentHp < health, 1);
    }

    [Theory]
    [InlineData(0.1f, false)]
    [InlineData(0.2f, true)]
    public void The_gap_that_a_foe_leaves_beside_the_hero_is_a_way_out_once_it_can_be_seen(float since, bool isStep)
    {
        Enemy foe = Stand(5, 4);
        foe.PerformMoveAction(_driver[5, 5]);
        _driver.StepUntil(() => !foe.MoveSystem.IsMoving, 2);
        _driver.Run(since);
        Click(5, 4, 1);
        Assert.Equal(isStep, Cell == new Vector2Int(5, 4));
    }

    /// <summary>
    /// Something is about to land at his feet, and the foe that he struck a moment ago has gone from the only way out.
    /// </summary>
    [Theory]
    [InlineData(true, 4.7f)]
    [InlineData(false, 5)]
    public void A_click_out_of_the_red_is_a_step_whoever_was_struck_there(bool hasFallen, float up)
    {
        Enemy foe = Stand(4, 5);
        Click(4, 5, 0.1f);
        DangerArea.Show(_driver[4, 4], 2);
        if (hasFallen)
            foe.HealthSystem.ForceKill();
        else
            foe.TeleportToGrid(_driver[4, 2]);
        Click(4, up, 0.2f);
        Assert.Equal(new Vector2Int(4, 5), Cell);
    }

    /// <summary>No cell beside him is safe, and a foe reaches into the one that is.</summary>
    [Fact]
    public void A_click_out_of_a_red_cross_leads_past_its_arms()
    {
        Stand(5, 4);
        foreach (Vector2Int side in (Vector2Int[])[new(0, 0), .. Grid.Sides])
            DangerArea.Show(_driver[4 + side.x, 4 + side.y], 2);
        _driver.Run(0.42f);
        Click(5, 4.7f, 0.8f);
        Assert.Equal(new Vector2Int(5, 5), Cell);
    }

    /// <summary>He strikes one of them, whose picture reaches into that cell, and the other is about to bite.</summary>
    [Theory]
    [InlineData("warrior")]
    [InlineData("archer")]
    public void Between_two_foes_a_click_aslant_out_of_the_red_is_no_blow(string name)
    {
        Player hero = PutInstead(name);
        hero.AttributeSystem.SetBaseStat(StatType.DefenceRate, 0);
        hero.AttributeSystem.SetBaseStat(StatType.Attack, 1);
        // An archer's blow pushes whoever has room behind.
        Stand(4, 0);
        Stand(4, 1);
        _driver.Put<Enemy>("cursed-book", 4, 3).Direction = Direction.Down;
        int health = hero.CurrentHp;
        while (!Red.LiesOn(_driver[4, 2]))
            Click(4, 1, 0.2f);
        Click(4, 1, 0.2f);
        Click(4.6f, 1.1f, 1);
        Assert.Equal((new Vector2Int(5, 1), health), (hero.ThisGrid.pos, hero.CurrentHp));
    }

    /// <summary>His picture covers the floor around him. Whoever can't have seen the red yet means his face.</summary>
    [Theory]
    [InlineData(3, 0.42f, true)]
    [InlineData(1.5f, 0.42f, true)]
    [InlineData(1.5f, 0, false)]
    public void A_click_out_of_the_red_leads_past_a_large_foe(float scale, float redSeconds, bool isFlight)
    {
        Enemy foe = Stand(5, 4);
        foe.ChildTransform.LocalScale *= scale;
        int health = foe.CurrentHp;
        _driver.Run(0.1f);
        DangerArea.Show(_driver[4, 4], 2);
        _driver.Run(redSeconds);
        Click(5, 5, 0.8f);
        Assert.Equal((isFlight, !isFlight), (Cell == new Vector2Int(5, 5), foe.CurrentHp < health));
    }

    /// <summary>
    /// A tall foe beside him reaches into the free cell above that foe. The hero can go at once, or a skill still holds
    /// him up.
    /// </summary>
    [Theory]
    [InlineData("lich", 6, 4, false)]
    [InlineData("lich", 6, 5, true)]
    [InlineData("cup-cake", 5, 4, true)]
    [InlineData("cup-cake", 5, 5, false)]
    [InlineData("shadow", 5, 4, false)]
    [InlineData("shadow", 5, 5, true)]
    public void A_click_out_of_the_red_is_a_step_whatever_picture_covers_that_cell(
        string name,
        int x,
        int column,
        bool isBusy
    )
    {
        PutTall(name, x);
        DangerArea.Show(_driver[4, 4], 2);
        _driver.Run(0.42f);
        if (isBusy)
            _hero.BeginAction(CharacterState.Attacking, 0.5f);
        Vector2 place = PlaceOf(column, 4.8f);
        // An impatient hand clicks twice.
        _driver.Tap(place, 0.09f, InputEvent.Mouse);
        _driver.Run(0.1f);
        _driver.Tap(place, 0.09f, InputEvent.Mouse);
        _driver.Run(0.8f);
        Assert.Equal(new Vector2Int(column, 5), Cell);
    }

    /// <summary>He has struck that face before the red came, and the mouse rests there.</summary>
    [Theory]
    [InlineData("lich", 6, 0.09f)]
    [InlineData("cup-cake", 5, 0.09f)]
    [InlineData("shadow", 5, 0.3f)]
    public void Who_goes_on_clicking_at_a_face_strikes_on_in_the_red(string name, int x, float seconds)
    {
        Enemy foe = PutTall(name, x);
        Vector2 place = PlaceOf(5, 4.6f);
        _driver.Tap(place, 0.09f, InputEvent.Mouse);
        _driver.Run(0.6f);
        int health = foe.CurrentHp;
        DangerArea.Show(_driver[4, 4], 2);
        _driver.Run(0.42f);
        _driver.Tap(place, seconds, InputEvent.Mouse);
        _driver.Run(0.6f);
        Assert.Equal((new Vector2Int(4, 4), true), (Cell, foe.CurrentHp < health));
    }

    [Fact]
    public void A_press_that_is_held_on_a_face_in_the_red_charges_at_that_foe()
    {
        Enemy foe = PutTall("cup-cake", 5);
        int health = foe.CurrentHp;
        DangerArea.Show(_driver[4, 4], 4);
        _driver.Run(0.42f);
        // Seen from the hero's chest, that is rather above him than on his right.
        Vector2 place = PlaceOf(4.6f, 5);
        _driver.Touch(InputEvent.Mouse, place);
        _driver.StepUntil(() => _hero.thisController.isCharging, maxSeconds: 0.3f);
        Assert.Equal(Direction.Right, _hero.Direction);
        _driver.Run(1.3f);
        _driver.Lift(InputEvent.Mouse, place);
        _driver.Run(1);
        Assert.True(foe.CurrentHp < health);
    }

    /// <summary>The second click of a quick hand was meant for the pot, and a later one for what lay in it.</summary>
    [Theory]
    [InlineData(0.25f, true)]
    [InlineData(0.8f, false)]
    public void One_blow_too_many_wastes_no_food_from_a_pot(float pause, bool isLeft)
    {
        _hero.HealthSystem.SetCurrentHealth(_hero.HealthSystem.MaxHp - 1, 0);
        Pot pot = _driver.Put<Pot>("pot", 5, 4);
        Click(5, 4, pause);
        Assert.False(pot.IsAlive);
        ItemEntity carrot = ItemEntity.Drop(_driver.Content.Get<Item>("Carrot"), null, new(5, 4, 0), "");
        Click(5, 4, 1);
        Assert.Equal(isLeft, carrot.IsActive);
    }

    /// <summary>With keys as with the mouse, and however quickly he presses on before he has seen it.</summary>
    [Theory]
    [InlineData(false)]
    [InlineData(true)]
    public void A_healthy_hero_eats_only_what_the_player_wants_twice(bool byKeys)
    {
        ItemEntity carrot = ItemEntity.Drop(_driver.Content.Get<Item>("Carrot"), null, new(5, 4, 0), "");
        _driver.Run(1);
        for (int press = 0; press < 3; press++)
            Step(0.3f);
        Assert.Equal((new Vector2Int(4, 4), true), (Cell, carrot.IsActive));
        _driver.Run(1);
        Step(0.6f);
        Assert.Equal((new Vector2Int(5, 4), false), (Cell, carrot.IsActive));

        void Step(float pause)
        {
            if (!byKeys)
            {
                Click(5, 4, pause);
                return;
            }
            _driver.Press(Key.D);
            _driver.Run(pause);
        }
    }

    /// <summary>A karma card forbids healing: food would be gone for nothing, however much he needs it.</summary>
    [Fact]
    public void Who_can_not_be_healed_stops_before_food_and_says_why()
    {
        ItemEntity carrot = ItemEntity.Drop(_driver.Content.Get<Item>("Carrot"), null, new(5, 4, 0), "");
        _hero.HealthSystem.SetCurrentHealth(10, 0);
        new KarmaNegativeBlockHealingEffect().Apply(_hero);
        _driver.Run(1);
        Click(5, 4, 0.3f);
        Assert.Equal((new Vector2Int(4, 4), true), (Cell, carrot.IsActive));
        Assert.Equal(Game.Of<Texts>().Get("UI_No_Healing"), _driver.Find<InGameMessageView>().Value);
        _driver.Run(1);
        Click(5, 4);
        Assert.False(carrot.IsActive);
    }

    /// <summary>A click beyond it can't make him walk around, and he doesn't strive against it for ever.</summary>
    [Fact]
    public void Food_in_the_only_way_ends_an_errand()
    {
        for (int row = 0; row < GridRepository.Instance.mapGridSize.y; row++)
            if (row != 4 && GridRepository.Instance.GetGridAt(5, row) is { IsWalkable: true })
                _driver.Put<GridFeature>("obstacle", 5, row);
        ItemEntity.Drop(_driver.Content.Get<Item>("Carrot"), null, new(5, 4, 0), "");
        _driver.Run(1);
        Click(7, 4, 1);
        Assert.Equal((new Vector2Int(4, 4), false), (Cell, _hero.thisController.IsOnErrand));
    }

    /// <summary>What is about to land at his feet is worse than a wasted meal.</summary>
    [Fact]
    public void Food_keeps_nobody_in_the_red()
    {
        ItemEntity.Drop(_driver.Content.Get<Item>("Carrot"), null, new(5, 4, 0), "");
        _driver.Run(1);
        DangerArea.Show(_driver[4, 4], 2);
        Click(5, 4);
        Assert.Equal(new Vector2Int(5, 4), Cell);
    }

    [Theory]
    [InlineData(0.3f, 4)]
    [InlineData(0.5f, 5)]
    public void A_single_step_leads_into_the_red_if_the_player_has_seen_it(float since, int row)
    {
        DangerArea.Show(_driver[4, 5], 2);
        _driver.Run(since);
        Click(4, 5);
        Assert.Equal(new Vector2Int(4, row), Cell);
    }

    [Fact]
    public void A_single_step_leads_into_slime_and_out_again()
    {
        _driver.Put<SlimeTrap>("slime-pool", 4, 5);
        Click(4, 5);
        Assert.Equal(new Vector2Int(4, 5), Cell);
        // Slime takes the first step away.
        Click(4, 6, 0.7f);
        Assert.Equal(new Vector2Int(4, 6), Cell);
    }

    /// <summary>By keys and by mouse alike, and whoever else is left.</summary>
    [Theory]
    [InlineData(false, false)]
    [InlineData(false, true)]
    [InlineData(true, false)]
    [InlineData(true, true)]
    public void One_press_too_many_strikes_the_air(bool byMouse, bool isLast)
    {
        RoomController room = _driver.MakeRoom(RoomType.Combat);
        Enemy foe = Stand(5, 4);
        room.RegisterSpawnedEnemy(foe, countTowardsClear: true);
        if (!isLast)
            room.RegisterSpawnedEnemy(Stand(8, 8), countTowardsClear: true);
        _driver.Find<GameManager>().EnterRoom(room);
        foe.HealthSystem.SetCurrentHealth(1, 0);
        Press();
        _driver.Run(0.3f);
        Assert.True(foe.IsDie);
        Press();
        _driver.Run(0.02f);
        Assert.Equal((CharacterState.Attacking, new Vector2Int(4, 4)), (_hero.CurrentState, Cell));
        // By now he has seen it.
        _driver.Run(1.2f);
        Press();
        _driver.Run(0.6f);
        Assert.Equal(new Vector2Int(5, 4), Cell);

        void Press()
        {
            if (byMouse)
                _driver.Tap(PlaceOf(5, 4), 0.09f, InputEvent.Mouse);
            else
                _driver.Press(Key.D, 0.09f);
        }
    }

    /// <summary>The player can't have meant what words hide, and using it may cost him something.</summary>
    [Theory]
    [InlineData(false)]
    [InlineData(true)]
    public void A_click_on_words_closes_them_and_leads_behind_them_but_uses_nothing(bool isChestThere)
    {
        WorldSpaceCanvasRoot bubbles = _driver.Find<WorldSpaceCanvasRoot>();
        bubbles.ShowSpeechBubble(_hero.Object, "x");
        _driver.Run(1);
        Vector2 words = _driver.Game.Drawing.Camera.ToWorld(bubbles.CurrentSpeechBubble.bubbleRoot.AreaOnCanvas.Middle);
        Grid behind = GridRepository.Instance.CellAt(words);
        if (isChestThere)
            _driver.Put<GridEntity>("chest", behind.x, behind.y);
        Click(words.X, words.Y);
        _driver.Run(2);
        Assert.Equal((false, !isChestThere), (bubbles.HasActiveSpeechBubble, _hero.ThisGrid == behind));
        Assert.Equal(isChestThere, Cell == new Vector2Int(4, 4));
    }

    /// <summary>The wall that he has struck before isn't meant any more, though the mouse hasn't moved since.</summary>
    [Fact]
    public void A_second_click_leads_to_what_words_had_hidden()
    {
        ItemManager.Instance.AddPickaxes(9);
        Wall wall = _driver.Put<Wall>("breakable-wall", 5, 4);
        Click(5, 4, 1);
        float durability = wall.CurrentDurability;
        WorldSpaceCanvasRoot bubbles = _driver.Find<WorldSpaceCanvasRoot>();
        bubbles.ShowSpeechBubble(_hero.Object, "x");
        _driver.Run(1);
        Vector2 place = bubbles.CurrentSpeechBubble.bubbleRoot.AreaOnCanvas.Middle;
        Grid behind = GridRepository.Instance.CellAt(_driver.Game.Drawing.Camera.ToWorld(place));
        _driver.Put<GridEntity>("chest", behind.x, behind.y);
        for (int clicks = 0; clicks < 2; clicks++)
        {
            _driver.Tap(place, finger: InputEvent.Mouse);
            _driver.Run(1);
        }
        Assert.Equal((durability, false), (wall.CurrentDurability, Cell == new Vector2Int(4, 4)));
    }

    [Fact]
    public void He_walks_past_foes_but_waits_before_red_until_it_has_come_down()
    {
        Stand(5, 6);
        for (int x = -20; x < 20; x++)
            if (GridRepository.Instance.GetGridAt(x, 6) is { } cell)
                DangerArea.Show(cell, 2);
        Click(4, 8);
        _driver.Run(1);
        Assert.Equal(new Vector2Int(4, 5), Cell);
        _driver.Run(2);
        Assert.Equal(new Vector2Int(4, 8), Cell);
    }

    /// <summary>Around a single red cell is as good as straight on. A long way leads past other foes.</summary>
    [Theory]
    [InlineData(0, 8)]
    [InlineData(1, 5)]
    [InlineData(2, 5)]
    public void He_takes_no_long_way_around_red(int reach, int row)
    {
        Stand(8, 8);
        for (int x = 4 - reach; x <= 4 + reach; x++)
            DangerArea.Show(_driver[x, 6], 2.5f);
        Click(4, 8, 2);
        Assert.Equal(new Vector2Int(4, row), Cell);
        _driver.Run(2);
        Assert.Equal(new Vector2Int(4, 8), Cell);
    }

    /// <summary>Whoever clicks to get away wants no walk through the crowd, and none later either.</summary>
    [Theory]
    [InlineData(0, 8)]
    [InlineData(1, 5)]
    public void He_takes_no_long_way_around_foes(int reach, int row)
    {
        for (int x = 4 - reach; x <= 4 + reach; x++)
            Stand(x, 6);
        Click(4, 8, 3);
        Assert.Equal((new Vector2Int(4, row), false), (Cell, _hero.thisController.IsOnErrand));
    }

    /// <summary>What he has stopped for lands before what appears at his feet meanwhile.</summary>
    [Fact]
    public void Red_at_his_feet_drives_nobody_into_the_red_before_him()
    {
        for (int x = -20; x < 20; x++)
            if (GridRepository.Instance.GetGridAt(x, 6) is { } cell)
                DangerArea.Show(cell, 2);
        Click(4, 8, 1);
        DangerArea.Show(_driver[4, 5], 2);
        _driver.Run(0.5f);
        Assert.Equal(new Vector2Int(4, 5), Cell);
    }

    [Fact]
    public void Out_of_red_all_around_him_he_walks_without_waiting()
    {
        _hero.TeleportToGrid(_driver[4, 8]);
        foreach (Grid cell in new CellSquare(_hero.ThisGrid, 1))
            DangerArea.Show(cell, 2);
        Click(4, 5);
        Assert.InRange(Cell.y, 5, 6);
    }

    [Theory]
    [InlineData("warrior")]
    [InlineData("archer")]
    public void Held_on_a_foe_it_charges_or_shoots_that_way(string name)
    {
        Player hero = PutInstead(name);
        Enemy foe = Stand(7, hero.ThisGrid.y);
        int health = foe.CurrentHp;
        // Seen from his chest, its head is rather above than beside him.
        Vector2 place = PlaceOf(7, hero.ThisGrid.y + 0.7f);
        _driver.Touch(InputEvent.Mouse, place);
        _driver.Run(1.5f);
        _driver.Lift(InputEvent.Mouse, place);
        _driver.Run(1);
        Assert.True(foe.CurrentHp < health);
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
        _driver.Run(1);
        if (isSkill)
            hero.BeginAction(CharacterState.Attacking, 0.5f);
        else
            Click(3, 2, 0.02f);
        Click(4, 3, 0.02f);
        _driver.Touch(InputEvent.Mouse, PlaceOf(5, 3));
        _driver.StepUntil(() => hero.thisController.isCharging, maxSeconds: 0.8f);
        Assert.Equal(Direction.Right, hero.Direction);
        _driver.Run(0.3f);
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
        DangerArea.Show(_driver[4, 2], 3);
        _driver.Run(0.6f);
        _driver.Touch(InputEvent.Mouse, PlaceOf(4, 3));
        _driver.Run(0.25f);
        if (isRed)
            DangerArea.Show(_driver[4, 1], 3);
        else
            Stand(4, 1);
        _driver.MoveFinger(InputEvent.Mouse, PlaceOf(4, 1));
        _driver.Run(0.05f);
        _driver.Lift(InputEvent.Mouse, PlaceOf(4, 1));
        _driver.Run(0.6f);
        Assert.Equal(row, hero.ThisGrid.y);
    }

    /// <summary>
    /// She charges at a foe, and before she lets go he has come to another side of her. Or she presses on a face that
    /// reaches into a free cell beside her, which would be a way out of the red.
    /// </summary>
    [Theory]
    [InlineData(5, 3, 5, 2, 5, 2.5f, false, Direction.Right)]
    [InlineData(4, 1, 5, 2, 5, 1.6f, false, Direction.Right)]
    [InlineData(4, 1, 4, 1, 4.55f, 1.8f, true, Direction.Down)]
    public void A_charge_flies_at_the_foe_who_is_under_the_mouse_when_it_is_let_go(
        int x,
        int y,
        int column,
        int row,
        float mouseX,
        float mouseY,
        bool isRed,
        Direction way
    )
    {
        Player hero = PutInstead("mage");
        Enemy foe = Stand(x, y);
        foe.ChildTransform.LocalScale *= 1.5f;
        int health = foe.CurrentHp;
        _driver.Run(0.1f);
        if (isRed)
        {
            DangerArea.Show(hero.ThisGrid, 4);
            _driver.Run(0.42f);
        }
        Vector2 place = PlaceOf(mouseX, mouseY);
        _driver.Touch(InputEvent.Mouse, place);
        _driver.Run(0.3f);
        if (foe.ThisGrid != _driver[column, row])
            foe.TeleportToGrid(_driver[column, row]);
        _driver.Run(1);
        Assert.Equal(way, hero.Direction);
        _driver.Lift(InputEvent.Mouse, place);
        _driver.Run(1);
        Assert.True(foe.CurrentHp < health);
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
        _driver.Touch(InputEvent.Mouse, PlaceOf(5, 2));
        _driver.Run(1.2f);
        Assert.Equal(Direction.Right, hero.Direction);
        _driver.MoveFinger(InputEvent.Mouse, PlaceOf(2, 4));
        _driver.Run(0.1f);
        Sprite[] reached = [.. _driver.FindAll<Sprite>().Where(static one => one.Object.Name == "ReachCell")];
        Assert.NotEmpty(reached);
        Assert.All(reached, static cell => Assert.Equal(2, cell.Object.Position.X));
        _driver.Run(0.1f);
        _driver.Lift(InputEvent.Mouse, PlaceOf(2, 4));
        _driver.Run(1);
        Assert.True(foe.CurrentHp < health);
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
            _hero.thisController.SetInputRestriction(Direction.Right, null);
        Vector2 place = PlaceOf(6, 6.2f);
        _driver.Touch(InputEvent.Mouse, place);
        _driver.Run(0.5f);
        _driver.Game.Drawing.Camera.Object.Position += new Vector2(0, viewMoved);
        _driver.MoveFinger(InputEvent.Mouse, place + new Vector2(0, moved));
        _driver.Run(0.2f);
        Assert.Equal((CharacterState.Casting, way), (_hero.CurrentState, _hero.Direction));
    }

    /// <summary>The mouse rests on where the foe was, and points to the right.</summary>
    [Fact]
    public void A_foe_who_hops_away_doesnt_turn_whoever_charges()
    {
        Player hero = PutInstead("mage");
        Enemy foe = Stand(5, 3);
        _driver.Touch(InputEvent.Mouse, PlaceOf(5, 2.9f));
        _driver.Run(0.6f);
        foe.PerformMoveAction(_driver[5, 4]);
        _driver.Run(0.5f);
        Assert.Equal((CharacterState.Casting, Direction.Right), (hero.CurrentState, hero.Direction));
    }

    [Fact]
    public void A_quick_click_means_where_it_began_though_the_mouse_has_moved_on()
    {
        _driver.Touch(InputEvent.Mouse, PlaceOf(5, 4));
        _driver.Run(0.09f);
        _driver.MoveFinger(InputEvent.Mouse, PlaceOf(3, 4));
        _driver.Lift(InputEvent.Mouse, PlaceOf(3, 4));
        _driver.Run(0.6f);
        Assert.Equal(new Vector2Int(5, 4), Cell);
    }

    [Theory]
    [InlineData(3.7f, Direction.Left)]
    [InlineData(3.1f, Direction.Down)]
    public void Held_on_a_foe_at_a_corner_it_charges_to_the_side_on_which_the_mouse_is(float y, Direction way)
    {
        Stand(3, 3);
        _driver.Touch(InputEvent.Mouse, PlaceOf(3, y));
        _driver.Run(0.5f);
        Assert.Equal(way, _hero.Direction);
    }

    /// <summary>He is on his way to a foe, and only a click stops him there.</summary>
    [Theory]
    [InlineData(0.1f, false)]
    [InlineData(0.3f, false)]
    [InlineData(1.5f, true)]
    public void Held_on_the_hero_himself_it_charges_where_he_looks_but_a_click_stops_him(float seconds, bool isSkill)
    {
        Enemy foe = Stand(4, 1);
        int health = foe.CurrentHp;
        Click(4, 1, 0.1f);
        Assert.Equal(new Vector2Int(4, 3), Cell);
        _driver.Tap(PlaceOf(4, 3), seconds, InputEvent.Mouse);
        _driver.Run(1);
        Assert.Equal((isSkill, false), (foe.CurrentHp < health, _hero.thisController.IsOnErrand));
    }

    /// <summary>What happens between the two blows at a wall, or just before them.</summary>
    public enum Meanwhile
    {
        Nothing,
        Red,
        Key,
        Fight,
    }

    /// <summary>Puts that on all cells of the row that lies between the hero and (4, 8).</summary>
    /// <param name="gaps">How many cells at its left end stay free.</param>
    void BarRow(string bar, int gaps = 0)
    {
        IEnumerable<Grid> row = Enumerable
            .Range(-20, 40)
            .Select(static x => GridRepository.Instance.GetGridAt(x, 6))
            .OfType<Grid>()
            .Where(static cell => cell.IsWalkable);
        foreach (Grid cell in row.Skip(gaps))
            if (bar == "pot")
                _driver.Put<GridFeature>(bar, cell.x, cell.y);
            else
                _driver.Put<TrapLava>(bar, cell.x, cell.y);
    }

    /// <summary>A foe that stays where it is.</summary>
    Enemy Stand(int x, int y)
    {
        Enemy foe = _driver.Put<Enemy>("panic", x, y);
        foe.SetAIEnabled(false);
        return foe;
    }

    /// <summary>One that stays where it is, in a row with the hero.</summary>
    Enemy PutTall(string name, int x)
    {
        Enemy foe = _driver.Put<Enemy>(name, x, 4);
        foe.SetAIEnabled(false);
        _driver.Run(0.1f);
        // A boss makes an entrance.
        _driver.StepUntil(static () => !GameManager.Instance.InGamePlayPauseCheck(), 10);
        _driver.Run(1);
        return foe;
    }

    void Click(float x, float y, float secondsAfter = 0.6f)
    {
        _driver.Tap(PlaceOf(x, y), finger: InputEvent.Mouse);
        _driver.Run(secondsAfter);
    }

    /// <summary>Another hero instead of the usual one.</summary>
    Player PutInstead(string name, int x = 4)
    {
        GameManager.AllPlayers.Remove(_hero);
        return _driver.Put<Player>(name, x, 2);
    }

    Vector2 PlaceOf(float x, float y) => _driver.Game.Drawing.Camera.ToCanvas(new(x, y));
}
