/// <summary>What can be sent to another cell.</summary>
public interface IMovable
{
    MovementType MoveType { get; }
    bool IsMoving { get; }
    void MoveTo(Grid targetGrid);
    void JumpTo(Grid targetGrid, float jumpDuration, float jumpForce);
}
