using Engine;

/// <summary>Shows that the new blessing must be carried to the board, as long as the player does nothing.</summary>
sealed class PlacementHints(BlessBingoPopupController screen)
{
    const float BeckonEverySeconds = 2.2f,
        MissingSeconds = 2.5f,
        StaysSeconds = 4;

    double _beckonsFrom;
    bool _wasHandedOver;

    public static bool AreForKeys => Game.Own<LastHand>().Now == Hand.Keys;

    BingoSlotUI Source => screen.view.SourceBlessSlot;

    /// <summary>Call this for each new blessing.</summary>
    public void Begin() => _wasHandedOver = false;

    /// <param name="isIdle">The blessing still waits beside the board, and isn't being dragged.</param>
    /// <param name="isReady">
    /// The screen has been open for long enough that the key cursor may lift the blessing.
    /// </param>
    public void Update(bool isIdle, bool isReady)
    {
        double later = screen.Clock.RealTime + BeckonEverySeconds;
        bool isCarried = isIdle && isReady && TryHandOver();
        if (!isIdle || isCarried)
        {
            _beckonsFrom = later;
            return;
        }
        if (!screen.Clock.IsRealOver(_beckonsFrom))
            return;
        _beckonsFrom = later;
        Source.tile?.Beckon();
    }

    public void SayWhatIsMissing()
    {
        _beckonsFrom = screen.Clock.RealTime;
        PopupCanvasManager.Instance.ShowSystemMessageHere("board.missing", MissingSeconds);
    }

    /// <summary>Warns that the hero would lose a blessing.</summary>
    /// <param name="isFed">A curse would eat it; otherwise it would be left behind.</param>
    public void SayWhatIsLost(BlessInstance lost, bool isFed)
    {
        foreach (BingoSlotUI slot in screen.view.CurrentBoard.slots.Append(screen.view.RemoveSlot))
            if (slot.GetCurrentBless() == lost)
                slot.tile?.Refuse();
        PopupCanvasManager.Instance.ShowSystemMessageHere(isFed ? "board.fed" : "board.stays", StaysSeconds);
    }

    /// <summary>
    /// For players who use keys, lifts the blessing and holds it over the slot that is suggested. If only a cursed slot
    /// is free, the cursor stays on the blessing, and the player decides.
    /// </summary>
    bool TryHandOver()
    {
        if (_wasHandedOver || !AreForKeys)
            return false;
        if (UIManager.Instance.CurrentOpenPopup != screen.view)
            return false;
        if (screen.OfferedAtOnce is not { } slot)
        {
            KeyCursor.Instance.Offer(Source);
            _wasHandedOver = true;
            return false;
        }
        _wasHandedOver = KeyCursor.Instance.Carry(Source, slot);
        return _wasHandedOver;
    }
}
