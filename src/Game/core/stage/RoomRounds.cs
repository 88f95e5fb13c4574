/// <summary>
/// Remembers over all runs which rooms of a kind have come since all of them had. So the player meets each of them
/// equally often.
/// </summary>
static class RoomRounds
{
    const char Between = ' ';

    static Dictionary<string, string> Drawn => SaveLoadDataManager.Instance.Local.lastSpecialRooms;

    /// <summary>Side rooms are the same in all places.</summary>
    public static string KindOf(RoomType type, StageType stage) =>
        Room.IsKindBesideFloors(type) ? $"{type}" : $"{type} {stage}";

    /// <summary>The saved names of the rooms that have come in this round, the last one at the end.</summary>
    /// <param name="kind">The key of a special map, or what <see cref="KindOf"/> says.</param>
    public static string[] Known(string kind) =>
        Drawn.GetValueOrDefault(kind, "").Split(Between, StringSplitOptions.RemoveEmptyEntries);

    /// <summary>The hero comes into a room. Practice leaves no trace.</summary>
    public static void Enter(Room room)
    {
        if (
            !GameManager.Instance.IsCharacterPracticeActive
            && room.SourceEntry is { } entry
            && (
                room.IsBesideFloors
                || entry.roomType is RoomType.CombatNoSecret or RoomType.CombatWithSecret or RoomType.Boss
            )
        )
            Note(KindOf(entry.roomType, SaveLoadDataManager.Instance.CurrentStage), entry, DataManager.Instance.RoomDB);
    }

    /// <summary>A room that comes again begins the next round, unless the hero only comes back to it.</summary>
    /// <inheritdoc cref="Known"/>
    public static void Note(string kind, RoomPrefabEntry drawn, RoomDatabase rooms)
    {
        string[] known = Known(kind);
        if (known.LastOrDefault() == drawn.PrefabNameForSave)
            return;
        Drawn[kind] = rooms.IsAmong(known, drawn)
            ? drawn.PrefabNameForSave
            : string.Join(Between, [.. known, drawn.PrefabNameForSave]);
    }
}
