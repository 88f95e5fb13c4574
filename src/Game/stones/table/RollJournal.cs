/// <summary>
/// Keeps the last roll of a stone on the disk. It is written before the roll is paid, and again before the player takes
/// it, so that the same roll is found again after a lost answer or a killed game.
/// </summary>
sealed class RollJournal(string stone)
{
    readonly ItemMutationJournal.Scope _scope = ItemMutationJournal.Capture();
    readonly string _operation = "stone-reroll:" + stone;

    public PendingReroll? Pending { get; private set; }

    /// <summary>
    /// Whether the journal was read. Until then no roll may begin, since an older one may wait there.
    /// </summary>
    public bool IsRead { get; private set; }

    /// <summary>The server has to be asked again what became of the last roll.</summary>
    public bool IsUnresolved => Pending is { phase: not RerollPhase.Paid };

    /// <param name="wasDamaged">Called when the journal can't be understood, so nobody knows what was paid.</param>
    public bool TryRead(Action wasDamaged)
    {
        if (
            !ItemMutationJournal.TryRead(
                _scope,
                _operation,
                out PendingReroll? pending,
                found => found.IsWholeFor(stone),
                wasDamaged
            )
        )
            return false;
        (Pending, IsRead) = (pending, true);
        return true;
    }

    /// <summary>False when the disk has refused; then all is as before.</summary>
    public bool TryKeep(PendingReroll? pending)
    {
        if (!ItemMutationJournal.TryWrite(_scope, _operation, pending))
            return false;
        Pending = pending;
        return true;
    }

    /// <inheritdoc cref="TryKeep"/>
    public bool TryMoveTo(RerollPhase phase)
    {
        PendingReroll pending = Pending!; // Whoever pays or takes a roll has kept it before.
        RerollPhase before = pending.phase;
        pending.phase = phase;
        if (TryKeep(pending))
            return true;
        pending.phase = before;
        return false;
    }
}
