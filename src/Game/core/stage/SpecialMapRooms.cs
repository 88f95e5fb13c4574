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
}
