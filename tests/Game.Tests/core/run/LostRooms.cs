/// <summary>Takes away all rooms but those of the camp, as if they were missing. What stands already stays.</summary>
static class LostRooms
{
    public static void Lose() =>
        DataManager.Instance.RoomDB = new()
        {
            allRooms =
            [
                .. DataManager.Instance.RoomDB.allRooms.Where(room =>
                    room.roomType is RoomType.Lobby or RoomType.KarmaShop
                ),
            ],
        };
}
