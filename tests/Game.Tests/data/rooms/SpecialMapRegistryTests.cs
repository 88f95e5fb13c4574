/*
 * Checks the registry of special maps: which faults in its records are reported, how a map is
 * found by stage or mode, and how a saved room is found again. Two small JSON texts, Maps and
 * IceRooms, form a valid base. Read writes them to a planted folder, with one field changed if
 * asked, and gives back the loaded content with its mistakes. Each test thus differs from a
 * working folder in one point only.
 */
using Engine;
using Xunit;

public sealed class SpecialMapRegistryTests : IDisposable
{
    /// <summary>
    /// Changed looks for the exact spelling of a field and its value, so spacing and quotes here
    /// must stay as they are. The entry IcePuzzle has "ice-b" as its own prefab, which is the
    /// second room of its database and not the first.
    /// </summary>
    const string Maps = """
        { "entries": [
          { "key": "IcePuzzle", "gameMode": "IcePuzzle", "roomType": "IcePuzzle", "tags": ["Combat", "SingleBoss"],
            "roomDatabase": "ice", "roomCount": 2, "prefab": "ice-b" },
          { "key": "Sokoban", "gameMode": "Sokoban", "roomType": "Sokoban", "roomDatabase": "boxes" } ] }
        """;

    const string IceRooms = """
        { "allRooms": [
          { "prefabName": "first", "prefab": "ice-a", "roomType": "IcePuzzle", "roomNumber": 1, "stageCode": 98 },
          { "prefabName": "second", "prefab": "ice-b", "roomType": "IcePuzzle", "roomNumber": 2, "stageCode": 98 } ] }
        """;

    /// <summary>
    /// The test runner makes a new instance of the class for each case, so no planted file passes
    /// from one case to the next.
    /// </summary>
    readonly PlantedContent _folder = new(typeof(StageManager).Assembly);
    readonly Game _game = new(log: new TestLog());

    public void Dispose()
    {
        _game.Dispose();
        _folder.Dispose();
    }

    /// <summary>
    /// The second case is valid on purpose: a key need not be called like its mode, it only has to
    /// be present and unique. Changing roomType in the map alone makes it disagree with the rooms
    /// of its database, which is what the Pot case reports.
    /// </summary>
    [Theory]
    [InlineData("", null)]
    [InlineData("key: Sokoban -> Stardust", null)]
    [InlineData("key: Sokoban -> IcePuzzle", "Special map keys and modes must be present and unique.")]
    [InlineData("key: Sokoban -> None", "Special map keys and modes must be present and unique.")]
    [InlineData("gameMode: Sokoban -> IcePuzzle", "Special map keys and modes must be present and unique.")]
    [InlineData(
        "roomCount: 2 -> 0",
        "Special map IcePuzzle: A RoomDatabase with rooms, a room type and a positive room count are required."
    )]
    [InlineData(
        "roomType: Sokoban -> Pot",
        "Special map Sokoban: Every database entry requires room type Pot and a prefab with RoomController."
    )]
    [InlineData(
        "prefab: ice-b -> bare",
        "Special map IcePuzzle: Every database entry requires room type IcePuzzle and a prefab with RoomController."
    )]
    [InlineData(
        "prefabName: second -> first",
        "Special map IcePuzzle: Different prefabs cannot share the saved name 'first'."
    )]
    public void Wrong_entries_are_named(string change, string? issue)
    {
        // A valid folder must give no mistake at all. For a wrong one it is enough that the
        // expected text is among the mistakes, since one change can lead to several.
        Content content = Read(change);
        if (issue is null)
            Assert.Empty(content.Mistakes);
        else
            Assert.Contains(content.Mistakes, mistake => mistake.Text.Contains(issue, StringComparison.Ordinal));
    }

    [Fact]
    public void A_map_is_found_by_stage_or_mode()
    {
        SpecialMapRegistry maps = Read("").Get<SpecialMapRegistry>("maps");
        Assert.True(
            maps.TryGet(StageType.IcePuzzle, out SpecialMapRegistry.Entry? ice)
                && maps.TryGetForMode(GameModeType.IcePuzzle, out SpecialMapRegistry.Entry? same)
                && ice == same
        );
        Assert.Equal([SpecialMapTag.Combat, SpecialMapTag.SingleBoss], ice.tags);
        Assert.False(maps.TryGet(StageType.PvP, out _));

        // Entries set from code don't pass the checks made while reading, so the lookups have to
        // notice duplicates themselves. They do so even after an earlier lookup has succeeded.
        maps.entries = [ice, ice];
        Assert.Equal(
            "Duplicate special map key: IcePuzzle",
            Assert.Throws<InvalidOperationException>(() => maps.TryGet(StageType.IcePuzzle, out _)).Message
        );
        Assert.Equal(
            "Duplicate special map mode: IcePuzzle",
            Assert.Throws<InvalidOperationException>(() => maps.TryGetForMode(GameModeType.IcePuzzle, out _)).Message
        );
    }

    /// <summary>
    /// The name is tried first. If no room has it, number and stage code must both match: 2 and 98
    /// find "second", 2 and 11 find nothing. A save with neither name nor number gets the map's own
    /// prefab, which is "second", while a name that is gone without a number gets null and no
    /// substitute.
    /// </summary>
    [Theory]
    [InlineData("second", 0, 0, "second")]
    [InlineData("gone", 2, 98, "second")]
    [InlineData("gone", 2, 11, null)]
    [InlineData("gone", 0, 0, null)]
    [InlineData("", 1, 98, "first")]
    [InlineData("", 0, 0, "second")]
    public void A_saved_room_is_found_by_name_then_by_number(string name, int number, int stage, string? found)
    {
        Assert.True(
            Read("").Get<SpecialMapRegistry>("maps").TryGet(StageType.IcePuzzle, out SpecialMapRegistry.Entry? ice)
        );
        var saved = new RoomMinimalSave
        {
            type = RoomType.IcePuzzle,
            prefabName = name,
            prefabRoomNumber = number,
            prefabStageCode = stage,
        };
        Assert.Equal(found, ice.ResolveSavedRoomEntry(saved)?.prefabName);
        // The room type is checked before all else: even the cases that found a room above must
        // give null now.
        saved.type = RoomType.Sokoban;
        Assert.Null(ice.ResolveSavedRoomEntry(saved));
    }

    /// <summary>Reads the maps and rooms above with one change.</summary>
    /// <param name="change">"field: old -> new", or empty for none.</param>
    Content Read(string change)
    {
        string maps = Maps,
            ice = IceRooms;
        if (change.Length > 0)
        {
            // For "roomCount: 2 -> 0" this gives the field roomCount and the values 2 and 0.
            string[] words = change.Split(": ", 2),
                values = words[1].Split(" -> ");
            string Changed(string text)
            {
                // The first Replace fits quoted values and the second bare numbers. The comma at
                // the end keeps 2 from matching the start of 20, so a number can only be changed
                // where a comma follows it.
                string changed = text.Replace($"\"{words[0]}\": \"{values[0]}\"", $"\"{words[0]}\": \"{values[1]}\"")
                    .Replace($"\"{words[0]}\": {values[0]},", $"\"{words[0]}\": {values[1]},");
                // A misspelt field or value would change nothing, and a valid case would then pass
                // without testing anything.
                Assert.NotEqual(text, changed);
                return changed;
            }
            // Fields whose names begin with "prefab" are changed in the rooms only, although the
            // map has a prefab too. "prefab: ice-b -> bare" therefore puts a room without a
            // RoomController into the database.
            if (words[0].StartsWith("prefab", StringComparison.Ordinal))
                ice = Changed(ice);
            else
                maps = Changed(maps);
        }
        const string Room = "<Object><RoomController/></Object>";
        return _folder
            .With("rooms/ice-a.xml", Room)
            .With("rooms/ice-b.xml", Room)
            .With("rooms/bare.xml", "<Object/>")
            .With("stages/rooms/ice.json", ice)
            .With("stages/special/maps.json", maps)
            .With(
                "stages/rooms/boxes.json",
                """{ "allRooms": [{ "prefabName": "boxes", "prefab": "ice-a", "roomType": "Sokoban" }] }"""
            )
            .Read(new TemplateFormat());
    }
}
