/*
 * Checks what a mouse click means when a picture is taller than its cell or hides something behind
 * it. xUnit builds a new instance for each test case, so the constructor gives every case its own
 * game with a warrior on cell (4, 4), and Dispose ends it. A test puts things on the grid, clicks
 * at a spot in grid coordinates and lets the game run. It then reads the hero's cell, the cell he
 * faces or the state of the thing.
 */
using System.Numerics;
using Engine;
using Xunit;

public sealed class SeenThingsTests : IDisposable
{
    readonly GameDriver _driver = GameDriver.Start("ground");
    readonly Player _hero;

    public SeenThingsTests()
    {
        ItemManager.Instance.AddPickaxes(99);
        _hero = _driver.Put<Player>("warrior", 4, 4);
        _driver.Open<FixedCanvasManager>();
        _driver.Run(0.2f);
    }

    /// <summary>
    /// This is a cell and not what stands on it, so it still tells what he turned to after a wall
    /// or pot is gone.
    /// </summary>
    Grid? Faced => GridRepository.Instance.GetGridInDirection(_hero.ThisGrid, _hero.Direction);

    public void Dispose() => _driver.Dispose();

    /// <summary>Whoever is about to be struck wants to stand there, and not to hear that foes come first.</summary>
    [Theory]
    [InlineData(false, 5)]
    [InlineData(true, 7)]
    public void While_foes_live_a_click_on_the_floor_behind_an_altar_leads_there(bool hasFoe, int row)
    {
        RoomController room = _driver.MakeRoom(RoomType.Combat);
        if (hasFoe)
            room.RegisterSpawnedEnemy(_driver.Put<Enemy>("sparring-foe", 8, 8), countTowardsClear: true);
        _driver.Find<GameManager>().EnterRoom(room);
        GridEntity altar = _driver.Put<GridEntity>("altar", 4, 6);
        _driver.Run(0.2f);
        Area seen = altar.Object.GetInChildren<Sprite>().Bounds;
        // Cells are centred on whole numbers, so y = 6.6 lies in row 7, on the floor behind the
        // altar. The click only tests a choice between the two if the altar's picture reaches
        // above that point too. Without a foe he ends before the altar in row 5, with one he ends
        // in row 7.
        Assert.True(seen.Most.Y > 6.6f);
        Click(new(4, 6.6f));
        _driver.Run(3);
        Assert.Equal(new Vector2Int(4, row), _hero.ThisGrid.pos);
    }

    /// <summary>
    /// From each side, from near and far, at the edges of the picture, in its middle and at its foot.
    /// </summary>
    [Theory]
    [InlineData("breakable-wall")]
    [InlineData("pot")]
    [InlineData("chest")]
    [InlineData("altar")]
    [InlineData("panic")]
    public void A_click_anywhere_on_a_picture_means_what_it_shows(string name)
    {
        _driver.EnterRoom();
        // Misses are gathered rather than asserted one by one, so a single run names every spot,
        // distance and side that fails.
        var wrong = new List<string>();
        foreach (Vector2Int side in Grid.Sides)
        foreach (int steps in (ReadOnlySpan<int>)[1, 3])
        foreach (
            Vector2 part in (ReadOnlySpan<Vector2>)
                [new(0.5f, 0.97f), new(0.06f, 0.5f), new(0.5f, 0.5f), new(0.9f, 0.15f)]
        )
        {
            GridEntity thing = _driver.Put<GridEntity>(name, 4, 5);
            (thing as Enemy)?.SetAIEnabled(false);
            // With side (1, 0) and 3 steps he starts on (7, 5), with 1 step on (5, 5), right
            // beside the thing.
            _hero.TeleportToGrid(_driver[4 + steps * side.x, 5 + steps * side.y]);
            // He starts out looking past the thing: up when he is to its left or right, otherwise
            // left. So if he faces it in the end, the click has turned him.
            _hero.Direction = side.y == 0 ? Direction.Up : Direction.Left;
            _driver.Run(1);
            Area seen = thing.Object.GetInChildren<Sprite>().Bounds;
            // The part is a fraction of the picture's width and height, counted from its lower
            // left corner: (0.5, 0.97) is the middle of the top edge.
            Click(seen.Least + part * seen.Size);
            _driver.Run(1.5f);
            bool isStruck = thing switch
            {
                Enemy enemy => enemy.HealthSystem.CurrentHp < enemy.HealthSystem.MaxHp,
                Wall or Pot => !thing.IsAlive,
                // Chests and altars open something, or talk.
                _ => true,
            };
            if (!isStruck || Faced != _driver[4, 5])
                wrong.Add($"{part} from {steps} cells at {side}");
            // The altar has offered its blessing.
            UIManager.Instance.ForceCloseAll();
            // Whatever outlived the click must leave both the grid and the scene, since the next
            // round puts a new thing on the same cell.
            if (thing.IsAlive)
            {
                thing.GridClear();
                thing.Object.Destroy();
            }
        }
        Assert.Empty(wrong);
    }

    /// <summary>
    /// The hero starts two columns and two rows away from her. It doesn't matter from which side he
    /// comes, only that he ends up facing her cell.
    /// </summary>
    [Theory]
    [InlineData(0.5f, 0.97f)]
    [InlineData(0.06f, 0.5f)]
    [InlineData(0.9f, 0.1f)]
    public void A_click_anywhere_on_a_person_leads_to_her(float right, float up)
    {
        _driver.EnterRoom();
        Area seen = _driver.Put<NamedFeature>("hazel", 6, 6).Object.GetInChildren<Sprite>().Bounds;
        Click(seen.Least + new Vector2(right, up) * seen.Size);
        _driver.Run(2);
        Assert.Equal(_driver[6, 6], Faced);
    }

    /// <summary>The golden gate in a pocket is taller than its cell, and hides the wall behind it.</summary>
    [Theory]
    [InlineData(true)]
    [InlineData(false)]
    public void A_wall_behind_a_gate_is_struck_unless_a_way_leads_to_the_gate(bool isShutIn)
    {
        _driver.Put<GridCover>("golden-elevator", 4, 6);
        Wall behind = _driver.Put<Wall>("breakable-wall", 4, 7);
        // The walls go left, right and below the gate. If it isn't shut in, the one below at (4,
        // 5) is left out, and he can walk in from there.
        foreach (Vector2Int side in (ReadOnlySpan<Vector2Int>)[new(-1, 0), new(1, 0), new(0, -1)])
            if (isShutIn || side.x != 0)
                _driver.Put<Wall>("breakable-wall", 4 + side.x, 6 + side.y);
        Click(new(4, 6.9f));
        _driver.Run(3);
        // Either he stands on the gate and the wall behind is whole, or the gate is out of reach
        // and the same click has broken that wall.
        Assert.Equal((!isShutIn, !isShutIn), (_hero.ThisGrid == _driver[4, 6], behind.IsAlive));
    }

    /// <summary>The gate stands in a niche above that wall, and the altar before it.</summary>
    [Theory]
    [InlineData("golden-elevator", 5, 5.2f, 0)]
    [InlineData("altar", 7, 7.2f, 1)]
    public void A_click_on_the_wall_beside_a_thing_leads_to_the_thing(string name, int wall, float y, int steps)
    {
        _driver.EnterRoom();
        _driver.Put<Component>(name, 6, 6);
        foreach (int column in (ReadOnlySpan<int>)[5, 6, 7])
            // Room walls stand on no floor.
            _driver[column, wall].GridTile?.GridClear();
        _driver.Run(1);
        // The y values 5.2 and 7.2 fall into the wall's row, not into row 6 where the thing is. He
        // ends on the gate itself, at distance 0, but beside the altar, at distance 1.
        Click(new(6, y));
        _driver.Run(3);
        Assert.Equal(steps, GridRepository.Instance.GetManhattanDistance(_hero.ThisGrid, _driver[6, 6]));
    }

    [Theory]
    [InlineData(true)]
    [InlineData(false)]
    public void The_second_click_on_what_lies_behind_a_wall_strikes_the_wall(bool isMouseStill)
    {
        _driver.Put<GridFeature>("chest", 4, 7);
        foreach (Vector2Int side in Grid.Sides)
            _driver.Put<Wall>("breakable-wall", 4 + side.x, 7 + side.y);
        var wall = (Wall)_driver[4, 6].GridEntity;
        // The spot on the canvas is taken before he walks, so that a mouse that stays still can
        // click the very same point later.
        Vector2 place = _driver.Game.Drawing.Camera.ToCanvas(new(4, 7));
        Click(new(4, 7));
        _driver.Run(2);
        // The message says that the way is blocked and has to be broken open. The first click
        // brings only this, and the wall on his side of the chest stands with a durability of 2.
        Assert.Equal(
            ("막혔습니다! 부수고 가세요.", 2),
            (_driver.Find<InGameMessageView>().Value, wall.CurrentDurability)
        );
        if (isMouseStill)
            _driver.Tap(place, finger: InputEvent.Mouse);
        else
            Click(new(4, 7));
        _driver.Run(1);
        Assert.False(wall.IsAlive);
    }

    /// <summary>
    /// The spot is turned into canvas coordinates at the time of the click, so it follows the view
    /// if that has moved.
    /// </summary>
    void Click(Vector2 at) => _driver.Tap(_driver.Game.Drawing.Camera.ToCanvas(at), finger: InputEvent.Mouse);
}
