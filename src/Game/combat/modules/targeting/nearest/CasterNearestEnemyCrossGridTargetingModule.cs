/// <summary>
/// Lays a cross around the given middle, which is itself left out unless includeEnemyGrid is set.
/// </summary>
public sealed class CasterNearestEnemyCrossGridTargetingModule : NearestEnemyTargetingModule
{
    public int crossRadius = 1;
    public bool includeEnemyGrid;

    protected override List<Grid> ShapeAround(Grid middle) =>
        GridQuery.GetCrossGrids(middle, crossRadius, cell => includeEnemyGrid || cell != middle);
}
