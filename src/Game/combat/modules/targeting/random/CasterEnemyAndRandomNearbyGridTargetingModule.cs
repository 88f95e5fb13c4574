using System.Numerics;

/// <summary>The cell of the nearest foe, and some random others.</summary>
public sealed class CasterEnemyAndRandomNearbyGridTargetingModule : CasterRandomCellsTargetingModule
{
    /// <summary>How many cells are picked besides that of the foe.</summary>
    public int randomPickCount = 2;
    public bool excludeEnemyTargetFromRandom = true;

    public override TargetingResult? FindTargets(TargetingContext context)
    {
        if (EntityOf(context.caster) is not Character { ThisGrid: { } cell } caster)
            return null;
        Grid origin = OriginOf(caster, cell);
        Grid? foe = NearestFoe(caster, origin)?.ThisGrid;
        List<Vector3> places = CellsAround(origin, caster.Direction, except: excludeEnemyTargetFromRandom ? foe : null);
        if (spreadRandomPicks)
            PickApart(places, randomPickCount, foe?.vector3Pos);
        else
            Pick(places, randomPickCount);
        if (foe is not null)
            places.Insert(0, foe.vector3Pos);
        return ResultOf(places);
    }

    /// <summary>The nearest foe in the area of the picks, on whatever cell he stands.</summary>
    Character? NearestFoe(Character caster, Grid origin)
    {
        Character? nearest = null;
        int least = int.MaxValue;
        for (int x = -searchRadius; x <= searchRadius; x++)
        for (int y = -searchRadius; y <= searchRadius; y++)
        {
            int distance = Math.Abs(x) + Math.Abs(y);
            if (
                distance < least
                && IsNear(x, y)
                && CellAt(origin, new(x, y), caster.Direction)?.GridEntity is Character who
                && Crowd.IsFoe(who, caster.HealthSystem)
                && Crowd.CanBeFought(who)
            )
                (nearest, least) = (who, distance);
        }
        return nearest;
    }
}
