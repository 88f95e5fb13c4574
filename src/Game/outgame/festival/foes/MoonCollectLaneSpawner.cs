using Engine;

/// <summary>Where a lane begins.</summary>
public sealed class MoonCollectLaneSpawner : Component
{
    public MoonCollectDirection direction;

    /// <summary>The length of the lane in cells: as many as the charts let a foe travel.</summary>
    public int cellsToCenter = 8;
}
