/// <summary>What can be sent to another cell.</summary>
public interface IMovable
{
    MovementType MoveType { get; }
    bool IsMoving { get; }
    void MoveTo(Grid targetGrid);

    /// <param name="jumpForce">Changes nothing: all jumps are equally high.</param>
    void JumpTo(Grid targetGrid, float jumpDuration, float jumpForce);
}
