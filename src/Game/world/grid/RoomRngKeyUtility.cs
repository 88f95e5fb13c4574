/// <summary>
/// The texts that name a room and what lies in it. Saves keep some of them, and random numbers are drawn by them, so that a
/// continued run finds what it had left.
/// </summary>
public static class RoomRngKeyUtility
{
    public static string BuildRoomScope(Room? room)
    {
        if (room is null) return "room_unknown";
        int key = StageManager.GetStableRoomSaveKey(room);
        string place = room.floor < 0 || key < 0 ? $"visit{room.SecretVisitId}" : $"floor{key}";
        string world = room.GridContext == GridContextType.SideSandbox ? "sandbox" : "main";
        return $"{world}|type{(int)room.roomType}|{place}|{(string.IsNullOrEmpty(room.PrefabName) ? "prefabUnknown" : room.PrefabName)}";
    }

    /// <summary>Counts from the room's own corner, so that it names the same thing wherever the room lies.</summary>
    public static string BuildGridObjectKey(Room? room, string? sourceType, Vector2Int worldGridPos)
    {
        if (room is null) return $"{sourceType}|unknown_room|tile_{worldGridPos.x}_{worldGridPos.y}";
        Vector2Int at = worldGridPos - room.gridPosition;
        return $"{sourceType}|{BuildRoomScope(room)}|tile_{at.x}_{at.y}";
    }
}
