/// <summary>
/// A request about items that isn't settled yet, as the disk has it: written before it is sent, and found again after
/// a lost answer or a killed game.
/// </summary>
/// <param name="isWhole">False for a record in which something is missing. It then counts as damaged.</param>
public class ItemJournal<T>(ItemMutationJournal.Scope scope, string operation, Predicate<T> isWhole)
    where T : class
{
    /// <summary>Null when all is settled.</summary>
    public T? Pending { get; private set; }

    /// <summary>
    /// Whether the journal was read. Until then nothing new may begin, since something older may wait there.
    /// </summary>
    public bool IsRead { get; private set; }

    /// <summary>False while the disk can't be read, or nobody is signed in.</summary>
    /// <param name="wasDamaged">Called when the journal can't be understood, so nobody knows what was asked.</param>
    public bool TryRead(Action? wasDamaged = null)
    {
        if (!ItemMutationJournal.TryRead(scope, operation, out T? pending, isWhole, wasDamaged))
            return false;
        (Pending, IsRead) = (pending, true);
        return true;
    }

    /// <summary>False when the disk has refused; then all is as before.</summary>
    public bool TryKeep(T? pending)
    {
        if (!ItemMutationJournal.TryWrite(scope, operation, pending))
            return false;
        Pending = pending;
        return true;
    }
}
