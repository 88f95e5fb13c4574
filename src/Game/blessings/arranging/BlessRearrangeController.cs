using System.Collections;
using Engine;

/// <summary>
/// Lets the player rearrange the blessings on a copy of the board, which replaces the board when he confirms.
/// </summary>
public sealed class BlessRearrangeController : Component
{
    public required PopupUI rearrangePopupUI;
    public required BingoBoardView bingoBoardView_4X4,
        bingoBoardView_3X3;
    public required Button confirmButton;
    public float curseEffectDuration = 0.8f;

    /// <summary>Null while the screen is closed.</summary>
    Arrangement? _arranged;
    bool _isConfirming,
        _isFed;
    Routine? _confirming;

    /// <summary>A curse eats a blessing if the player lets go or confirms now.</summary>
    public bool FeedsCurse =>
        _isFed
        || _arranged?.InHand is { IsEatenByCurses: true }
            && DraggableIcon.Instance is { IsShown: true, Over.IsCursed: true };

    static BingoManager Board => BingoManager.Instance;

    BingoBoardView Shown => BingoBoardView.Choose(bingoBoardView_3X3, bingoBoardView_4X4);

    /// <param name="player">Changes nothing: there is one board, and it is that of the run's hero.</param>
    public void Open(Player player)
    {
        if (rearrangePopupUI.IsOpen)
            return;
        Shown.SetupSlots(SlotMode.Draggable, OnBeginSlotDrag, OnEndSlotDrag);
        SetPressable(true);
        TakeBoard();
        rearrangePopupUI.ConfigureDimClickToClose(false);
        rearrangePopupUI.Open();
        if (Shown.slots.FirstOrDefault(static slot => slot.GetCurrentBless() is not null) is { } first)
            KeyCursor.Instance.Offer(first);
    }

    /// <summary>Keeps the arrangement as it is right now. Doesn't wait to show which curses it breaks.</summary>
    public void Close()
    {
        if (_arranged is not { } arranged)
            return;
        arranged.PutBack();
        arranged.Commit();
        Board.Curses.ResolveCursedSlotsWithBlessings();
        Leave();
    }

    protected override void Created() => confirmButton.Clicked += OnConfirmClick;

    protected override void Enabled()
    {
        EventManager.Instance.OnBoardUpdated += BoardUpdated;
    }

    protected override void Disabled()
    {
        EventManager.Instance.OnBoardUpdated -= BoardUpdated;
        _arranged?.PutBack();
        if (_isConfirming)
            Leave();
        // Perhaps only something around the popup was switched off for a moment.
        if (!rearrangePopupUI.IsOpen)
            _arranged = null;
    }

    void BoardUpdated(BlessInstance?[,] now)
    {
        if (_arranged is not { } arranged)
            return;
        if (arranged.Board.Length != now.Length)
        {
            // The board has another size now, so there is nothing left to arrange.
            arranged.Drop();
            Leave();
        }
        else if (arranged.Fits(now))
            Show(arranged);
        else if (!_isConfirming)
        {
            // Confirming the old arrangement would lose a blessing that has come, or bring back one that has gone.
            arranged.Drop();
            TakeBoard();
        }
    }

    void TakeBoard()
    {
        _arranged = new(Board, Show);
        Show(_arranged);
    }

    void Show(Arrangement arranged)
    {
        BlessInstance?[,] now = arranged.Board;
        BingoBoardView shown = BingoBoardView.ShowOne(bingoBoardView_3X3, bingoBoardView_4X4);
        shown.UpdateBoard(now, spawnEffects: false);
        shown.ShowCursedSlots(Board.GetCursedSlots());
        _isFed = Board.Curses.SlotsUnder(now).Exists(slot => now.At(slot) is { IsEatenByCurses: true });
        shown.RefreshPendingNewBingoPulse(Board.Curses.HoldBlessing(now) ? null : now, arranged.LinesBefore);
        Object.Need<BlessRearrangePopup>().Promise(now);
    }

    void OnBeginSlotDrag(int fromIndex, BlessInstance bless) => _arranged?.Lift(fromIndex, bless, Shown.slots);

    void OnEndSlotDrag() => _arranged?.EndDrag();

    void OnConfirmClick()
    {
        if (_arranged is not { } arranged)
            return;
        arranged.PutBack();
        SetPressable(false);
        _isConfirming = true;
        _confirming = Run(Co_Confirm(arranged));
    }

    IEnumerator Co_Confirm(Arrangement arranged)
    {
        arranged.Commit();
        List<int> broken = Board.Curses.SlotsUnder(Board.GetCurrentBoardState());
        Board.Curses.ResolveCursedSlotsWithBlessings();
        Shown.UpdateBoard(Board.GetCurrentBoardState(), spawnEffects: false);
        foreach (int slot in broken)
            Shown.BreakCurse(slot);
        if (broken.Count > 0)
            yield return Wait.RealSeconds(curseEffectDuration);
        Leave();
    }

    void Leave()
    {
        _arranged = null;
        _isConfirming = false;
        _confirming?.Stop();
        UIManager.Instance.CloseSpecificPopup(rearrangePopupUI);
    }

    void SetPressable(bool pressable)
    {
        confirmButton.isPressable = pressable;
        Shown.SetSlotsInteractable(pressable);
    }
}
