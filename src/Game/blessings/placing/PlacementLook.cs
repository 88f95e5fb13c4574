/// <summary>
/// Draws the board while a blessing is being placed: its lines, its curses, and the text that says what to do.
/// </summary>
sealed class PlacementLook(BlessBingoPopup view, CurseReveal reveal)
{
    /// <summary>The slot under the hand, if its blessing is shown where it would be left behind.</summary>
    BingoSlotUI? _emptied;

    static BoardCurses Curses => BingoManager.Instance.Curses;

    public void Show(BlessingPlacement placement)
    {
        _emptied = null;
        view.CurrentBoard.UpdateBoard(placement.Board, spawnEffects: false);
        ShowLines(placement.Board);
        view.SourceBlessSlot.SetBless(placement.At(BlessingPlacement.Source));
        Explain(placement);
        view.RemoveSlot.SetBless(placement.At(BlessingPlacement.Remove));
        ShowCurses();
        view.CurrentBoard.RefreshPendingNewBingoPulse(
            Curses.HoldBlessing(placement.Board) ? null : placement.Board,
            []
        );
    }

    /// <summary>
    /// Shows the lines that there would be if the player let go now, and the blessing that he would leave behind.
    /// </summary>
    public void ShowPromise(BlessingPlacement placement)
    {
        var promised = (BlessInstance?[,])placement.Board.Clone();
        _emptied?.SetBless(placement.Board.At(_emptied.GetIndex()));
        _emptied = null;
        BlessInstance? left = placement.At(BlessingPlacement.Remove);
        if (DraggableIcon.Instance.Over is { } over && over.GetIndex() is >= 0 and var slot)
        {
            promised.Put(slot, placement.InHand);
            if (placement.PushedOutOf(slot) is { } pushed)
            {
                left = pushed;
                _emptied = over;
                over.SetBless(null);
            }
        }
        view.RemoveSlot.SetBless(left);
        if (_emptied is { } from)
            view.RemoveSlot.tile?.Hop(from.Object.Position - view.RemoveSlot.Object.Position);
        ShowLines(promised);
        Explain(placement);
    }

    public void ShowCurses() =>
        view.CurrentBoard.ShowCursedSlots(reveal.Overlay ?? BingoManager.Instance.GetCursedSlots());

    void ShowLines(BlessInstance?[,] board) => view.CurrentBoard.ShowLines(Curses.WithoutDoomed(board));

    void Explain(BlessingPlacement placement)
    {
        List<BlessInstance?> onCurses = Curses.SlotsUnder(placement.Board).ConvertAll(placement.Board.At);
        bool isOverCurse = DraggableIcon.Instance.Over is { IsCursed: true },
            isFed = isOverCurse && placement.InHand is { IsEatenByCurses: true };
        view.Explain(
            placement.SlotOfNew is null && !placement.IsRefused ? placement.New : null,
            isFed: isFed || onCurses.Exists(static laid => laid is { IsEatenByCurses: true }),
            isLifted: onCurses.Exists(static laid => laid is { IsKnownPotion: true }),
            () => LinePromise.Write(placement.Board)
        );
    }
}
