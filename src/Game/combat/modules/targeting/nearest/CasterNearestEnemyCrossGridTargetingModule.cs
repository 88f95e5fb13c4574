using System.Numerics;

public sealed class CasterNearestEnemyCrossGridTargetingModule : NearestEnemyTargetingModule
{
    public int crossRadius = 1;
    public bool includeEnemyGrid;

    protected override void AddShape(List<Vector3> places, Grid middle)
    {
        if (includeEnemyGrid) Add(places, middle);
        ArmsTargetingModule.AddCross(places, middle, crossRadius);
    }
}
