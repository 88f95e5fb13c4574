using Engine;

/// <summary>
/// Draws the rooms of special maps. None comes twice in a row, as far as it can tell: it knows only what it drew since
/// the game was started.
/// </summary>
sealed class DrawnRooms
{
    readonly Dictionary<StageType, RoomPrefabEntry> _last = [];

    public RoomPrefabEntry Draw(SpecialMapRegistry.Entry map)
    {
        RoomPrefabEntry[] rooms = map.roomDatabase.allRooms;
        if (rooms.Length > 1 && _last.TryGetValue(map.key, out RoomPrefabEntry? last))
            rooms = [.. rooms.Where(room => room != last)];
        return _last[map.key] = Game.Of<IChance>().Pick(rooms);
    }
}
