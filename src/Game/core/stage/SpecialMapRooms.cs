using Engine;

/// <summary>
/// Chooses the rooms of a special map. The save keeps them, so a run that goes on finds the same ones.
/// </summary>
static class SpecialMapRooms
{
    static Dictionary<string, string> LastNames => SaveLoadDataManager.Instance.Local.lastSpecialRooms;

    /// <param name="most">How many rooms have a place in the world.</param>
    public static List<RoomPrefabEntry> Choose(SpecialMapRegistry.Entry map, int most)
    {
        if (!map.Validate(out string? issue))
            throw new InvalidOperationException($"[SpecialMap] {map.key}: {issue}");
        if (map.roomCount > most)
            throw new InvalidOperationException($"[SpecialMap] {map.key} must generate 1 to {most} rooms.");
        if (SpecialMode.Of(map.gameMode) is not { } mode)
            throw new InvalidOperationException($"[SpecialMap] {map.key} belongs to no special mode.");
        return [.. mode.ChooseRooms(map)];
    }

    /// <summary>Any room of the map but the one that was drawn last, unless it has no other.</summary>
    public static RoomPrefabEntry DrawOther(SpecialMapRegistry.Entry map)
    {
        string last = LastNames.GetValueOrDefault($"{map.key}", "");
        RoomPrefabEntry[] rooms = map.roomDatabase.allRooms,
            others = Array.FindAll(rooms, room => room.PrefabNameForSave != last);
        RoomPrefabEntry drawn = Game.Of<IChance>().Pick(others.Length > 0 ? others : rooms);
        LastNames[$"{map.key}"] = drawn.PrefabNameForSave;
        return drawn;
    }

    /// <summary>The one that was drawn last; the map's first when the save is older than the others.</summary>
    public static RoomPrefabEntry Last(SpecialMapRegistry.Entry map)
    {
        RoomPrefabEntry[] rooms = map.roomDatabase.allRooms;
        string? last = LastNames.GetValueOrDefault($"{map.key}");
        return Array.Find(rooms, room => room.PrefabNameForSave == last) ?? rooms[0];
    }
}
