/// <summary>What a karma card gives, for the rest of the run.</summary>
public abstract class KarmaPositiveEffect : KarmaCardEffect
{
    /// <summary>The card is no longer offered, but runs that have it keep it.</summary>
    public bool isRetired;

    /// <summary>
    /// The card came with <see cref="KarmaRngContract.CurrentCatalog"/>, and runs that began before it are never
    /// offered it. A new card needs this only if it brings a new catalog; then the older cards lose it.
    /// </summary>
    public bool isOnlyInNewestCatalog;

    /// <summary>True for a gain that ends all curses. The curse on its own card then never begins.</summary>
    public virtual bool LiftsCurses => false;

    /// <summary>What it makes stronger. Whoever has nothing of that kind would pay for nothing.</summary>
    protected virtual BlessSourceTag Strengthens => BlessSourceTag.None;

    /// <summary>Whoever has fewer curses on his board would get less than the card says.</summary>
    protected virtual int NeededCurses => 0;

    /// <summary>
    /// Whether the hero has enough of what it changes, such as gold that it multiplies. Else he would pay for next to
    /// nothing.
    /// </summary>
    protected virtual bool IsWorthIt => true;

    public override bool IsAvailableForPlayerType(PlayerType playerType) =>
        BlessingOffers.Has(playerType, Strengthens)
        && (NeededCurses == 0 || BingoManager.Instance.Curses.Count >= NeededCurses)
        && IsWorthIt;
}
