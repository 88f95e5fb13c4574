using Engine;

/// <summary>Shards around a hero, as many as there are.</summary>
public sealed class BoundaryPieceEffectView : Component
{
    /// <summary>In the order in which they appear.</summary>
    public required SceneObject[] pivots;

    public void SetStackCount(int stackCount)
    {
        for (int i = 0; i < pivots.Length; i++)
            pivots[i].IsOn = i < stackCount;
    }
}
