/*
 * Checks the wave mode's chapters and stages: which level is open after a number of cleared ones,
 * which rooms a level gets for its waves and its boss, and that the stages of a chapter stand in
 * order. Chapters and stages are mostly built by hand, while templates and one real chapter come
 * from the content that the GameDriver loads.
 */
using Engine;
using Xunit;

public sealed class WaveModeTests : IDisposable
{
    readonly GameDriver _driver = GameDriver.Start();

    public void Dispose() => _driver.Dispose();

    /// <summary>
    /// One more than the cleared levels is open, but never fewer than 1 or more than there are: of
    /// 10 levels, 3 cleared open 4, and 10 or 25 open 10. A chapter without stages still answers 1,
    /// and so does int.MaxValue, unlike 25.
    /// </summary>
    [Theory]
    [InlineData(10, 0, 1)]
    [InlineData(10, 3, 4)]
    [InlineData(10, 10, 10)]
    [InlineData(10, 25, 10)]
    [InlineData(10, -1, 1)]
    [InlineData(10, int.MaxValue, 1)]
    [InlineData(0, 3, 1)]
    public void The_next_level_is_open(int levels, int cleared, int open) =>
        Assert.Equal(
            open,
            new WaveModeChapterDefinition
            {
                stages = [.. Enumerable.Repeat(new WaveModeStageDefinition(), levels)],
            }.GetMaxUnlockedLevel(cleared)
        );

    /// <summary>
    /// Level 7 takes "own" on floor 0 and "first" on floor 1, and has nothing on floor 2 although a
    /// room has number 2. Its own room must also carry the right number: with 4 it isn't found.
    /// Level 10 takes "second" on floor 0 and has none on floor 1.
    /// </summary>
    [Theory]
    [InlineData(7, 0, 0, "own")]
    [InlineData(7, 0, 4, null)]
    [InlineData(7, 1, 0, "first")]
    [InlineData(10, 0, 0, "second")]
    [InlineData(10, 1, 0, null)]
    [InlineData(7, 2, 0, null)]
    public void Every_fifth_level_has_rooms_of_its_own(int level, int floor, int ownNumber, string? found)
    {
        Template room = _driver.Content.Get<Template>("wave-room"),
            boss = _driver.Content.Get<Template>("wave-boss-room"),
            other = _driver.Content.Get<Template>("room-door");
        var rooms = new RoomDatabase
        {
            allRooms =
            [
                Entry("boss", boss, 1),
                Entry("own", room, ownNumber),
                Entry("first", other, 1),
                Entry("second", other, 2),
            ],
        };
        var stage = new WaveModeStageDefinition
        {
            level = level,
            roomPrefab = room,
            bossRoomPrefab = boss,
        };
        Assert.Equal(found, stage.ResolveWaveRoomEntry(rooms, floor)?.prefabName);
        Assert.Equal("boss", stage.ResolveBossRoomEntry(rooms)?.prefabName);
        // The list does have an entry with this prefab, but a room for the waves must not be
        // handed out as the boss's.
        stage.bossRoomPrefab = room;
        Assert.Null(stage.ResolveBossRoomEntry(rooms));

        static RoomPrefabEntry Entry(string name, Template prefab, int number) =>
            new()
            {
                prefabName = name,
                prefab = prefab,
                roomType = RoomType.TrialOfBlasphemer,
                roomNumber = number,
            };
    }

    [Fact]
    public void Levels_stand_in_order()
    {
        WaveModeChapterDefinition chapter = _driver.Content.All<WaveModeChapterDefinition>().First();
        Assert.True(chapter.Validate(out _));
        // GetStage counts from 1, so the number of stages is also the last level.
        Assert.Equal(chapter.stages.Count, chapter.GetStage(chapter.stages.Count)?.level);
        // The levels now stand as 1, 3, 2. The second place is the first that doesn't match its
        // level, so the message names stage 2.
        var mixed = new WaveModeChapterDefinition
        {
            chapterId = "mixed",
            unlockCondition = chapter.unlockCondition,
            stages = [chapter.stages[0], chapter.stages[2], chapter.stages[1]],
        };
        Assert.False(mixed.Validate(out string? issue));
        Assert.Equal("mixed: stage 2 needs that level, a room, waves and a room for its boss", issue);
    }
}
