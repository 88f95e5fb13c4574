using Engine;

/// <summary>What an enemy has left on a cell is gone after a while, or as soon as the hero leaves the room.</summary>
public sealed class Melts : Component
{
    public required float seconds;

    RoomController? _room;
    double _end;

    protected override void Enabled()
    {
        _room = GameManager.Instance.CurrentRoom;
        _end = Clock.Time + seconds;
    }

    protected override void Update()
    {
        if (!Clock.IsOver(_end) && GameManager.Instance.CurrentRoom == _room)
            return;
        Object.Need<GridCover>().GridClear();
        Pool.Return(Object);
    }
}
