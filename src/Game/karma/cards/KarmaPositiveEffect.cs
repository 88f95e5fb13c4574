/// <summary>What a karma card gives, for the rest of the run.</summary>
public abstract class KarmaPositiveEffect : KarmaCardEffect
{
    /// <summary>The card is no longer offered, but runs that have it keep it.</summary>
    public bool isRetired;

    /// <summary>True for a gain that ends all curses: the one on its own card then never begins.</summary>
    public virtual bool LiftsCurses => false;
}
