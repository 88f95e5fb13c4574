/// <summary>What a karma card gives, for the rest of the run.</summary>
public abstract class KarmaPositiveEffect : KarmaCardEffect
{
    /// <summary>No longer offered, but runs that have it keep it.</summary>
    public bool isRetired;
}
