using System.Numerics;
using Engine;

/// <summary>Random cells around a middle.</summary>
public abstract class RandomCellsTargetingModule : BaseTargetingModule
{
    public int searchRadius = 2;

    /// <summary>Picks from all cells around; otherwise only from the row and the column of the middle.</summary>
    public bool includeDiagonal = true;
    public bool onlyWalkable,
        requireEmpty;

    protected virtual bool IsSquare => false;

    public override void Check(ContentCheck check) => check.That(searchRadius >= 1, searchRadius);

    protected bool IsNear(int x, int y) =>
        (x, y) != (0, 0)
        && (includeDiagonal || x == 0 || y == 0)
        && (IsSquare || Math.Abs(x) + Math.Abs(y) <= searchRadius);

    protected List<Vector3> CellsAround(Grid middle, Direction facing, Grid? except = null)
    {
        List<Vector3> places = [];
        for (int x = -searchRadius; x <= searchRadius; x++)
        for (int y = -searchRadius; y <= searchRadius; y++)
            if (IsNear(x, y) && CellAt(middle, new(x, y), facing) is { } cell && cell != except && Accepts(cell))
                places.Add(cell.vector3Pos);
        return places;
    }

    protected virtual bool Accepts(Grid cell) =>
        (!onlyWalkable || cell.IsWalkable) && (!requireEmpty || !cell.HasMainObject() && cell.ReservedBy is null);

    /// <summary>Keeps this many random places, each at most once.</summary>
    protected static void Pick(List<Vector3> places, int count)
    {
        Game.Of<IChance>().Shuffle(places);
        count = Math.Min(count, places.Count);
        places.RemoveRange(count, places.Count - count);
    }

    /// <summary>Keeps this many random places, which may repeat.</summary>
    protected static void Draw(List<Vector3> places, int count)
    {
        IChance chance = Game.Of<IChance>();
        int all = places.Count;
        for (int i = 0; i < count && all > 0; i++)
            places.Add(places[chance.Next(0, all)]);
        places.RemoveRange(0, all);
    }
}
