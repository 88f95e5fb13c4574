using System.Collections;
using Audio.SFX;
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

    /// <summary>The blessing that the player is dragging, and its slot before that.</summary>
    (BlessInstance Blessing, int From)? _inHand;
    bool _isCommitting,
        _isConfirming;
    Routine? _confirming;

    static BingoManager Board => BingoManager.Instance;
    static DraggableIcon Hand => DraggableIcon.Instance;

    /// <summary>Null if the scene was unloaded in the middle of a drag.</summary>
    static DraggableIcon? HandOrNone => DraggableIcon.InstanceOrNone;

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

    /// <summary>Keeps the arrangement as it is right now, and closes the screen at once.</summary>
    public void Close()
    {
        if (_arranged is null)
            return;
        PutBack();
        Commit();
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
        PutBack();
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
            Abandon();
        else if (_isCommitting || _isConfirming)
            arranged.Board = (BlessInstance?[,])now.Clone();
        else if (!now.HoldsSame(arranged.Committed))
        {
            // Confirming the old arrangement would lose a blessing that has come, or bring back one that has gone.
            DropHand();
            TakeBoard();
        }
        else
            Refresh();
    }

    void TakeBoard()
    {
        _arranged = new(Board);
        Refresh();
    }

    /// <summary>The board has another size now, so there is nothing left to arrange.</summary>
    void Abandon()
    {
        DropHand();
        Leave();
    }

    void DropHand()
    {
        if (_inHand is null)
            return;
        _inHand = null;
        HandOrNone?.LetGo(DropResult.Home, redraw: static () => { }); // The old arrangement isn't shown again.
    }

    void Refresh()
    {
        if (_arranged is not { Board: var now } arranged)
            return;
        BingoBoardView shown = BingoBoardView.ShowOne(bingoBoardView_3X3, bingoBoardView_4X4);
        shown.UpdateBoard(now, spawnEffects: false);
        shown.ShowCursedSlots(Board.GetCursedSlots());
        shown.RefreshPendingNewBingoPulse(Board.Curses.HoldBlessing(now) ? null : now, arranged.LinesBefore);
    }

    void OnBeginSlotDrag(int fromIndex, BlessInstance bless)
    {
        if (_isConfirming || _inHand is not null || Board.IsSlotLocked(fromIndex))
            return;
        if (_arranged is not { Board: var now } || now.At(fromIndex) != bless)
            return;
        _inHand = (bless, fromIndex);
        now.Put(fromIndex, null);
        Hand.Show(bless, fromIndex, Shown.slots);
        Refresh();
    }

    void OnEndSlotDrag()
    {
        if (HandOrNone is { IsShown: true, IsHeld: false } hand)
            LetGo(hand.Over);
    }

    void LetGo(BingoSlotUI? onto)
    {
        if (_inHand is not (var dropped, var from) || _arranged is not { Board: var now })
            return;
        _inHand = null;
        (DropResult result, int to) = onto?.GetIndex() switch
        {
            null => (DropResult.Home, from),
            { } locked when Board.IsSlotLocked(locked) => (DropResult.Refused, from),
            { } free => (DropResult.Laid, free),
        };
        // The two change places.
        now.Put(from, now.At(to));
        now.Put(to, dropped);
        Sfx.Play(
            result switch
            {
                DropResult.Laid => SfxId.UI_BingoSlotPlace,
                DropResult.Home => SfxId.UI_Cancel,
                _ => SfxId.UI_Error,
            }
        );
        HandOrNone?.LetGo(result, Refresh);
    }

    void PutBack() => LetGo(null);

    void OnConfirmClick()
    {
        if (_isConfirming || _arranged is null)
            return;
        PutBack();
        SetPressable(false);
        _isConfirming = true;
        _confirming = Run(Co_Confirm());
    }

    IEnumerator Co_Confirm()
    {
        Commit();
        List<int> broken = Board.Curses.SlotsUnder(Board.GetCurrentBoardState());
        Board.Curses.ResolveCursedSlotsWithBlessings();
        Shown.UpdateBoard(Board.GetCurrentBoardState(), spawnEffects: false);
        foreach (int slot in broken)
            Shown.BreakCurse(slot);
        if (broken.Count > 0)
            yield return Wait.RealSeconds(curseEffectDuration);
        Leave();
    }

    /// <summary>Makes the arrangement the hero's board. Saves nothing if it hasn't changed.</summary>
    void Commit()
    {
        if (_arranged is not { HasChanged: true } arranged)
            return;
        _isCommitting = true;
        try
        {
            Board.UpdateBoardState(arranged.Board);
        }
        finally
        {
            _isCommitting = false;
        }
        arranged.Committed = (BlessInstance?[,])arranged.Board.Clone();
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

    /// <summary>The blessings as the player has arranged them, beside the hero's board as it is.</summary>
    sealed class Arrangement(BingoManager board)
    {
        public BlessInstance?[,] Board { get; set; } = board.GetCurrentBoardState();
        public BlessInstance?[,] Committed { get; set; } = board.GetCurrentBoardState();
        public IReadOnlyList<BingoLine> LinesBefore { get; } = [.. board.CompletedLines];

        public bool HasChanged => !Board.Cast<BlessInstance?>().SequenceEqual(Committed.Cast<BlessInstance?>());
    }
}
