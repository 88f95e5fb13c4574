/// <summary>What the run remembers of the room.</summary>
public partial class RoomController
{
    public RoomRecords Records { get; }

    public bool IsObjectConsumed(string objectKey) => Records.IsObjectConsumed(objectKey);

    public void MarkObjectConsumed(string objectKey, bool persistImmediately) =>
        Records.MarkObjectConsumed(objectKey, persistImmediately);
}
