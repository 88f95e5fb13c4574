/// <summary>Part of a room that has to check the room's state each time that the hero enters.</summary>
public interface IRoomEntrySyncListener
{
    void HandleRoomEntered(RoomController roomController, Room room);
}
