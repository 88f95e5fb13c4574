using Engine;

/// <summary>One room of a stage: where it lies and what it is.</summary>
public sealed class Room(Vector2Int quadrantPos, RoomType type, int roomSize, int index, int floorNum)
{
    public int RoomIndex { get; } = index;
    public Vector2Int quadrantPosition = quadrantPos;

    /// <summary>The cell of its lower left corner.</summary>
    public Vector2Int gridPosition = quadrantPos * roomSize;
    public Vector2Int centerPos = quadrantPos * roomSize + new Vector2Int(roomSize / 2, roomSize / 2);

    /// <summary>Counts from 0. Negative for rooms beside the floors.</summary>
    public int floor = floorNum;
    public RoomType roomType = type;
    public SceneObject? instantiatedRoom;

    public int SecretVisitId { get; private set; }
    public GridContextType GridContext { get; private set; }
    public RoomPrefabEntry? SourceEntry { get; private set; }

    /// <summary>A secret or special room that isn't one of the stage's floors, such as a treasure room.</summary>
    public bool IsBesideFloors => IsKindBesideFloors(roomType);

    public string? PrefabName => SourceEntry?.prefabName;

    public static bool IsKindBesideFloors(RoomType type) => (int)type is >= 300 and <= 399;

    public void SetSecretVisitId(int visitId) => SecretVisitId = Math.Max(0, visitId);

    public void SetGridContext(GridContextType context) => GridContext = context;

    public void SetSourceEntry(RoomPrefabEntry entry) => SourceEntry = entry;

    public override string ToString() => $"{roomType}";
}
