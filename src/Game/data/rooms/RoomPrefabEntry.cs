using Engine;

/// <summary>One room that a stage can be built from.</summary>
public sealed class RoomPrefabEntry
{
    /// <summary>Saves name the room by this, so no other room may have it.</summary>
    public required string prefabName;
    public required Template? prefab;
    /// <summary>A number of <see cref="StageType"/>; 0 fits any stage, and 99 fits the tutorial too.</summary>
    public int stageCode;
    public required RoomType roomType;
    public int roomNumber;

    public string PrefabNameForSave => prefabName.Length > 0 ? prefabName : prefab?.Name ?? "";
}
