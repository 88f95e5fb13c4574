/// <summary>
/// Remembers over all runs which rooms of a kind have come since all of them had. So the player meets each of them
/// equally often.
/// </summary>
static class RoomRounds
{
    const char Between = ' ';

    static Dictionary<string, string> Drawn => SaveLoadDataManager.Instance.Local.lastSpecialRooms;

    /// <summary>The saved names of the rooms that have come in this round, the last one at the end.</summary>
    /// <param name="kind">The key of a special map, or the name of a <see cref="RoomType"/>.</param>
    public static string[] Known(string kind) =>
        Drawn.GetValueOrDefault(kind, "").Split(Between, StringSplitOptions.RemoveEmptyEntries);

    /// <summary>A room that comes again begins the next round, unless the hero only comes back to it.</summary>
    /// <inheritdoc cref="Known"/>
    public static void Note(string kind, RoomPrefabEntry drawn)
    {
        string[] known = Known(kind);
        if (known.LastOrDefault() == drawn.PrefabNameForSave)
            return;
        Drawn[kind] = known.Contains(drawn.PrefabNameForSave)
            ? drawn.PrefabNameForSave
            : string.Join(Between, [.. known, drawn.PrefabNameForSave]);
    }
}
