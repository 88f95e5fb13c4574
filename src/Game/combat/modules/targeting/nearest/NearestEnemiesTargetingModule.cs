using System.Numerics;
using Engine;

/// <summary>Chooses the nearest foes of somebody.</summary>
public abstract class NearestEnemiesTargetingModule : BaseTargetingModule
{
    public int range = 3;
    public int maxTargets = 2;

    /// <summary>Picks at random among equally near foes. Without this it is always the same one.</summary>
    public bool shuffleOnSameDistance;

    /// <summary>Prefers the foe at whom the character looks, among equally near ones.</summary>
    public bool aheadFirst;

    public override void Check(ContentCheck check) => check.That(range >= 0, range);

    protected TargetingResult? FoesAround(SceneObject? anchor)
    {
        if (EntityOf(anchor) is not Character middle)
            return null;
        using Crowd foes = Find(middle, onlyFighting: true);
        int count = Math.Min(maxTargets, foes.Count);
        if (count <= 0)
            return null;
        var found = new List<GridEntity>(count);
        for (int i = 0; i < count; i++)
            found.Add(foes[i]);
        return new(found);
    }

    /// <summary>The cells of the nearest foes, including those that can't be fought yet.</summary>
    protected TargetingResult? CellsOfFoesAround(SceneObject? anchor)
    {
        if (EntityOf(anchor) is not Character middle)
            return null;
        using Crowd foes = Find(middle, onlyFighting: false);
        List<Vector3> places = [];
        for (int i = 0; i < Math.Min(maxTargets, foes.Count); i++)
            Add(places, foes[i].ThisGrid);
        return ResultOf(places);
    }

    Crowd Find(Character middle, bool onlyFighting)
    {
        var foes = new Crowd(middle, range, onlyFighting, shuffleOnSameDistance);
        if (aheadFirst)
            foes.PutAheadFirst(middle);
        return foes;
    }
}
