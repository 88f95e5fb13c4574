/// <summary>
/// A copy of the board on which the player places one new blessing; nothing changes for the hero until he confirms. If
/// he puts the new blessing on a taken slot, the old one is pushed out into the remove slot, and returns when the new
/// one moves on. A blessing that is being dragged lies in no slot.
/// </summary>
public sealed class BlessingPlacement
{
    /// <summary>
    /// Two slots beside the board, used like the number of a slot: where the new blessing waits, and where one is left
    /// behind.
    /// </summary>
    public const int Source = -1,
        Remove = -2;

    readonly Func<int, bool> _isLocked;

    /// <summary>
    /// The slot where the new blessing lies, if it has pushed out the one that is in the remove slot now.
    /// </summary>
    int? _bumpedFrom;

    /// <param name="only">During the lesson about blessings, the one slot that accepts the new blessing.</param>
    public BlessingPlacement(
        BlessInstance newBlessing,
        BlessInstance?[,] board,
        Func<int, bool> isLocked,
        int? only = null
    )
    {
        New = newBlessing;
        Board = (BlessInstance?[,])board.Clone();
        _isLocked = isLocked;
        Only = only;
    }

    public BlessInstance New { get; }
    public BlessInstance?[,] Board { get; }
    public int? Only { get; }
    public BlessInstance? Removed { get; private set; }
    public BlessInstance? InHand { get; private set; }

    /// <summary>The slot from which the blessing in the hand was lifted.</summary>
    public int From { get; private set; }

    /// <summary>The player leaves the new blessing behind.</summary>
    public bool IsRefused => Removed == New;

    /// <summary>The new blessing still lies where it came, beside the board.</summary>
    public bool IsWaiting => InHand != New && !IsRefused && SlotOfNew is null;

    public int? SlotOfNew
    {
        get
        {
            for (int slot = 0; slot < Board.Length; slot++)
                if (Board.At(slot) == New)
                    return slot;
            return null;
        }
    }

    /// <summary>The new blessing lies on the board or is refused, and nothing is being dragged.</summary>
    public bool CanConfirm => InHand is null && (IsRefused || SlotOfNew is not null);

    public BlessInstance? At(int slot) =>
        slot switch
        {
            Source => IsWaiting ? New : null,
            Remove => Removed,
            _ => Board.At(slot),
        };

    public bool Lift(int from)
    {
        if (InHand is not null || At(from) is not { } lifted)
            return false;
        if (from >= 0 && _isLocked(from))
            return false;
        // During the lesson only the new blessing can be moved.
        if (Only is not null && lifted != New)
            return false;
        (InHand, From) = (lifted, from);
        if (from == Remove)
            Removed = null;
        else if (from >= 0)
            Board.Put(from, null);
        return true;
    }

    /// <param name="onto">The slot on which it is dropped; null beside all slots.</param>
    public DropResult LetGo(int? onto)
    {
        BlessInstance dropped = InHand!; // Only what was lifted is let go.
        DropResult result = onto switch
        {
            Source => OnSource(dropped),
            Remove => OnRemove(dropped),
            { } slot => OnBoard(dropped, slot),
            null => DropResult.Home,
        };
        if (result != DropResult.Laid)
            PutBack(dropped);
        InHand = null;
        return result;
    }

    /// <summary>
    /// The blessing that the new one would push out if it were laid on that slot of the board straight from where it
    /// came; null if there is none.
    /// </summary>
    public BlessInstance? PushedOutOf(int slot) =>
        From == Source && Removed is null && Only is null && !_isLocked(slot) ? Board.At(slot) : null;

    /// <summary>The slots to suggest for the new blessing: cursed ones only if no other is free.</summary>
    public IEnumerable<int> Offered(Func<int, bool> isCursed)
    {
        if (Only is { } only)
            return [only];
        return OfferedAtOnce(isCursed) is null ? Free() : Free(slot => isCursed(slot) == New.IsKnownPotion);
    }

    /// <summary>
    /// The first of <see cref="Offered"/>, but null where the player must decide himself: whether a curse may destroy
    /// the blessing, or whether to waste a potion, which works only on curses, on another slot.
    /// </summary>
    public int? OfferedAtOnce(Func<int, bool> isCursed) =>
        Only ?? (New.IsKnownPotion ? FirstFree(isCursed) : FirstSafe(isCursed));

    /// <summary>
    /// The old blessing that would be lost although the board has a free slot without a curse; null if there is none.
    /// </summary>
    public BlessInstance? NeedlesslyRemoved(Func<int, bool> isCursed) =>
        IsRefused || FirstSafe(isCursed) is null ? null : Removed;

    /// <summary>
    /// A blessing that a curse would eat although the board has a free slot without one; null if there is none.
    /// </summary>
    public BlessInstance? NeedlesslyFed(Func<int, bool> isCursed)
    {
        if (Only is not null || FirstSafe(isCursed) is null)
            return null;
        for (int slot = 0; slot < Board.Length; slot++)
            if (Board.At(slot) is { IsEatenByCurses: true } fed && isCursed(slot))
                return fed;
        return null;
    }

    void PutBack(BlessInstance dropped)
    {
        if (From == Remove)
            Removed = dropped;
        else if (From >= 0)
            Board.Put(From, dropped);
    }

    DropResult OnSource(BlessInstance dropped)
    {
        if (dropped != New)
            return DropResult.Home;
        ReturnBumped();
        return DropResult.Laid;
    }

    DropResult OnRemove(BlessInstance dropped)
    {
        if (From == Remove)
            return DropResult.Home;
        bool isTaken = From == Source && Removed is not null;
        if (isTaken || Only is not null)
            return DropResult.Refused;
        if (From >= 0)
            Board.Put(From, Removed);
        (Removed, _bumpedFrom) = (dropped, null);
        return DropResult.Laid;
    }

    DropResult OnBoard(BlessInstance dropped, int slot)
    {
        bool isMeantElsewhere = Only is { } only && only != slot;
        if (isMeantElsewhere || _isLocked(slot))
            return DropResult.Refused;
        if (dropped == New)
            return LayNew(slot);
        LayOld(dropped, slot);
        return DropResult.Laid;
    }

    DropResult LayNew(int slot)
    {
        // What it has pushed out of another slot returns there first, and the next one is pushed out instead.
        bool hasReturned = _bumpedFrom != slot && ReturnBumped(),
            comesFromBoard = From >= 0;
        if (comesFromBoard && !hasReturned)
            Board.Put(From, Board.At(slot)); // The two change places.
        else if (!TryBump(slot))
            return DropResult.Refused;
        Board.Put(slot, New);
        return DropResult.Laid;
    }

    void LayOld(BlessInstance dropped, int slot)
    {
        BlessInstance? there = Board.At(slot);
        if (From == Remove)
        {
            (Removed, _bumpedFrom) = (there, null);
            Board.Put(slot, dropped);
        }
        else if (there == New && ReturnBumped())
        {
            // The blessing that the new one had pushed out is back in this slot. The new one moves to where the dropped
            // one was, and pushes that out instead.
            Board.Put(From, New);
            (Removed, _bumpedFrom) = (dropped, From);
        }
        else
        {
            Board.Put(From, there);
            Board.Put(slot, dropped);
        }
    }

    /// <summary>
    /// Pushes whatever lies in the slot out into the remove slot. A blessing that is there already moves to a free slot
    /// of the board; false if there is none.
    /// </summary>
    bool TryBump(int slot)
    {
        BlessInstance? there = Board.At(slot);
        if (there is not null && Removed is { } waiting)
        {
            if (FirstFree() is not { } free)
                return false;
            Board.Put(free, waiting);
        }
        Removed = there ?? Removed;
        _bumpedFrom = there is null ? null : slot;
        return true;
    }

    /// <summary>Puts back what the new blessing has pushed out. False if there is nothing.</summary>
    bool ReturnBumped()
    {
        if (_bumpedFrom is not { } home)
            return false;
        Board.Put(home, Removed);
        (Removed, _bumpedFrom) = (null, null);
        return true;
    }

    int? FirstSafe(Func<int, bool> isCursed) => FirstFree(slot => !isCursed(slot));

    int? FirstFree(Func<int, bool>? isMeant = null)
    {
        foreach (int slot in Free(isMeant))
            return slot;
        return null;
    }

    /// <param name="isMeant">Null accepts every free slot, also cursed ones.</param>
    IEnumerable<int> Free(Func<int, bool>? isMeant = null)
    {
        for (int slot = 0; slot < Board.Length; slot++)
            if (Board.At(slot) is null && !_isLocked(slot) && isMeant?.Invoke(slot) != false)
                yield return slot;
    }
}
