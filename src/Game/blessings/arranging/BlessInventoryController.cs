using Engine;

/// <summary>Shows the blessings as they lay when the screen was opened, and the curses as they are now.</summary>
public sealed class BlessInventoryController : Component
{
    public required BlessInventoryPopup popupUI;
    public required BingoBoardView bingoBoardView_4X4,
        bingoBoardView_3X3;
    public required CurseReveal reveal;
    public required KarmaInventoryPopupController karmaCards;

    BlessInstance?[,]? _preview;

    BingoBoardView Shown => BingoBoardView.Choose(bingoBoardView_3X3, bingoBoardView_4X4);

    /// <param name="showsCards">Begins with the cards of karma in place of the board.</param>
    public void Open(Player player, bool showsCards = false)
    {
        if (player.IsDie || GameManager.Instance.onGameStop || GameManager.Instance.onTransition)
            return;
        BingoBoardView shown = Shown;
        shown.SetupSlots(SlotMode.Info);
        shown.SetSlotsInteractable(true);
        _preview = BingoManager.Instance.GetCurrentBoardState();
        Refresh();
        popupUI.Open();
        karmaCards.Open(showsCards);
        reveal.Begin(shown, Refresh);
    }

    public void Close() => UIManager.Instance.CloseSpecificPopup(popupUI);

    /// <summary>Stops everything that moves, and lets nothing be tapped while the screen closes.</summary>
    public void PrepareCloseSequence()
    {
        reveal.Cancel();
        karmaCards.OnPopupClosed();
        Shown.SetSlotsInteractable(false);
        Shown.RefreshPendingNewBingoPulse(null, []);
    }

    protected override void Enabled()
    {
        EventManager.Instance.OnBoardUpdated += BoardUpdated;
    }

    protected override void Disabled()
    {
        _preview = null;
        EventManager.Instance.OnBoardUpdated -= BoardUpdated;
    }

    void BoardUpdated(BlessInstance?[,] now) => Refresh();

    void Refresh()
    {
        // Something around the popup may have been switched off and on again.
        if (_preview is null)
            return;
        BingoManager board = BingoManager.Instance;
        // The board has another size now.
        if (_preview.Length != board.TotalSlots)
            _preview = board.GetCurrentBoardState();
        BingoBoardView shown = BingoBoardView.ShowOne(bingoBoardView_3X3, bingoBoardView_4X4);
        shown.UpdateBoard(_preview, spawnEffects: false);
        shown.ShowCursedSlots(reveal.Overlay ?? board.GetCursedSlots());
        shown.RefreshPendingNewBingoPulse(board.Curses.HoldBlessing(_preview) ? null : _preview, []);
    }
}
