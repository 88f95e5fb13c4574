using System.Numerics;
using Engine;

/// <summary>Random cells around the caster, or around a cell at an offset from him.</summary>
public abstract class CasterRandomCellsTargetingModule : RandomCellsTargetingModule
{
    public Vector2Int originOffset;

    /// <summary>Picks from a square; otherwise from a diamond.</summary>
    public bool useSquareRange;
    public bool spreadRandomPicks;

    /// <summary>How many cells around each pick are off limits for the others, if they are spread.</summary>
    public int spreadExclusionRadius = 2;

    protected sealed override bool IsSquare => useSquareRange;

    public override void Check(ContentCheck check)
    {
        base.Check(check);
        check.That(spreadExclusionRadius >= 1, spreadExclusionRadius);
    }

    protected Grid OriginOf(Character caster, Grid cell) =>
        originOffset == default ? cell : CellAt(cell, originOffset, caster.Direction) ?? cell;

    protected override bool Accepts(Grid cell) =>
        base.Accepts(cell) && cell.GridEntity is not IStopsProjectiles && !(requireEmpty && cell.HasCovers);

    /// <summary>
    /// Like <see cref="RandomCellsTargetingModule.Pick"/>, but keeps the picks apart from each other and from the given
    /// place.
    /// </summary>
    protected void PickApart(List<Vector3> places, int count, Vector3? from = null)
    {
        Game.Of<IChance>().Shuffle(places);
        int picked = 0;
        for (int i = 0; i < places.Count && picked < count; i++)
            if (!(from is { } taken && IsClose(taken, places[i])) && IsApart(places, picked, places[i]))
                places[picked++] = places[i];
        places.RemoveRange(picked, places.Count - picked);
    }

    bool IsApart(List<Vector3> places, int picked, Vector3 place)
    {
        for (int i = 0; i < picked; i++)
            if (IsClose(places[i], place))
                return false;
        return true;
    }

    bool IsClose(Vector3 a, Vector3 b) =>
        MathF.Max(MathF.Abs(a.X - b.X), MathF.Abs(a.Y - b.Y)) <= spreadExclusionRadius;
}
