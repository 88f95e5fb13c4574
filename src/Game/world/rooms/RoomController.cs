using Engine;

/// <summary>The room as it stands in the world.</summary>
public partial class RoomController : Component
{
    readonly HashSet<string> _consumed = [];
    readonly HashSet<GridFeature> _gridFeatures = [];

    public Room? roomData;

    /// <summary>It goes when the room goes.</summary>
    public void RegisterGridFeature(GridFeature? feature)
    {
        if (feature is not null) _gridFeatures.Add(feature);
    }

    public bool IsObjectConsumed(string objectKey) => _consumed.Contains(objectKey);

    public void MarkObjectConsumed(string objectKey, bool persistImmediately)
    {
        if (objectKey.Length > 0) _consumed.Add(objectKey);
    }
}
