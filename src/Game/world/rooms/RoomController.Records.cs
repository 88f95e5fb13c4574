/// <summary>What the run remembers of the room.</summary>
public partial class RoomController
{
    readonly HashSet<string> _consumed = [];

    public bool IsObjectConsumed(string objectKey) => _consumed.Contains(objectKey);

    public void MarkObjectConsumed(string objectKey, bool persistImmediately)
    {
        if (objectKey.Length > 0) _consumed.Add(objectKey);
    }
}
