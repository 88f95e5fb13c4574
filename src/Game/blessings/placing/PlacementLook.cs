/// <summary>
/// What the board says while a blessing is laid on it: its lines, its curses, and what is still to be done.
/// </summary>
sealed class PlacementLook(BlessBingoPopup view, CurseReveal reveal)
{
    static BoardCurses Curses => BingoManager.Instance.Curses;

    /// <param name="alsoCurses">Not while some of them are breaking.</param>
    public void Show(BlessingPlacement placement, bool alsoCurses)
    {
        view.CurrentBoard.UpdateBoard(placement.Board, spawnEffects: false);
        ShowLines((BlessInstance?[,])placement.Board.Clone());
        view.SourceBlessSlot.SetBless(placement.At(BlessingPlacement.Source));
        Explain(placement);
        view.RemoveSlot.SetBless(placement.At(BlessingPlacement.Remove));
        if (alsoCurses)
            ShowCurses();
        view.CurrentBoard.RefreshPendingNewBingoPulse(
            Curses.HoldBlessing(placement.Board) ? null : placement.Board,
            []
        );
    }

    /// <summary>The lines that there would be if the player let go now.</summary>
    public void ShowPromise(BlessingPlacement placement, BlessInstance inHand)
    {
        var promised = (BlessInstance?[,])placement.Board.Clone();
        if (DraggableIcon.Instance.Over?.GetIndex() is { } slot and >= 0)
            promised.Put(slot, inHand);
        ShowLines(promised);
        Explain(placement);
    }

    public void ShowCurses() =>
        view.CurrentBoard.ShowCursedSlots(reveal.Overlay ?? BingoManager.Instance.GetCursedSlots());

    /// <summary>Curses will eat what lies on them: no line goes through them.</summary>
    void ShowLines(BlessInstance?[,] board)
    {
        for (int slot = 0; slot < board.Length; slot++)
            if (Curses.IsSlotCursed(slot))
                board.Put(slot, null);
        view.CurrentBoard.ShowLines(KarmaHiddenBlessingVisual.VisibleBoard(board));
    }

    void Explain(BlessingPlacement placement)
    {
        bool isFed = placement.InHand is { IsKnownPotion: false } && DraggableIcon.Instance.Over is { IsCursed: true },
            isLifted = false;
        for (int slot = 0; slot < placement.Board.Length; slot++)
            if (Curses.IsSlotCursed(slot) && placement.Board.At(slot) is { } laid)
                (isFed, isLifted) = (isFed || !laid.IsKnownPotion, isLifted || laid.IsKnownPotion);
        view.Explain(placement.SlotOfNew is null && !placement.IsRefused ? placement.New : null, isFed, isLifted);
    }
}
