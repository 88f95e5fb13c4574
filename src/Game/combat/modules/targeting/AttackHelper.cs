/*
 * Turns a targeting type and an area into one cell, or null when nothing qualifies. FindTargetGrid
 * first settles the middle, which is the standard cell or one moved by the area's offset. Then it
 * returns that cell, ranks or draws among the foes around it, or draws a random cell from
 * FindGridsInArea. The area's shape matters only for drawn cells. Nothing is stored between calls.
 */
using Engine;

/// <summary>
/// Picks a cell, or the characters in an area. No attack of this game uses it; it is there for others who build on the
/// game.
/// </summary>
public static class AttackHelper
{
    /// <summary>Cells without a floor don't count.</summary>
    public static List<Grid> FindGridsInArea(Grid? centerGrid, AreaData areaData, int plusRange)
    {
        int range = areaData.areaRange + plusRange;
        return areaData.shapeType switch
        {
            AttackShapeType.Box => GridQuery.GetMatrixGrids(centerGrid, range, HasFloor),
            AttackShapeType.Cross => GridQuery.GetCrossGrids(centerGrid, range, HasFloor),
            _ => centerGrid is not null && HasFloor(centerGrid) ? [centerGrid] : [],
        };
    }

    /// <summary>
    /// Searches a square whatever the area's shape, and ignores its offset, so the caller has to
    /// move the middle first.
    /// </summary>
    public static List<Character> FindOtherFactionCharactersInArea(
        Grid? centerGrid,
        AreaData targetingArea,
        Faction faction
    ) =>
        GridQuery.GetMatrixCharacters(centerGrid, targetingArea.areaRange, character =>
            character.HealthSystem.Faction != faction
        );

    /// <summary>
    /// With standardGrid at (5, 5) and an areaOffset of (2, 0), RandomLocationWorldOffset draws
    /// around (7, 5) whichever way the caster faces.
    /// </summary>
    public static Grid? FindTargetGrid(
        TargetingType targetingType,
        AreaData areaData,
        Grid? standardGrid,
        Direction facingDirection,
        Faction myFaction
    )
    {
        return targetingType switch
        {
            TargetingType.Self => standardGrid,
            TargetingType.LocalOffset => Offset(),
            // Distances count from the caster, not from the middle of the area.
            TargetingType.NearestEnemy => Enemies().MinBy(Distance)?.ThisGrid,
            TargetingType.FarthestEnemy => Enemies().MaxBy(Distance)?.ThisGrid,
            TargetingType.RandomEnemy => Any(Enemies())?.ThisGrid,
            TargetingType.RandomLocationSelf => AnyPlace(standardGrid),
            TargetingType.RandomLocationLocalOffset => AnyPlace(Offset()),
            TargetingType.RandomLocationWorldOffset => AnyPlace(
                standardGrid is null ? null : GridRepository.Instance.GetGridAt(standardGrid.pos + areaData.areaOffset)
            ),
            _ => null,
        };

        Grid? Offset() => GridQuery.GetGridFromLocalOffset(standardGrid, facingDirection, areaData.areaOffset);
        // Without a cell at the offset the list is empty, so the nearest, farthest and random
        // choices all give null instead of failing.
        List<Character> Enemies() =>
            Offset() is { } middle ? FindOtherFactionCharactersInArea(middle, areaData, myFaction) : [];
        int Distance(Character character) =>
            GridRepository.Instance.GetManhattanDistance(standardGrid, character.ThisGrid);
        // Cells held by something that stops projectiles are dropped before the draw, so the
        // result can be null even where there is floor.
        Grid? AnyPlace(Grid? middle) =>
            Any(FindGridsInArea(middle, areaData, 0).FindAll(grid => grid.GridEntity is not IStopsProjectiles));
    }

    /// <summary>
    /// Tests for an empty list first, so Pick gets at least one entry.
    /// </summary>
    static T? Any<T>(List<T> all)
        where T : class => all.Count == 0 ? null : Game.Of<IChance>().Pick(all);

    static bool HasFloor(Grid grid) => grid.GridTile is not null;
}

public enum TargetingType
{
    Self = 0,
    LocalOffset = 1,
    NearestEnemy = 2,
    FarthestEnemy = 3,
    RandomEnemy = 4,
    RandomLocationSelf = 5,
    RandomLocationLocalOffset = 6,
    RandomLocationWorldOffset = 7,
}
