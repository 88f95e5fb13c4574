using Engine;

/// <summary>Builds the rooms of a stage and clears them away.</summary>
public partial class StageManager : Singleton<StageManager>
{
    bool _isSideRoomTeardown;

    /// <summary>What breaks in the meantime was not broken by anybody.</summary>
    public static bool IsSideRoomTeardownInProgress => Instance is { _isSideRoomTeardown: true };

    /// <summary>The number under which saves keep the room. Rooms beside the floors have negative ones.</summary>
    public static int GetStableRoomSaveKey(Room? room) => room?.floor ?? -1;

    /// <summary>Surrounds the end of a room. Only rooms beside the floors need it.</summary>
    public IDisposable? SideRoomTeardownScope(RoomType roomType) =>
        roomType == RoomType.KarmaShop || (int)roomType is >= 300 and <= 399 ? new Teardown(this) : null;

    sealed class Teardown : IDisposable
    {
        readonly StageManager _stage;

        public Teardown(StageManager stage) => (_stage = stage)._isSideRoomTeardown = true;

        public void Dispose() => _stage._isSideRoomTeardown = false;
    }
}
