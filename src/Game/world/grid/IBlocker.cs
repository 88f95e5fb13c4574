/// <summary>Something that may be in the way.</summary>
public interface IBlocker
{
    bool BlocksMovement(MovementType moveType);
}
