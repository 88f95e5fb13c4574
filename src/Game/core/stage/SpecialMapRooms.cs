using Engine;

/// <summary>
/// Chooses the rooms of a special map. The save keeps them, so a run that goes on finds the same ones.
/// </summary>
static class SpecialMapRooms
{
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

    /// <summary>
    /// Any room of the map that hasn't come since all of them had, and never the same twice in a row unless it is the
    /// only one.
    /// </summary>
    public static RoomPrefabEntry DrawOther(SpecialMapRegistry.Entry map)
    {
        List<RoomPrefabEntry> rooms = [.. map.roomDatabase.allRooms];
        map.roomDatabase.LeaveOutSeen(RoomRounds.Known($"{map.key}"), rooms);
        RoomPrefabEntry drawn = Game.Of<IChance>().Pick(rooms);
        RoomRounds.Note($"{map.key}", drawn, map.roomDatabase);
        return drawn;
    }

    /// <summary>The one that was drawn last; the map's first when the save is older than the others.</summary>
    public static RoomPrefabEntry Last(SpecialMapRegistry.Entry map)
    {
        RoomPrefabEntry[] rooms = map.roomDatabase.allRooms;
        string? last = RoomRounds.Known($"{map.key}").LastOrDefault();
        return Array.Find(rooms, room => room.PrefabNameForSave == last) ?? rooms[0];
    }
}
