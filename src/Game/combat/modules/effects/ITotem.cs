/// <summary>Calls only so many in its life.</summary>
public interface ITotem
{
    /// <summary>False when it has called them all.</summary>
    bool TryConsumeSummonUse();
}
