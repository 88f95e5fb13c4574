/// <summary>Can only summon a limited number of times in its life.</summary>
public interface ITotem
{
    /// <summary>Uses up one summon. False when none is left.</summary>
    bool TryConsumeSummonUse();
}
