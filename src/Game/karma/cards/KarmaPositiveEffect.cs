/// <summary>What a karma card gives, for the rest of the run.</summary>
public abstract class KarmaPositiveEffect : KarmaCardEffect
{
    /// <summary>No longer offered, but runs that have it keep it.</summary>
    public bool isRetired;

    /// <summary>All curses end, and the one on its own card never begins.</summary>
    public virtual bool LiftsCurses => false;
}
