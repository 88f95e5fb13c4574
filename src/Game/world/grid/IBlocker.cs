/// <summary>What may stand in the way.</summary>
public interface IBlocker
{
    bool BlocksMovement(MovementType moveType);
}
