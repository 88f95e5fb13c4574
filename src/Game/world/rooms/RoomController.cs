using Engine;

/// <summary>The room as it stands in the world.</summary>
public partial class RoomController : Component
{
    readonly HashSet<string> _consumed = [];

    public Room? roomData;

    public bool IsObjectConsumed(string objectKey) => _consumed.Contains(objectKey);

    public void MarkObjectConsumed(string objectKey, bool persistImmediately)
    {
        if (objectKey.Length > 0) _consumed.Add(objectKey);
    }
}
