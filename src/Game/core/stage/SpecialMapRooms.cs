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
        RoomPrefabEntry[] rooms = map.roomDatabase.allRooms;
        return map.gameMode switch
        {
            GameModeType.BorderBlockade =>
            [
                BorderBlockadeService.Instance.PendingRun?.config?.ResolveRoomEntry(map.roomDatabase) ?? rooms[0],
            ],
            GameModeType.TrialOfBlasphemer => OfWaves(map),
            _ =>
            [
                .. Enumerable
                    .Range(0, map.roomCount)
                    .Select(floor => map.randomOrder ? Game.Of<IChance>().Pick(rooms) : rooms[floor % rooms.Length]),
            ],
        };
    }

    static List<RoomPrefabEntry> OfWaves(SpecialMapRegistry.Entry map)
    {
        if (map.roomCount != WaveRules.Floors)
            throw new InvalidOperationException($"[WaveMode] the map must have {WaveRules.Floors} rooms.");
        if (
            WaveModeManager.Instance.GetSelectedStage() is { } level
            && level.ResolveWaveRoomEntry(map.roomDatabase, 0) is { } first
            && level.ResolveWaveRoomEntry(map.roomDatabase, 1) is { } second
            && level.ResolveBossRoomEntry(map.roomDatabase) is { } boss
        )
            return [first, second, boss];
        throw new InvalidOperationException("[WaveMode] the map lacks a room that the chosen level names.");
    }
}
