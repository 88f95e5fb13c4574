/// <summary>Only the camp can still be built. What stands already stays.</summary>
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
