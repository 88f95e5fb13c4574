using System.Numerics;
using Engine;

/// <summary>Some random cells of a given shape.</summary>
public sealed class CasterRandomMultiOffsetGridTargetingModule : BaseTargetingModule
{
    public Vector2Int[]? candidateOffsets;

    /// <summary>0 for all of them.</summary>
    public int pickCount = 1;

    public override TargetingResult? FindTargets(TargetingContext context)
    {
        if (EntityOf(context.caster) is not { ThisGrid: { } middle } caster || candidateOffsets is null)
            return null;
        List<Vector3> places = [];
        foreach (Vector2Int offset in candidateOffsets)
            Add(places, CellAt(middle, offset, caster.Direction));
        if (pickCount > 0 && pickCount < places.Count)
            Pick(places);
        return ResultOf(places);
    }

    /// <summary>Moves the picked cells to the end of the list, one by one, and then removes all others.</summary>
    void Pick(List<Vector3> places)
    {
        IChance chance = Game.Of<IChance>();
        int left = places.Count;
        for (int picks = 0; picks < pickCount; picks++)
        {
            int at = chance.Next(0, left--);
            Vector3 picked = places[at];
            places.RemoveAt(at);
            places.Add(picked);
        }
        places.RemoveRange(0, left);
    }
}
