/*
 * Tests of enemies that fill several cells: which cells they hold when they are placed, step, are
 * pushed or die, how the floor shows it and where they can be struck. The cells are the truth
 * here, so the tests ask each one for its GridEntity instead of trusting the enemy. Make builds an
 * enemy that stands nowhere until Initialize succeeds, and CellsOf writes down what it holds as
 * short text. Act drives the crowd test, in which random moves must not break the count of held
 * cells.
 */
using Engine;
using Xunit;

public sealed class FootprintTests
{
    /// <summary>
    /// Each pair of digits is a column and a row. With 1, 1 as its cell, a side of 2 reaches one
    /// cell further up or right, and a side of 3 reaches one cell to both sides.
    /// </summary>
    [Theory]
    [InlineData(2, 2, "11 12 21 22")]
    [InlineData(3, 1, "01 11 21")]
    [InlineData(1, 3, "10 11 12")]
    public void A_large_enemy_stands_on_all_its_cells_or_on_none(int width, int height, string cells)
    {
        using var ground = GameDriver.Start("ground").LayFloor(5, 5);
        Enemy large = Make(ground, new(width, height));
        Assert.True(large.Initialize(ground[1, 1]));
        Assert.Equal(cells, CellsOf(ground, large));
        // In the corner, a part of it would stand outside of the floor.
        Assert.False(large.Initialize(ground[4, 4]));
        // A failed start must also free the cells of the earlier one, so that nothing is held
        // halfway.
        Assert.Equal("", CellsOf(ground, large));
        // One blocked cell is enough to refuse the whole body.
        ground.Put(new GridFeature(), 1, 1);
        Assert.False(large.Initialize(ground[1, 1]));
        Assert.Equal("", CellsOf(ground, large));
    }

    /// <summary>
    /// The picture of a large foe covers others. Some vanish and appear elsewhere, and most have lived before.
    /// </summary>
    [Theory]
    [InlineData("king-slime", 3)]
    [InlineData("dorazodav", 9)]
    [InlineData("ghoul", 0)]
    public void The_floor_shows_which_cells_a_large_enemy_fills(string name, int cells)
    {
        using var ground = GameDriver.Start("ground");
        ground.Put<Player>("warrior", 0, 0);
        Enemy foe = ground.Put<Enemy>(name, 4, 4);
        // The first body goes back to the pool and is taken out again, so the checks run on a
        // second life, where shades could have been lost or doubled.
        foe.GridClear();
        Pool.Return(foe.Object);
        foe = ground.Put<Enemy>(name, 4, 4);
        foe.SetAIEnabled(false);
        Assert.Equal(cells, ShadedIn("Idle"));
        // While it has vanished, no cell may be shaded, and its return must bring back the same
        // number.
        Assert.Equal(0, ShadedIn("Disappear"));
        Assert.Equal(cells, ShadedIn("Idle"));
        foe.GridClear();
        Assert.Equal(0, Shaded());

        int ShadedIn(string state)
        {
            foe.Animator.Play(state);
            // The shades get half a second to follow the new state before they are counted.
            ground.Run(0.5f);
            return Shaded();
        }

        // Draws the shades into an empty list and counts the sprites. A shade that exists but
        // draws nothing therefore counts as 0.
        int Shaded()
        {
            var drawn = new SpriteList();
            foreach (FilledCells shade in ground.FindAll<FilledCells>())
                shade.Draw(drawn, new View(default, 100));
            return drawn.Sprites.Length;
        }
    }

    [Fact]
    public void A_step_frees_and_enters_only_what_changes()
    {
        using var ground = GameDriver.Start("ground").LayFloor(5, 5);
        List<string> told = [];
        for (int x = 0; x < 5; x++)
        for (int y = 0; y < 5; y++)
        {
            // The tile that is there has to go first, so that a Plate can take its place and
            // report who comes and goes.
            ground[x, y].GridTile.GridClear();
            ground.Put(new Plate { Told = told }, x, y);
        }
        // The step below leads onto this cell and succeeds, so something softly breakable doesn't
        // bar the way.
        ground.Put(new GridFeature { breakType = BreakType.SoftBreakable }, 3, 2);
        Enemy large = Make(ground, new(2, 2));
        Assert.True(large.Initialize(ground[1, 1]));
        // Entering the first four cells was reported too and isn't part of the step.
        told.Clear();

        Assert.True(large.PerformMoveAction(ground[2, 1]));
        // During a step it holds the old and the new cells together: 4 + 4 - 2 shared ones = 6.
        Assert.Equal("11 12 21 22 31 32", CellsOf(ground, large));
        // A step takes 0.4 s. After 0.25 s the old column is free, and after 0.5 s the new one has
        // been entered. 21 and 22 belong to both places and report nothing.
        ground.Run(0.25f);
        Assert.Equal("21 22 31 32", CellsOf(ground, large));
        Assert.Equal(["left 11", "left 12"], told);
        ground.Run(0.25f);
        Assert.Equal(["left 11", "left 12", "entered 31", "entered 32"], told);

        // Half of it would stand in a wall.
        ground.Put(new GridFeature(), 4, 2);
        // On 3, 1 it would also need 4, 2, where the wall is. A refused push must leave its cells
        // as they were.
        large.MoveSystem.PushMoveTo(ground[3, 1]);
        Assert.Equal("21 22 31 32", CellsOf(ground, large));
        large.HealthSystem.ForceKill();
        Assert.Equal("", CellsOf(ground, large));
    }

    [Fact]
    public void In_a_moving_crowd_each_enemy_holds_exactly_its_own_cells()
    {
        const int Width = 9,
            Height = 13;
        using var ground = GameDriver.Start("ground").LayFloor(Width, Height);
        // A fixed seed gives the same moves in each run, so a failure can be repeated.
        var chance = new SeededChance(3);
        // The two remainders together give all six sizes from 1 by 1 to 3 by 2.
        Enemy[] crowd = [.. Enumerable.Range(0, 14).Select(i => Make(ground, new(1 + i % 3, 1 + i % 2)))];
        for (int step = 0; step < 20 * Clock.StepsPerSecond; step++)
        {
            foreach (Enemy one in crowd)
                if (one.ThisGrid is null)
                    one.Initialize(Anywhere());
                else
                    Act(one, chance, Anywhere);
            ground.Game.Step();
            foreach (Enemy one in crowd)
            {
                // From the middle cell the query must reach all 13 rows, or cells held at the edge
                // would be missed.
                int held = GridQuery.GetMatrixGrids(ground[4, 6], 7).Count(cell => cell.GridEntity == one),
                    size = one.ThisGrid is null ? 0 : one.data.gridSize.x * one.data.gridSize.y;
                // While it leaves a cell it must be moving and hold more than its size, such as 2
                // cells for a body of 1. Otherwise it holds exactly its size, which is 0 when it
                // stands nowhere.
                if (one.IsLeavingGrid ? held <= size || !one.MoveSystem.IsMoving : held != size)
                    Assert.Fail($"Step {step}: one of {one.data.gridSize} on {one.ThisGrid} holds {held} cells.");
            }
        }

        Grid Anywhere() => ground[chance.Next(0, Width), chance.Next(0, Height)];
    }

    /// <summary>
    /// The hero stands one row below and strikes upwards. The body reaches from column 2 to column
    /// 6 around its cell in column 4, so column 7 is just beside it.
    /// </summary>
    [Theory]
    [InlineData(2, true)]
    [InlineData(4, true)]
    [InlineData(6, true)]
    [InlineData(7, false)]
    public void A_large_enemy_is_hit_on_any_of_its_cells(int column, bool isStruck)
    {
        using var ground = GameDriver.Start("ground").LayFloor(9, 9);
        Enemy wide = ground.Put<Enemy>("potraken", 4, 6);
        wide.aiMachine.OnDisableAI();
        Player hero = ground.Put<Player>("warrior", column, 5);
        hero.Direction = Direction.Up;
        Assert.True(hero.PerformAttackAction(hero.normalAttack));
        ground.Run(1);
        Assert.Equal(isStruck, wide.CurrentHp < wide.MaxHp);
    }

    /// <summary>Mostly does nothing, often takes a step, and now and then whatever else moves a body.</summary>
    static void Act(Enemy one, IChance chance, Func<Grid> anywhere)
    {
        // Of 600 numbers, 60 ask for a step, six ask for one rare event each, and the rest do
        // nothing. Results are ignored, because a refused move is as good a test as one that
        // succeeds.
        switch (chance.Next(0, 600))
        {
            case < 60:
                Direction way = (Direction)chance.Next(0, 4);
                // At the edge of the floor there is no next cell, and the step is left out.
                if (GridRepository.Instance.GetGridInDirection(one.ThisGrid, way) is { } next)
                    one.PerformMoveAction(next);
                break;
            case 60:
                one.PerformDashAction((Direction)chance.Next(0, 4), 3, 4);
                break;
            case 61:
                one.MoveSystem.PushMoveTo(anywhere());
                break;
            case 62:
                one.PerformTeleportAction(anywhere());
                break;
            case 63:
                one.PerformJumpAction(anywhere(), 0.5f, 1);
                break;
            case 64:
                one.CancelCurrentAction();
                break;
            case 65:
                one.HealthSystem.ForceKill();
                break;
        }
    }

    /// <summary>
    /// The step of 0.4 s is what the times in the step test rely on. Callers go on using the object
    /// after its death, and the crowd test even starts it again.
    /// </summary>
    static Enemy Make(GameDriver ground, Vector2Int size) =>
        ground.Make(
            new Enemy
            {
                isRemainCorpse = true,
                data = new()
                {
                    maxHp = 100,
                    stepSeconds = 0.4f,
                    gridSize = size,
                },
            }
        );

    /// <summary>
    /// Lists the held cells column by column as the tests expect them, and gives an empty text if
    /// there are none. One digit each is enough on a floor of 5 by 5.
    /// </summary>
    static string CellsOf(GameDriver ground, Enemy enemy) =>
        string.Join(
            ' ',
            GridQuery
                .GetMatrixGrids(ground[2, 2], 3, cell => cell.GridEntity == enemy)
                .Select(cell => $"{cell.x}{cell.y}")
        );

    /// <summary>
    /// Writes into a list that all plates share, so the order across different cells can be checked
    /// too.
    /// </summary>
    sealed class Plate : GridTile
    {
        public required List<string> Told { get; init; }

        public override void OnCharacterEnter(Character character) =>
            Told.Add($"entered {GridPosition.x}{GridPosition.y}");

        public override void OnCharacterLeave(Character character) =>
            Told.Add($"left {GridPosition.x}{GridPosition.y}");
    }
}
