using Audio.SFX;

/// <summary>
/// Lets the player carry blessings between the slots of the board and those beside it, by dragging them or by a tap on
/// an empty slot.
/// </summary>
/// <param name="changed">Draws the placement after each change.</param>
sealed class PlacementHand(BlessBingoPopup view, CurseReveal reveal, PlacementLook look, Action changed)
{
    BingoSlotUI[] _slots = [];

    /// <summary>Null between two turns.</summary>
    BlessingPlacement? _placement;

    static DraggableIcon Carrier => DraggableIcon.Instance;

    /// <summary>Null if the scene was unloaded in the middle of a drag.</summary>
    static DraggableIcon? CarrierOrNone => DraggableIcon.InstanceOrNone;

    /// <summary>Shows the board that has the run's size, and lets the blessings of this placement be moved.</summary>
    public void Begin(BlessingPlacement placement)
    {
        _placement = placement;
        BingoBoardView shown = BingoBoardView.ShowOne(view.BoardView_3X3, view.BoardView_4X4);
        shown.SetupSlots(SlotMode.Draggable, Lift, EndDrag, Tap);
        view.SourceBlessSlot.Setup(BlessingPlacement.Source, SlotMode.Draggable, null, Lift, EndDrag);
        view.RemoveSlot.Setup(BlessingPlacement.Remove, SlotMode.Draggable, Tap, Lift, EndDrag);
        _slots = [.. shown.slots, view.SourceBlessSlot, view.RemoveSlot];
        SetInteractable(true);
    }

    /// <summary>From now on the slots take neither drags nor taps.</summary>
    public void Lock() => SetInteractable(false);

    public void End() => _placement = null;

    /// <summary>Interrupts a drag: the blessing goes back to where it was.</summary>
    public void PutBack() => LetGo(onto: null);

    /// <summary>Ends a drag without drawing anything, as this placement isn't shown again.</summary>
    public void Drop()
    {
        if (CarrierOrNone is not { IsShown: true } hand)
            return;
        hand.Moved -= ShowPromise;
        hand.LetGo(DropResult.Home, redraw: static () => { });
    }

    void Lift(int from, BlessInstance blessing)
    {
        // The camp's curse reveal locks the slots of the board, but not those beside it.
        if (reveal.Overlay is not null || _placement?.Lift(from) != true)
            return;
        Carrier.Moved += ShowPromise;
        Carrier.Show(blessing, from, _slots);
        changed();
    }

    /// <summary>A tap on an empty slot moves the new blessing there, also from another slot.</summary>
    /// <param name="isTaken">Never true: a tap on a blessing shows what it does.</param>
    void Tap(int slot, bool isTaken)
    {
        if (_placement is not { InHand: null } placement)
            return;
        int elsewhere = placement.IsRefused ? BlessingPlacement.Remove : BlessingPlacement.Source;
        Lift(placement.SlotOfNew ?? elsewhere, placement.New);
        LetGo(slot);
    }

    /// <summary>A finger was lifted, perhaps another one than that which drags.</summary>
    void EndDrag()
    {
        if (CarrierOrNone is { IsShown: true, IsHeld: false } hand)
            LetGo(hand.Over?.GetIndex());
    }

    void LetGo(int? onto)
    {
        if (_placement is not { InHand: not null } placement)
            return;
        DraggableIcon? hand = CarrierOrNone;
        hand?.Moved -= ShowPromise;
        DropResult result = placement.LetGo(onto);
        Sfx.Play(result == DropResult.Refused ? SfxId.UI_Error : SfxId.UI_BingoSlotPlace);
        hand?.LetGo(result, changed);
    }

    void ShowPromise() => look.ShowPromise(_placement!); // Only heard while something is being carried.

    void SetInteractable(bool interactable)
    {
        foreach (BingoSlotUI slot in _slots)
            slot.SetInteractable(interactable);
    }
}
