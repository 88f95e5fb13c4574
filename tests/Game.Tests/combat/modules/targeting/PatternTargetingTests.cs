/*
 * Checks the modules that hit a fixed pattern around a caster or target: neighbours,
 * checkerboards, crosses, lines and offsets. Each runs on a small floor, and Pictures.Draw turns
 * the result into text that shows both the cells and their order. The Middle rows serve twice:
 * once for the pictures and once for a hero who stands on no cell. Further tests cover the edge of
 * the floor, the four facings, walls, holes and an enemy that has moved. The line between "none",
 * a null result, and "empty", a result without places, is part of what is checked.
 */
using Xunit;

/// <summary>Somebody stands in the middle of 5 × 5 cells and looks to the right, if nothing else is said.</summary>
public sealed class PatternTargetingTests
{
    [Theory, MemberData(nameof(Middle))]
    public void Each_pattern_has_its_cells_in_their_order(BaseTargetingModule module, string cells)
    {
        using var ground = GameDriver.Start("ground").LayFloor(5, 5);
        // Makes the random choice among offsets repeatable. With 0 the candidates come out in the
        // order they are written.
        ground.Game.Add<IChance>(new FixedChance(0));
        Player hero = ground.PutHero(2, 2);
        hero.Direction = Direction.Right;
        // The hero is both caster and target, so Caster... and Target... modules share the same
        // middle, (2, 2).
        Assert.Equal(cells, Pictures.Draw(module, hero, hero));
    }

    /// <summary>
    /// Neighbours and checkerboards are numbered by column from the left, each from the bottom up.
    /// Crosses go outward ring by ring: up, down, left, right. An X starts at the upper right, and
    /// a star takes the cross before the X. Cells off the floor are dropped without a number. At
    /// radius 0 or below a cross or an X falls back to its middle, while a star or neighbours give
    /// null.
    /// </summary>
    public static TheoryData<BaseTargetingModule, string> Middle =>
        new()
        {
            { new CasterAdjacentGridTargetingModule(), "..... .358. .2.7. .146. ....." },
            {
                new CasterAdjacentGridTargetingModule { includeDiagonal = false },
                "..... ..3.. .1.4. ..2.. ....."
            },
            {
                new CasterAdjacentGridTargetingModule { range = 2, excludeEdges = true },
                "..8.. .47b. 13.ac .269. ..5.."
            },
            {
                new CasterAdjacentGridTargetingModule
                {
                    // The ring at distance 2 has 25 - 9 = 16 cells. The middle column and row take
                    // two each, which leaves 12, so the last is c.
                    range = 2,
                    innerExcludeRange = 1,
                    excludeCenterColumn = true,
                    excludeCenterRow = true,
                },
                "46.8c 3...b ..... 2...a 15.79"
            },
            {
                new CasterAdjacentGridTargetingModule { range = 0 },
                "none"
            },
            {
                new TargetAdjacentGridTargetingModule { excludeCenterRow = true },
                "..... .246. ..... .135. ....."
            },
            {
                new CasterCheckerboardGridTargetingModule { range = 1 },
                "..... .2.5. ..3.. .1.4. ....."
            },
            {
                new CasterCheckerboardGridTargetingModule { range = 1, includeOrigin = false },
                "..... .2.4. ..... .1.3. ....."
            },
            {
                new CasterCheckerboardGridTargetingModule { range = 1, selectEvenParity = false },
                "..... ..3.. .1.4. ..2.. ....."
            },
            {
                new CasterCheckerboardGridTargetingModule { range = 0 },
                "..... ..... ..1.. ..... ....."
            },
            {
                new CasterCrossGridTargetingModule { radius = 2 },
                "..5.. ..1.. 73.48 ..2.. ..6.."
            },
            {
                new TargetCrossGridTargetingModule { radius = -1 },
                "..... ..... ..1.. ..... ....."
            },
            {
                new CasterXGridTargetingModule { radius = 3 },
                "7...5 .3.1. ..... .4.2. 8...6"
            },
            {
                new TargetXGridTargetingModule { radius = 0 },
                "..... ..... ..1.. ..... ....."
            },
            { new CasterStarGridTargetingModule(), "..... .715. .3.4. .826. ....." },
            {
                new CasterStarGridTargetingModule { radius = 0 },
                "none"
            },
            {
                new CasterLineGridTargetingModule { distance = 5 },
                "..... ..... ..... ..1.. ..2.."
            },
            {
                new CasterLineGridTargetingModule { distance = 1, targettingDirection = TargettingDirection.Local },
                "..... ..... ...1. ..... ....."
            },
            {
                new CasterLineGridTargetingModule { worldDirection = Direction.UpLeft },
                "none"
            },
            {
                new TargetLineGridTargetingModule { distance = 2 },
                "..... ..... ...12 ..... ....."
            },
            {
                new CasterOffsetGridTargetingModule { offset = new(1, 2) },
                "...1. ..... ..... ..... ....."
            },
            {
                new CasterTargetOffsetGridTargetingModule
                {
                    // Facing right turns (x, y) into (y, -x): (1, 2) becomes (2, -1), which is the
                    // cell (4, 1).
                    offset = new(1, 2),
                    targettingDirection = TargettingDirection.Local,
                },
                "..... ..... ..... ....1 ....."
            },
            {
                new CasterOffsetGridTargetingModule { offset = new(3, 0) },
                "empty"
            },
            {
                new CasterMultiOffsetGridTargetingModule { offsets = [new(0, 1), new(9, 9), new(-1, 0)] },
                "..... ..1.. .2... ..... ....."
            },
            {
                new CasterMultiOffsetGridTargetingModule
                {
                    // (0, 1) turns into (1, 0) and (-1, 0) into (0, 1). The numbers follow the
                    // order of the list, not the place on the floor.
                    offsets = [new(0, 1), new(-1, 0)],
                    targettingDirection = TargettingDirection.Local,
                },
                "..... ..2.. ...1. ..... ....."
            },
            { new CasterMultiOffsetGridTargetingModule(), "none" },
            {
                new CasterRandomMultiOffsetGridTargetingModule
                {
                    // Two of three candidates are drawn, and with a chance of 0 they are the first
                    // two.
                    candidateOffsets = [new(0, 1), new(1, 0), new(0, -1)],
                    pickCount = 2,
                },
                "..... ..1.. ...2. ..... ....."
            },
            {
                new CasterRandomMultiOffsetGridTargetingModule
                {
                    // Here a count of 0 means all candidates, unlike in the random searches around
                    // a target, where it gives null.
                    candidateOffsets = [new(0, 1), new(1, 0), new(0, -1)],
                    pickCount = 0,
                },
                "..... ..1.. ...2. ..3.. ....."
            },
            { new CasterSelfTargetingModule(), "..... ..... ..1.. ..... ....." },
            { new TargetSelfTargetingModule(), "..... ..... ..1.. ..... ....." },
            { new TargetSelfPositionTargetingModule(), "..... ..... ..1.. ..... ....." },
        };

    /// <summary>
    /// On a floor of one cell nothing but the middle is left. A cross and an X fall back to it,
    /// while a star and neighbours find nothing and return null.
    /// </summary>
    public static TheoryData<BaseTargetingModule, string> Corner =>
        new()
        {
            { new CasterCrossGridTargetingModule(), "1" },
            { new CasterXGridTargetingModule(), "1" },
            { new CasterStarGridTargetingModule(), "none" },
            { new CasterAdjacentGridTargetingModule(), "none" },
        };

    [Theory, MemberData(nameof(Corner))]
    public void Where_all_arms_lie_outside_a_cross_hits_its_middle(BaseTargetingModule module, string cells)
    {
        using var ground = GameDriver.Start("ground").LayFloor(1, 1);
        Assert.Equal(cells, Pictures.Draw(module, ground.PutHero(0, 0)));
    }

    /// <summary>
    /// The offset is written for someone who looks up. From (1, 2) down makes (-1, -2), left (-2,
    /// 1) and right (2, -1). For the other directions there is no turn, and so no result.
    /// </summary>
    [Theory]
    [InlineData(Direction.Up, "...1. ..... ..... ..... .....")]
    [InlineData(Direction.Down, "..... ..... ..... ..... .1...")]
    [InlineData(Direction.Left, "..... 1.... ..... ..... .....")]
    [InlineData(Direction.Right, "..... ..... ..... ....1 .....")]
    [InlineData(Direction.UpLeft, "none")]
    [InlineData(Direction.Common, "none")]
    public void Offsets_turn_with_the_caster(Direction facing, string cells)
    {
        using var ground = GameDriver.Start("ground").LayFloor(5, 5);
        Player hero = ground.PutHero(2, 2);
        hero.Direction = facing;
        var module = new CasterMultiOffsetGridTargetingModule
        {
            offsets = [new(1, 2)],
            targettingDirection = TargettingDirection.Local,
        };
        Assert.Equal(cells, Pictures.Draw(module, hero));
        // A direction without a turn makes the module with a list return null, while the one with
        // a single offset returns a result without places. Callers have to expect both.
        if (cells == "none")
            Assert.Equal(
                "empty",
                Pictures.Draw(
                    new CasterOffsetGridTargetingModule
                    {
                        offset = new(1, 2),
                        targettingDirection = TargettingDirection.Local,
                    },
                    hero
                )
            );
    }

    [Fact]
    public void A_checkerboard_leaves_out_walls_and_holes()
    {
        using var ground = GameDriver.Start("ground").LayFloor(5, 5);
        // The rock at (1, 1) and the hole at (3, 3) are both on cells of the pattern, so 2 of 5
        // cells drop out and the rest are numbered without a gap.
        ground.Put(new Rock(), 1, 1);
        ground[3, 3].GridTile = null;
        Player hero = ground.PutHero(2, 2);
        Assert.Equal(
            "..... .1... ..2.. ...3. .....",
            Pictures.Draw(new CasterCheckerboardGridTargetingModule { range = 1 }, hero)
        );
        // With both filters off the full pattern is back, even the cell that has no tile.
        Assert.Equal(
            "..... .2.5. ..3.. .1.4. .....",
            Pictures.Draw(
                new CasterCheckerboardGridTargetingModule
                {
                    range = 1,
                    onlyWalkable = false,
                    excludeWallEntity = false,
                },
                hero
            )
        );
    }

    [Fact]
    public void An_enemy_that_walked_away_still_aims_around_its_first_cell()
    {
        using var ground = GameDriver.Start("ground").LayFloor(5, 5);
        Enemy enemy = ground.PutEnemy(1, 1);
        // Leaves the old cell before taking the new one. Counted from (4, 4) the offset would lead
        // off the floor, so a hit at (2, 1) can only come from the first cell, (1, 1).
        enemy.GridClear();
        enemy.SetGrid(ground[4, 4]);
        Assert.Equal(
            "..... ..... ..... ..1.. .....",
            Pictures.Draw(new SpawnMultiOffsetGridTargetingModule { offsets = [new(1, 0)] }, enemy)
        );
    }

    [Fact]
    public void Whoever_is_on_no_cell_only_has_himself()
    {
        using var ground = GameDriver.Start("ground").LayFloor(5, 5);
        Player hero = ground.PutHero(2, 2);
        // The hero keeps its object and its position but belongs to no cell from here on, so
        // modules that start from a cell have no middle.
        hero.GridClear();
        hero.Object.Position = new(7, 8);
        var aim = new TargetingContext(hero.Object, hero.Object, default);
        // Uses the Middle rows for their modules only. A new row whose module isn't named in one
        // of the branches has to return null here.
        foreach ((BaseTargetingModule module, _) in Middle.Select(row => row.Data))
            if (module is CasterOffsetGridTargetingModule)
                Assert.Empty(module.FindTargets(aim).Positions);
            else if (module is CasterSelfTargetingModule or TargetSelfTargetingModule)
                Assert.Equal([hero], module.FindTargets(aim).Targets);
            else if (module is TargetSelfPositionTargetingModule)
            {
                // The position is that of the object itself, though (7, 8) is far off the floor.
                // With neither caster nor target, the point of the context is returned instead.
                Assert.Equal([new(7, 8, 0)], module.FindTargets(aim).Positions);
                Assert.Equal([new(1, 2, 3)], module.FindTargets(new(null, null, new(1, 2, 3))).Positions);
            }
            else
                Assert.Null(module.FindTargets(aim));
    }

    /// <summary>
    /// Being something that stops projectiles is enough for the checkerboard to treat it as a wall.
    /// </summary>
    sealed class Rock : GridEntity, IStopsProjectiles;
}
