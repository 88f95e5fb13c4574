/// <summary>Looks at the room's state again each time a hero comes in.</summary>
public interface IRoomEntrySyncListener
{
    void HandleRoomEntered(RoomController roomController, Room room);
}
