using System.Numerics;
using Engine;
using Xunit;

public sealed class ErrandTests : MouseGround
{
    [Theory]
    [InlineData(true)]
    [InlineData(false)]
    public void A_click_past_a_foe_or_a_fence_that_bars_the_way_is_answered_by_a_bump(bool isFoe)
    {
        if (isFoe)
            for (int y = 3; y <= 5; y++)
                Stand(6, y);
        else
            Driver.Put<IcePuzzleWall>("ice-fence", 5, 4, static fence => fence.wallType = WallType.I_Right);
        Click(8, 4, 0);
        Driver.StepUntil(() => Hero.ChildTransform.LocalPosition.X > 0.1f, 0.6f);
        Assert.Equal((new Vector2Int(5, 4), false), (Cell, Hero.thisController.IsOnErrand));
    }

    /// <summary>She walks on it, and anybody else would slide.</summary>
    [Theory]
    [InlineData("niv", 6)]
    [InlineData("warrior", 4)]
    public void Only_who_walks_on_ice_is_sent_over_it(string name, int column)
    {
        Player hero = PutInstead(name);
        for (int y = 0; y < 9; y++)
            Driver.Put<IceTrap>("ice", 5, y);
        hero.thisController.Use(Driver[6, 2]);
        Driver.Run(2);
        Assert.Equal(Driver[column, 2], hero.ThisGrid);
    }

    /// <summary>
    /// Lava burns whoever stands on it, so he goes on. From a safe cell he doesn't, but he slides over ice.
    /// </summary>
    [Theory]
    [InlineData("lava", true, 8)]
    [InlineData("lava", false, 4)]
    [InlineData("ice", true, 6)]
    [InlineData("ice", false, 6)]
    public void In_the_midst_of_traps_a_click_further_away_leads_out(string trap, bool isOnOne, int column)
    {
        for (int x = 3; x <= 5; x++)
        for (int y = 3; y <= 5; y++)
            if (isOnOne || Driver[x, y] != Hero.ThisGrid)
                Driver.Put<Trap>(trap, x, y);
        Click(8, 4, 2);
        Assert.Equal(new Vector2Int(column, 4), Cell);
    }

    /// <summary>An obstacle stops him after a single cell, and the next click comes soon.</summary>
    [Fact]
    public void Among_ice_quick_clicks_lead_on_and_on()
    {
        Driver.EnterRoom();
        for (int x = 1; x <= 7; x++)
        for (int y = 1; y <= 7; y++)
            if (Driver[x, y] != Hero.ThisGrid)
                Driver.Put<Trap>("ice", x, y);
        Driver.Put<GridFeature>("obstacle", 6, 4);
        Click(5, 4, 0.35f);
        Click(5, 5, 2);
        Assert.Equal(new Vector2Int(5, 8), Cell);
    }

    /// <summary>A click on something behind a trap or a pot asks for neither a wound nor a broken pot.</summary>
    [Theory]
    [InlineData("lava", 0, 5)]
    [InlineData("lava", 1, 8)]
    [InlineData("pot", 0, 5)]
    public void Sent_far_away_he_goes_around_what_bars_his_way_or_stops_before_it(string bar, int gaps, int row)
    {
        BarRow(bar, gaps);
        int health = Hero.CurrentHp;
        Hero.thisController.Use(Driver[4, 8]);
        Driver.Run(6);
        Assert.Equal((new Vector2Int(4, row), health), (Cell, Hero.CurrentHp));
        Assert.False(Hero.thisController.IsOnErrand);
    }

    [Theory]
    [InlineData("lava", 4)]
    [InlineData("lava", 8)]
    [InlineData("pot", 4)]
    public void Sent_to_a_trap_or_a_pot_he_stops_beside_the_one_and_breaks_the_other(string bar, int fromRow)
    {
        BarRow(bar);
        Hero.TeleportToGrid(Driver[4, fromRow]);
        int health = Hero.CurrentHp;
        Hero.thisController.Use(Driver[1, 6]);
        Driver.Run(6);
        Assert.Equal(1, GridRepository.Instance.GetManhattanDistance(Hero.ThisGrid, Driver[1, 6]));
        Assert.Null(Driver[1, 6].GridEntity);
        Assert.Equal(health, Hero.CurrentHp);
    }

    [Theory]
    [InlineData(1, true)]
    [InlineData(0.95f, true)]
    [InlineData(0.5f, false)]
    public void Who_needs_no_food_walks_around_it(float health, bool isLeft)
    {
        Hero.HealthSystem.SetCurrentHealth(Hero.HealthSystem.MaxHp * health, 0);
        ItemEntity carrot = ItemEntity.Drop(Driver.Content.Get<Item>("Carrot"), null, new(4, 6, 0), "");
        Driver.Run(1);
        Click(4, 8);
        Driver.Run(2);
        Assert.Equal((new Vector2Int(4, 8), isLeft), (Cell, carrot.IsActive));
    }

    /// <summary>He may still want a blessing from an altar on the other side.</summary>
    [Fact]
    public void Only_a_click_on_the_plate_itself_calls_the_next_wave()
    {
        int called = 0;
        Driver.Find<WaveModeManager>().waveStartEvent += () => called++;
        Driver.Put<WaveModePlatform>("wave-plate", 4, 6);
        Click(4, 8, 2);
        Assert.Equal((new Vector2Int(4, 8), 0), (Cell, called));
        Click(4, 6, 2);
        Assert.Equal((new Vector2Int(4, 6), 1), (Cell, called));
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
        Wall wall = Driver.Put<Wall>("breakable-wall", 4, 6);
        if (what == Meanwhile.Fight)
        {
            Enemy foe = Stand(5, 4);
            Click(5, 4, 0.3f);
            foe.HealthSystem.ForceKill();
        }
        Click(4, 6, 0);
        Driver.StepUntil(() => Hero.CurrentState == CharacterState.Attacking, 1);
        if (what == Meanwhile.Red)
            DangerArea.Show(Hero.ThisGrid, 2);
        else if (what == Meanwhile.Key)
            Driver.Press(Key.A);
        Driver.Run(2);
        Assert.Equal((pickaxes == left, left, false), (wall.IsAlive, bag.Pickaxes, Hero.thisController.IsOnErrand));
    }

    /// <summary>No blow opens a wall in a boss's room. The second click asks for one all the same.</summary>
    [Fact]
    public void Sent_twice_to_a_foe_behind_a_wall_that_never_falls_he_does_not_strike_on_and_on()
    {
        Driver.Find<GameManager>().CurrentRoom = Driver.MakeRoom(RoomType.Boss);
        Enemy foe = Stand(4, 6);
        foreach (Vector2Int side in Grid.Sides)
            Driver.Put<Wall>("breakable-wall", 4 + side.x, 6 + side.y);
        for (int clicks = 0; clicks < 2; clicks++)
        {
            Hero.thisController.Hunt(foe);
            Driver.Run(1.5f);
        }
        Assert.Equal((false, CharacterState.Idle), (Hero.thisController.IsOnErrand, Hero.CurrentState));
    }

    [Theory]
    [InlineData(4)]
    [InlineData(5)]
    public void A_second_click_on_a_foe_breaks_what_bars_the_way_to_him_wherever_he_is_by_then(int column)
    {
        Enemy foe = Stand(4, 8);
        BarRow("pot");
        Click(4, 8, 1);
        Assert.Equal((new Vector2Int(4, 5), true), (Cell, Driver[4, 6].GridEntity is Pot));
        foe.TeleportToGrid(Driver[column, 8]);
        Click(column, 8, 1);
        Assert.False(Driver[4, 6].GridEntity is Pot);
    }

    /// <summary>
    /// The mouse rests, though the view has moved. The first click ends before the pot, the second breaks it.
    /// </summary>
    [Fact]
    public void A_third_click_leads_past_what_has_barred_the_way()
    {
        BarRow("pot");
        Vector2 place = PlaceOf(4, 8);
        for (int clicks = 0; clicks < 3; clicks++)
        {
            Driver.Tap(place, finger: InputEvent.Mouse);
            Driver.Run(1.5f);
        }
        Assert.Equal(new Vector2Int(4, 8), Cell);
    }

    /// <summary>He wants to go on from there, and the view has moved under the mouse.</summary>
    [Fact]
    public void Once_he_has_got_past_what_barred_the_way_a_click_is_read_anew()
    {
        Driver.LayFloor(9, 12);
        BarRow("pot");
        Vector2 place = PlaceOf(4, 7);
        for (int clicks = 0; clicks < 3; clicks++)
        {
            Driver.Tap(place, finger: InputEvent.Mouse);
            Driver.Run(1.5f);
        }
        Assert.Equal(new Vector2Int(4, 7), Cell);
        Grid? pointedAt = GridRepository.Instance.CellAt(Driver.Game.Drawing.Camera.ToWorld(place));
        Assert.NotEqual(Hero.ThisGrid, pointedAt);
        Driver.Tap(place, finger: InputEvent.Mouse);
        Driver.Run(1.5f);
        Assert.Equal(pointedAt, Hero.ThisGrid);
    }

    /// <summary>Something else has felled him, and the mouse rests.</summary>
    [Fact]
    public void A_click_where_a_foe_has_fallen_behind_what_bars_the_way_breaks_it()
    {
        Enemy foe = Stand(4, 8);
        BarRow("pot");
        Vector2 place = PlaceOf(4, 8);
        Driver.Tap(place, finger: InputEvent.Mouse);
        Driver.Run(1);
        foe.HealthSystem.ForceKill();
        Driver.Run(1.5f);
        Driver.Tap(place, finger: InputEvent.Mouse);
        Driver.Run(1);
        Assert.False(Driver[4, 6].GridEntity is Pot);
    }

    /// <summary>He has long forgotten that he was told so.</summary>
    [Theory]
    [InlineData(true)]
    [InlineData(false)]
    public void Who_has_walked_off_or_called_him_off_is_told_once_more_what_bars_the_way(bool isWalk)
    {
        BarRow("pot");
        Click(4, 8, 1);
        if (isWalk)
            Driver.Press(Key.S);
        else
            Click(Cell.x, Cell.y);
        Driver.Run(1);
        Click(4, 8, 1);
        Assert.True(Driver[4, 6].GridEntity is Pot);
        Click(4, 8, 1);
        Assert.False(Driver[4, 6].GridEntity is Pot);
    }

    [Fact]
    public void Who_clicks_on_the_hero_instead_breaks_nothing()
    {
        BarRow("pot");
        Click(4, 8, 1);
        for (int clicks = 0; clicks < 2; clicks++)
            Click(4, 5, 1);
        Assert.Equal((new Vector2Int(4, 5), true), (Cell, Driver[4, 6].GridEntity is Pot));
    }

    [Theory]
    [InlineData("chest", "obstacle", "그리로 가는 길이 없습니다!")]
    [InlineData("pot", "obstacle", "그리로 가는 길이 없습니다!")]
    [InlineData("chest", "push-box", "그리로 가는 길이 없습니다!")]
    [InlineData("chest", "breakable-wall", "막혔습니다! 부수고 가세요.")]
    public void A_click_on_what_is_walled_in_says_why_he_does_not_get_there(string thing, string wall, string why)
    {
        Driver.Put<GridFeature>(thing, 6, 6);
        foreach (Vector2Int side in Grid.Sides)
            Driver.Put<GridFeature>(wall, 6 + side.x, 6 + side.y);
        Click(6, 6);
        Driver.Run(1);
        Assert.Equal(why, Driver.Find<InGameMessageView>().Value);
        Assert.InRange(GridRepository.Instance.GetManhattanDistance(Hero.ThisGrid, Driver[6, 6]), 2, 4);
    }

    [Fact]
    public void Sent_to_a_box_he_stops_beside_it_and_the_next_click_pushes_it()
    {
        SokobanBox box = Driver.Put<SokobanBox>("push-box", 4, 7);
        Click(4, 7, 2);
        Assert.Equal((new Vector2Int(4, 6), Direction.Up), (Cell, Hero.Direction));
        Assert.Same(Driver[4, 7], box.ThisGrid);
        Click(4, 7, 1);
        Assert.Equal((new Vector2Int(4, 6), Driver[4, 8]), (Cell, box.ThisGrid));
    }

    [Fact]
    public void Slime_in_the_only_way_holds_him_up_but_he_gets_there()
    {
        for (int x = -20; x < 20; x++)
            if (GridRepository.Instance.GetGridAt(x, 6) is { IsWalkable: true })
                Driver.Put<SlimeTrap>("slime-pool", x, 6);
        Click(4, 8, 3);
        Assert.Equal((new Vector2Int(4, 8), false), (Cell, Driver[4, 6].HasTrap));
    }

    [Fact]
    public void He_follows_the_foe_that_he_is_to_strike()
    {
        Enemy foe = Stand(4, 7);
        Click(4, 7, 0.3f);
        foe.TeleportToGrid(Driver[7, 4]);
        int health = foe.CurrentHp;
        Driver.StepUntil(() => foe.CurrentHp < health, 3);
    }

    /// <summary>He has clicked once more before he could see that the foe has gone.</summary>
    [Fact]
    public void A_blow_into_the_air_waits_until_the_last_one_is_over()
    {
        Enemy foe = Stand(5, 4);
        Click(5, 4, 0);
        Driver.StepUntil(() => Hero.CurrentState == CharacterState.Attacking, 1);
        foe.TeleportToGrid(Driver[8, 8]);
        Click(5, 4, 0);
        Driver.StepUntil(() => Hero.CurrentState == CharacterState.Idle, 1);
        Driver.StepUntil(() => Hero.CurrentState == CharacterState.Attacking, 0.1f);
    }

    [Fact]
    public void He_stops_when_the_foe_that_he_is_to_strike_has_fallen()
    {
        Enemy foe = Stand(1, 1);
        Click(1, 1);
        Assert.True(Hero.thisController.IsOnErrand);
        foe.HealthSystem.ForceKill();
        Driver.Run(0.5f);
        Vector2Int cell = Cell;
        Driver.Run(2);
        Assert.Equal((cell, false), (Cell, Hero.thisController.IsOnErrand));
    }

    /// <summary>A click beyond it can't make him walk around, and he needs no meal.</summary>
    [Fact]
    public void Food_in_the_only_way_holds_nobody_up_and_stays()
    {
        Driver.EnterRoom();
        for (int row = 0; row < GridRepository.Instance.mapGridSize.y; row++)
            if (row != 4 && GridRepository.Instance.GetGridAt(5, row) is { IsWalkable: true })
                Driver.Put<GridFeature>("obstacle", 5, row);
        ItemEntity carrot = ItemEntity.Drop(Driver.Content.Get<Item>("Carrot"), null, new(5, 4, 0), "");
        Driver.Run(1);
        Click(7, 4, 1);
        Assert.Equal((new Vector2Int(7, 4), false, true), (Cell, Hero.thisController.IsOnErrand, carrot.IsActive));
    }

    [Fact]
    public void He_walks_past_foes_but_waits_before_red_until_it_has_come_down()
    {
        Stand(5, 6);
        for (int x = -20; x < 20; x++)
            if (GridRepository.Instance.GetGridAt(x, 6) is { } cell)
                DangerArea.Show(cell, 2);
        Click(4, 8);
        Driver.Run(1);
        Assert.Equal(new Vector2Int(4, 5), Cell);
        Driver.Run(2);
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
            DangerArea.Show(Driver[x, 6], 2.5f);
        Click(4, 8, 2);
        Assert.Equal(new Vector2Int(4, row), Cell);
        Driver.Run(2);
        Assert.Equal(new Vector2Int(4, 8), Cell);
    }

    /// <summary>Whoever clicks to get away wants no walk through the crowd, and none later either.</summary>
    [Theory]
    [InlineData(0, false, 8)]
    [InlineData(1, false, 5)]
    [InlineData(1, true, 5)]
    public void He_takes_no_long_way_around_foes(int reach, bool isHunt, int row)
    {
        for (int x = 4 - reach; x <= 4 + reach; x++)
            Stand(x, 6);
        if (isHunt)
            Stand(4, 8);
        Click(4, 8, 3);
        Assert.Equal((new Vector2Int(4, row), false), (Cell, Hero.thisController.IsOnErrand));
    }

    /// <summary>He has stopped before red that lands in a second, when it also gets red at his feet.</summary>
    [Theory]
    [InlineData(2, false)]
    [InlineData(0.6f, true)]
    public void Red_at_his_feet_drives_him_into_the_red_before_him_only_if_it_lands_first(float seconds, bool goes)
    {
        for (int x = -20; x < 20; x++)
            if (GridRepository.Instance.GetGridAt(x, 6) is { } cell)
                DangerArea.Show(cell, 2);
        Click(4, 8, 1);
        DangerArea.Show(Driver[4, 5], seconds);
        Driver.Run(0.5f);
        Assert.Equal(goes, Cell.y > 5);
    }

    [Fact]
    public void Out_of_red_all_around_him_he_walks_without_waiting()
    {
        Hero.TeleportToGrid(Driver[4, 8]);
        foreach (Grid cell in new CellSquare(Hero.ThisGrid, 1))
            DangerArea.Show(cell, 2);
        Click(4, 5);
        Assert.InRange(Cell.y, 5, 6);
    }

    /// <summary>He couldn't set out yet, and gets there from where he is then.</summary>
    [Theory]
    [InlineData(4, 3)]
    [InlineData(6, 4)]
    [InlineData(4, 5)]
    public void Sent_to_a_cell_beside_him_he_gets_there_though_he_is_pushed_away(int x, int y)
    {
        Hero.BeginAction(CharacterState.Attacking, 0.6f);
        Hero.thisController.Use(Driver[4, 5]);
        Driver.Run(0.1f);
        Hero.MoveSystem.PushMoveTo(Driver[x, y]);
        Assert.Equal(new Vector2Int(x, y), Cell);
        Driver.Run(3);
        Assert.Equal(new Vector2Int(4, 5), Cell);
    }

    /// <summary>It is red all around. He also wants to go on from there, and that doesn't count any more.</summary>
    [Theory]
    [InlineData(4, 3)]
    [InlineData(5, 5)]
    [InlineData(3, 5)]
    public void Pushed_away_before_several_steps_he_still_gets_to_the_first_cell(int x, int y)
    {
        foreach (Grid cell in new CellSquare(Hero.ThisGrid, 4))
            DangerArea.Show(cell, 5);
        Driver.LetPlayerSee();
        Hero.BeginAction(CharacterState.Attacking, 0.6f);
        Hero.thisController.Use(Driver[4, 5]);
        Driver.Press(Key.W, 0.09f);
        Hero.MoveSystem.PushMoveTo(Driver[x, y]);
        Driver.Run(2);
        Assert.Equal(new Vector2Int(4, 5), Cell);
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
                Driver.Put<GridFeature>(bar, cell.x, cell.y);
            else
                Driver.Put<TrapLava>(bar, cell.x, cell.y);
    }
}
