/// <summary>
/// One new blessing and the board on which it is to lie. Whatever is in the hand is in no slot, and nothing changes for
/// the hero until the player confirms: all of this is a copy.
/// </summary>
public sealed class BlessingPlacement
{
    /// <summary>In place of a slot of the board: where the new one waits, and where one is left behind.</summary>
    public const int Source = -1,
        Remove = -2;

    readonly Func<int, bool> _isLocked;

    /// <summary>The slot from which the new one has pushed what lies in the remove slot.</summary>
    int? _bumpedFrom;

    /// <param name="only">While blessings are taught, the one slot that takes the new one.</param>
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

    /// <summary>Where the one in the hand comes from.</summary>
    public int From { get; private set; }

    /// <summary>The player wants none of it.</summary>
    public bool IsRefused => Removed == New;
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

    /// <summary>The new one lies on the board, or the player wants none of it.</summary>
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
        // While blessings are taught, those that lie there stay.
        if (Only is not null && lifted != New)
            return false;
        (InHand, From) = (lifted, from);
        if (from == Remove)
            Removed = null;
        else if (from >= 0)
            Board.Put(from, null);
        return true;
    }

    /// <param name="onto">Nothing when it is let go beside all slots.</param>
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

    /// <summary>Where the new one may go: a cursed slot only when there is no other one.</summary>
    public int? Offered(Func<int, bool> isCursed) => OfferedAtOnce(isCursed) ?? FirstFree();

    /// <summary>
    /// As <see cref="Offered"/>, but none where the player must decide himself: whether a curse gets the blessing, or
    /// whether a potion, which works only on curses, is wasted on another slot.
    /// </summary>
    public int? OfferedAtOnce(Func<int, bool> isCursed) =>
        Only ?? (New.IsKnownPotion ? FirstFree(isCursed) : FirstSafe(isCursed));

    /// <summary>
    /// A blessing that the hero had before lies on the slot for removing, although another would take it.
    /// </summary>
    public BlessInstance? NeedlesslyRemoved(Func<int, bool> isCursed) =>
        IsRefused || FirstSafe(isCursed) is null ? null : Removed;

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
        bool isNew = dropped == New,
            isMeantElsewhere = Only is { } only && only != slot;
        if (isMeantElsewhere || _isLocked(slot))
            return DropResult.Refused;
        // A blessing that the new one has pushed out of another slot comes home first.
        bool hasReturned = isNew && _bumpedFrom != slot && ReturnBumped();
        BlessInstance? there = Board.At(slot);
        if (From == Source)
        {
            if (!TryBump(there, slot))
                return DropResult.Refused;
        }
        else if (From == Remove)
        {
            // The two change places.
            Removed = there;
            _bumpedFrom = isNew && there is not null ? slot : null;
        }
        else if (!isNew && there == New && _bumpedFrom == slot)
        {
            // The blessing that was pushed out of this slot comes home, and the new one moves to where the dropped one
            // was.
            Board.Put(slot, Removed);
            Board.Put(From, New);
            (Removed, _bumpedFrom) = (dropped, From);
            return DropResult.Laid;
        }
        else if (hasReturned)
        {
            // The new one pushes out the next one instead.
            Removed = there;
            _bumpedFrom = there is null ? null : slot;
        }
        else if (From != slot)
            Board.Put(From, there);
        Board.Put(slot, dropped);
        return DropResult.Laid;
    }

    /// <summary>Pushes out what lies in the slot. What was pushed out before comes back to a free one.</summary>
    bool TryBump(BlessInstance? there, int slot)
    {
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

    bool ReturnBumped()
    {
        if (_bumpedFrom is not { } home)
            return false;
        Board.Put(home, Removed);
        (Removed, _bumpedFrom) = (null, null);
        return true;
    }

    int? FirstSafe(Func<int, bool> isCursed) => FirstFree(slot => !isCursed(slot));

    /// <param name="isMeant">Null for all: a cursed slot is free as well.</param>
    int? FirstFree(Func<int, bool>? isMeant = null)
    {
        for (int slot = 0; slot < Board.Length; slot++)
            if (Board.At(slot) is null && !_isLocked(slot) && isMeant?.Invoke(slot) != false)
                return slot;
        return null;
    }
}
