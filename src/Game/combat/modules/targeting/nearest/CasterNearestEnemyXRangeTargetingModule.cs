using System.Numerics;

public sealed class CasterNearestEnemyXRangeTargetingModule : NearestEnemyTargetingModule
{
    public int xRadius = 1;
    public bool includeEnemyGrid;

    protected override void AddShape(List<Vector3> places, Grid middle)
    {
        if (includeEnemyGrid) Add(places, middle);
        ArmsTargetingModule.AddDiagonals(places, middle, xRadius);
    }
}
