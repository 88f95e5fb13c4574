using System.Collections;
using Audio.SFX;
using Engine;

/// <summary>Blessings change places on a copy of the board, which becomes the board when the player confirms.</summary>
public sealed class BlessRearrangeController : Component
{
    public required PopupUI rearrangePopupUI;
    public required BingoBoardView bingoBoardView_4X4,
        bingoBoardView_3X3;
    public required Button confirmButton;
    public float curseEffectDuration = 0.8f;

    BlessInstance?[,]? _preview,
        _committed;
    List<BingoLine> _linesBefore = [];
    BlessInstance? _inHand;
    int _from;
    bool _isCommitting,
        _isConfirming;
    Routine? _confirming;

    static BingoManager Board => BingoManager.Instance;
    static DraggableIcon Hand => DraggableIcon.Instance;

    /// <summary>A scene that goes may take it away in the middle of a drag.</summary>
    static DraggableIcon? HandThatIsLeft => DraggableIcon.InstanceOrNone;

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

    /// <summary>Keeps the blessings as they lie just now, and closes the screen at once.</summary>
    public void Close()
    {
        if (_preview is null)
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
            (_preview, _committed) = (null, null);
    }

    void BoardUpdated(BlessInstance?[,] now)
    {
        if (_preview is { } shown && shown.Length != now.Length)
            Abandon();
        else if (_isCommitting || _isConfirming)
            _preview = (BlessInstance?[,])now.Clone();
        else if (_committed is { } before && !now.HoldsSame(before))
        {
            // A blessing that came or went would be lost, or come back, with the old arrangement.
            DropHand();
            TakeBoard();
        }
        else
            Refresh();
    }

    void TakeBoard()
    {
        _linesBefore = [.. Board.CompletedLines];
        (_preview, _committed) = (Board.GetCurrentBoardState(), Board.GetCurrentBoardState());
        Refresh();
    }

    /// <summary>Another board has taken the place of the one that was arranged.</summary>
    void Abandon()
    {
        DropHand();
        Leave();
    }

    void DropHand()
    {
        if (_inHand is null)
            return;
        (_preview, _inHand) = (null, null);
        HandThatIsLeft?.LetGo(DropResult.Home, Refresh);
    }

    void Refresh()
    {
        if (_preview is not { } preview)
            return;
        BingoBoardView shown = BingoBoardView.ShowOne(bingoBoardView_3X3, bingoBoardView_4X4);
        shown.UpdateBoard(preview, spawnEffects: false);
        shown.ShowCursedSlots(Board.GetCursedSlots());
        shown.RefreshPendingNewBingoPulse(Board.Curses.HoldBlessing(preview) ? null : preview, _linesBefore);
    }

    void OnBeginSlotDrag(int fromIndex, BlessInstance bless)
    {
        if (_isConfirming || _inHand is not null || _preview?.At(fromIndex) != bless || Board.IsSlotLocked(fromIndex))
            return;
        (_inHand, _from) = (bless, fromIndex);
        _preview.Put(fromIndex, null);
        Hand.Show(bless, fromIndex, Shown.slots);
        Refresh();
    }

    void OnEndSlotDrag()
    {
        if (HandThatIsLeft is { IsShown: true, IsHeld: false } hand)
            LetGo(hand.Over);
    }

    void LetGo(BingoSlotUI? onto)
    {
        if (_inHand is not { } dropped || _preview is not { } preview)
            return;
        _inHand = null;
        (DropResult result, int to) = onto?.GetIndex() switch
        {
            null => (DropResult.Home, _from),
            { } locked when Board.IsSlotLocked(locked) => (DropResult.Refused, _from),
            { } free => (DropResult.Laid, free),
        };
        BlessInstance? there = preview.At(to);
        preview.Put(to, dropped);
        if (to != _from)
            preview.Put(_from, there);
        Sfx.Play(
            result switch
            {
                DropResult.Laid => SfxId.UI_BingoSlotPlace,
                DropResult.Home => SfxId.UI_Cancel,
                _ => SfxId.UI_Error,
            }
        );
        HandThatIsLeft?.LetGo(result, Refresh);
    }

    void PutBack()
    {
        if (_inHand is not null)
            LetGo(null);
    }

    void OnConfirmClick()
    {
        if (_isConfirming || _preview is null)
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

    /// <summary>An arrangement that is the old one again saves nothing.</summary>
    void Commit()
    {
        if (
            _preview is not { } preview
            || _committed is not { } before
            || preview.Cast<BlessInstance?>().SequenceEqual(before.Cast<BlessInstance?>())
        )
            return;
        _isCommitting = true;
        try
        {
            Board.UpdateBoardState(preview);
        }
        finally
        {
            _isCommitting = false;
        }
        _committed = (BlessInstance?[,])preview.Clone();
    }

    void Leave()
    {
        _preview = null;
        _committed = null;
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
