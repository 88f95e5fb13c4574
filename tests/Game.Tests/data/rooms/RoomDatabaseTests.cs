using Engine;
using Xunit;

public sealed class RoomDatabaseTests
{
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
}
