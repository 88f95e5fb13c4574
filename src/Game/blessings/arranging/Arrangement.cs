using Audio.SFX;

/// <summary>
/// The blessings as the player has arranged them, beside the hero's board as it is. The player drags them from slot to
/// slot; the one in his hand lies in no slot.
/// </summary>
/// <param name="redraw">Draws the arrangement after each change.</param>
sealed class Arrangement(BingoManager board, Action<Arrangement> redraw)
{
    BlessInstance?[,] _committed = board.GetCurrentBoardState();

    /// <summary>The blessing that the player is dragging, and its slot before that.</summary>
    (BlessInstance Blessing, int From)? _inHand;

    public BlessInstance? InHand => _inHand?.Blessing;
    public BlessInstance?[,] Board { get; } = board.GetCurrentBoardState();
    public IReadOnlyList<BingoLine> LinesBefore { get; } = [.. board.CompletedLines];

    /// <summary>Null if the scene was unloaded in the middle of a drag.</summary>
    static DraggableIcon? HandOrNone => DraggableIcon.InstanceOrNone;

    public void Lift(int from, BlessInstance blessing, IReadOnlyList<BingoSlotUI> slots)
    {
        if (_inHand is not null || board.IsSlotLocked(from))
            return;
        _inHand = (blessing, from);
        Board.Put(from, null);
        DraggableIcon.Instance.Show(blessing, from, slots);
        redraw(this);
    }

    /// <summary>A finger was lifted, perhaps another one than that which drags.</summary>
    public void EndDrag()
    {
        if (HandOrNone is { IsShown: true, IsHeld: false } hand)
            LetGo(hand.Over);
    }

    /// <summary>Interrupts a drag: the blessing goes back to where it was.</summary>
    public void PutBack() => LetGo(null);

    /// <summary>Ends a drag without drawing anything, as this arrangement isn't shown again.</summary>
    public void Drop()
    {
        if (_inHand is null)
            return;
        _inHand = null;
        HandOrNone?.LetGo(DropResult.Home, redraw: static () => { });
    }

    /// <summary>Makes the arrangement the hero's board. Saves nothing if it hasn't changed.</summary>
    public void Commit()
    {
        if (Board.Cast<BlessInstance?>().SequenceEqual(_committed.Cast<BlessInstance?>()))
            return;
        // First, since the screen is told of the new board at once and compares it with this.
        _committed = (BlessInstance?[,])Board.Clone();
        board.UpdateBoardState(Board);
    }

    /// <summary>Whether the hero's board still holds the blessings that are being arranged here.</summary>
    public bool Fits(BlessInstance?[,] now) => now.HoldsSame(_committed);

    void LetGo(BingoSlotUI? onto)
    {
        if (_inHand is not (var dropped, var from))
            return;
        _inHand = null;
        (DropResult result, int to) = onto?.GetIndex() switch
        {
            null => (DropResult.Home, from),
            { } locked when board.IsSlotLocked(locked) => (DropResult.Refused, from),
            { } free => (DropResult.Laid, free),
        };
        // The two change places.
        Board.Put(from, Board.At(to));
        Board.Put(to, dropped);
        Sfx.Play(
            result switch
            {
                DropResult.Laid => SfxId.UI_BingoSlotPlace,
                DropResult.Home => SfxId.UI_Cancel,
                _ => SfxId.UI_Error,
            }
        );
        HandOrNone?.LetGo(result, () => redraw(this));
    }
}
