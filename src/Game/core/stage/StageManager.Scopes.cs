/// <summary>What holds only for a while. Whoever begins it disposes the guard.</summary>
public partial class StageManager
{
    bool _isSideRoomTeardown;

    /// <summary>What breaks in the meantime was not broken by anybody.</summary>
    public static bool IsSideRoomTeardownInProgress => Instance._isSideRoomTeardown;

    /// <summary>Surrounds the end of a room. Only rooms beside the floors need it.</summary>
    public IDisposable? SideRoomTeardownScope(RoomType roomType) =>
        roomType == RoomType.KarmaShop || Room.IsKindBesideFloors(roomType) ? new Teardown(this) : null;

    /// <summary>Lets all look-ups of cells mean that world, while a room in it is filled.</summary>
    public IDisposable GridContextScope(GridContextType context) => new OtherWorld(GridRepository.Instance, context);

    /// <summary>Scopes don't nest: the first one to end ends them all.</summary>
    sealed class Teardown : IDisposable
    {
        readonly StageManager _stage;

        public Teardown(StageManager stage) => (_stage = stage)._isSideRoomTeardown = true;

        public void Dispose() => _stage._isSideRoomTeardown = false;
    }

    sealed class OtherWorld : IDisposable
    {
        readonly GridRepository _cells;
        readonly GridContextType _before;

        public OtherWorld(GridRepository cells, GridContextType context)
        {
            (_cells, _before) = (cells, cells.ActiveContext);
            cells.SetActiveContext(context);
        }

        public void Dispose() => _cells.SetActiveContext(_before);
    }
}
