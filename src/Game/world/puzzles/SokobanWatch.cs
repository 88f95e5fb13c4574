using Engine;

/// <summary>Ends the puzzle when there is a box at rest on each pad of the room.</summary>
public sealed class SokobanWatch : Component, IRoomEntrySyncListener
{
    readonly List<SokobanGoal> _goals = [];
    RoomController? _room;
    bool _wasSolved,
        _isOver;

    bool IsSolved
    {
        get
        {
            if (_goals.Count == 0 || GameManager.Instance.CurrentRoom != _room || !PuzzleEnd.IsPossible)
                return false;
            foreach (SokobanGoal goal in _goals)
                if (
                    goal
                    is not {
                        IsActive: true,
                        Object.IsActive: true,
                        ThisGrid.GridEntity: SokobanBox { IsBeingPushed: false }
                    }
                )
                    return false;
            return true;
        }
    }

    public void HandleRoomEntered(RoomController roomController, Room room)
    {
        _room = roomController;
        _wasSolved = false;
        _isOver = false;
        _goals.Clear();
        Object.GetAllInChildren(_goals);
        foreach (SokobanGoal goal in _goals)
            goal.RefreshOccupancy();
    }

    /// <summary>The puzzle counts as solved when it still is one step later.</summary>
    protected override void Update()
    {
        bool isSolved = !_isOver && IsSolved;
        if (isSolved && _wasSolved)
            _isOver = PuzzleEnd.TryGoHome();
        _wasSolved = isSolved;
    }
}
