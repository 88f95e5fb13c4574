/// <summary>
/// Keeps the last roll of a stone on the disk. It is written before the roll is paid, and again before the player takes
/// it, so that the same roll is found again after a lost answer or a killed game.
/// </summary>
sealed class RollJournal(string stone)
    : ItemJournal<PendingReroll>(ItemMutationJournal.Capture(), "stone-reroll:" + stone, found =>
        found.IsWholeFor(stone)
    )
{
    /// <summary>The server has to be asked again what became of the last roll.</summary>
    public bool IsUnresolved => Pending is { phase: not RerollPhase.Paid };

    /// <inheritdoc cref="ItemJournal{T}.TryKeep"/>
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
