using Engine;

/// <summary>Marks the place in the scenery where a lane begins.</summary>
public sealed class MoonCollectLaneSpawner : Component
{
    public MoonCollectDirection direction;

    /// <summary>The length of the lane in cells, which has to be the <c>travelBeats</c> of the charts.</summary>
    public int cellsToCenter = 8;
}
