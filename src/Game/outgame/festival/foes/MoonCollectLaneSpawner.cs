using Engine;

/// <summary>Where a lane begins.</summary>
public sealed class MoonCollectLaneSpawner : Component
{
    public MoonCollectDirection direction;

    /// <summary>As many as the charts let a foe travel.</summary>
    public int cellsToCenter = 8;
}
