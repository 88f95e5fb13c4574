/*
 * Checks on a 5 × 5 floor how many cells AttackHelper counts into an area and which single cell it
 * picks for each way of targeting. Each row builds its own ground and disposes of it.
 */
using Xunit;

public sealed class AttackHelperTests
{
    /// <summary>
    /// Range 2 makes a 3 × 3 box, which the hole at (2, 3) cuts from 9 cells to 8. A cross has arms
    /// from range 1 on: 5 - 1 = 4. An unknown shape keeps one cell.
    /// </summary>
    [Theory]
    [InlineData(AttackShapeType.Box, 0, 0)]
    [InlineData(AttackShapeType.Box, 1, 1)]
    [InlineData(AttackShapeType.Box, 2, 8)]
    [InlineData(AttackShapeType.Cross, 1, 4)]
    [InlineData((AttackShapeType)7, 3, 1)]
    public void An_area_has_so_many_cells_with_a_floor(AttackShapeType shape, int range, int cells)
    {
        using var ground = GameDriver.Start("ground").LayFloor(5, 5);
        ground[2, 3].GridTile = null;
        Assert.Equal(
            cells,
            AttackHelper.FindGridsInArea(ground[2, 2], new() { shapeType = shape, areaRange = range }, 0).Count
        );
    }

    // Enemies at (2, 4) and (4, 4) in the area around (3, 4); the hero at (4, 2) looks up, so the offset is as written.
    [Theory]
    [InlineData(TargetingType.Self, 4, 2)]
    [InlineData(TargetingType.LocalOffset, 3, 4)]
    [InlineData(TargetingType.NearestEnemy, 4, 4)]
    [InlineData(TargetingType.FarthestEnemy, 2, 4)]
    [InlineData(TargetingType.RandomEnemy, 2, 4)]
    [InlineData(TargetingType.RandomLocationWorldOffset, 2, 3)]
    [InlineData((TargetingType)99, -1, -1)]
    public void A_cell_is_chosen_as_seen_from_the_caster(TargetingType type, int x, int y)
    {
        using var ground = GameDriver.Start("ground").LayFloor(5, 5);
        // With 0 the first candidate is drawn: the enemy at (2, 4), or (2, 3) as the first cell of
        // the area.
        ground.Game.Add<IChance>(new FixedChance(0));
        ground.PutEnemy(2, 4);
        ground.PutEnemy(4, 4);
        ground.PutHero(4, 2);
        Grid? found = AttackHelper.FindTargetGrid(
            type,
            new() { areaRange = 2, areaOffset = new(-1, 2) },
            ground[4, 2],
            Direction.Up,
            Faction.Player
        );
        // No cell reads as (-1, -1), which the unknown type has to give.
        Assert.Equal((x, y), (found?.x ?? -1, found?.y ?? -1));
    }
}
