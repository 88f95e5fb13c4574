/// <summary>
/// Lays an X around the given middle, which is itself left out unless includeEnemyGrid is set.
/// </summary>
public sealed class CasterNearestEnemyXRangeTargetingModule : NearestEnemyTargetingModule
{
    public int xRadius = 1;
    public bool includeEnemyGrid;

    protected override List<Grid> ShapeAround(Grid middle) =>
        GridQuery.GetXGrids(middle, xRadius, cell => includeEnemyGrid || cell != middle);
}
