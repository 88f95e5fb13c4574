/*
 * Checks how RoomDatabase picks a room: by stage, type and number, by its saved signature, and at
 * random with regard to rooms already met. The databases are built by hand with few entries, so
 * that each rule has one visible result. Seeded chances make the random draws repeatable.
 */
using Engine;
using Xunit;

public sealed class RoomDatabaseTests
{
    /// <summary>
    /// A number of -1 asks for any number. Prison finds "own" through stage code 11, Sewer has no
    /// room of its own and takes "any", which has no stage code. Prison with number 2 also gets
    /// "any", because "own" has number 1. No room is a Shop, so the last case gives null.
    /// </summary>
    [Theory]
    [InlineData(StageType.Prison, RoomType.Combat, -1, "own")]
    [InlineData(StageType.Sewer, RoomType.Combat, -1, "any")]
    [InlineData(StageType.Prison, RoomType.Combat, 2, "any")]
    [InlineData(StageType.Tutorial, RoomType.Combat, -1, "lesson")]
    [InlineData(StageType.Prison, RoomType.Shop, -1, null)]
    public void A_stage_takes_its_own_rooms_first(StageType stage, RoomType type, int number, string? found)
    {
        RoomDatabase rooms = new()
        {
            allRooms =
            [
                new()
                {
                    prefabName = "any",
                    prefab = null,
                    roomType = RoomType.Combat,
                    roomNumber = 2,
                },
                new()
                {
                    prefabName = "own",
                    prefab = null,
                    roomType = RoomType.Combat,
                    roomNumber = 1,
                    stageCode = 11,
                },
                new()
                {
                    prefabName = "lesson",
                    prefab = null,
                    roomType = RoomType.Combat,
                    roomNumber = 1,
                    stageCode = 99,
                },
            ],
        };
        Assert.Equal(found, rooms.GetRandomRoomEntry(stage, type, number, new SeededChance(1))?.prefabName);
        Assert.Equal(found is "own" or "lesson", rooms.HasExactStageEntry(stage, type, number));
        // Number 2 doesn't exist for stage 11, so the room without a stage code steps in. For
        // stage 12 nothing does: both rooms with number 1 belong to other stages.
        Assert.Equal(
            ("own", "any", null),
            (
                rooms.GetEntryBySignature(RoomType.Combat, 1, 11)?.prefabName,
                rooms.GetEntryBySignature(RoomType.Combat, 2, 11)?.prefabName,
                rooms.GetEntryBySignature(RoomType.Combat, 1, 12)
            )
        );
        Assert.Null(rooms.GetEntryByPrefabName(""));
    }

    /// <summary>
    /// A room neither known nor seen comes first: a known and b seen leaves c. When all have been
    /// seen, the last one seen is left out, so "c a b" gives a or c, and only c if a is known.
    /// Known rooms weigh more than that: with a and c known, b comes again although it was the
    /// last. If all are known, only the last one seen is left out.
    /// </summary>
    [Theory]
    [InlineData("", "", "a b c")]
    [InlineData("a", "b", "c")]
    [InlineData("", "c a b", "a c")]
    [InlineData("a", "c a b", "c")]
    [InlineData("a c", "c a b", "b")]
    [InlineData("a b c", "a b c", "a b")]
    public void A_room_comes_again_when_no_other_is_left_and_never_twice_in_a_row(
        string known,
        string seen,
        string found
    )
    {
        RoomDatabase rooms = new()
        {
            allRooms =
            [
                .. "abc".Select(static name => new RoomPrefabEntry
                {
                    prefabName = $"{name}",
                    prefab = null,
                    roomType = RoomType.Pot,
                }),
            ],
        };
        // Fifty seeds are drawn so that each permitted room turns up at least once. Comparing the
        // distinct names then shows both that no other room comes and that none of the permitted
        // ones is shut out.
        IEnumerable<string?> drawn = Enumerable
            .Range(1, 50)
            .Select(seed =>
                rooms
                    .GetRandomRoomEntry(
                        StageType.Prison,
                        RoomType.Pot,
                        generator: new SeededChance(seed),
                        known: known.Split(' '),
                        seen: seen.Split(' ')
                    )
                    ?.prefabName
            );
        Assert.Equal(found.Split(' '), drawn.Distinct().Order());
    }
}
