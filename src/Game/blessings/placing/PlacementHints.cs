using Engine;

/// <summary>Nothing else says that the new one wants to be carried to the board.</summary>
sealed class PlacementHints(BlessBingoPopupController screen)
{
    const float BeckonEverySeconds = 2.2f,
        MissingSeconds = 2.5f,
        StaysSeconds = 4;

    double _beckonsFrom;
    bool _wasHandedOver;

    BingoSlotUI Source => screen.view.SourceBlessSlot;

    /// <summary>Another one waits there.</summary>
    public void Begin() => _wasHandedOver = false;

    /// <param name="isIdle">It waits, and nobody has it in hand.</param>
    /// <param name="isReady">It can go at once.</param>
    public void Update(bool isIdle, bool isReady)
    {
        double later = screen.Clock.RealTime + BeckonEverySeconds;
        bool wasHandedOver = isIdle && isReady && TryHandOver();
        if (!isIdle || wasHandedOver)
        {
            _beckonsFrom = later;
            return;
        }
        if (!screen.Clock.IsRealOver(_beckonsFrom))
            return;
        _beckonsFrom = later;
        Source.PlayBeckon();
    }

    public void SayWhatIsMissing()
    {
        _beckonsFrom = screen.Clock.RealTime;
        PopupCanvasManager.Instance.ShowSystemMessageHere("board.missing", MissingSeconds);
    }

    /// <summary>The hero had it before, and would lose it.</summary>
    public void SayWhatStays()
    {
        screen.view.RemoveSlot.PlayRefusal();
        PopupCanvasManager.Instance.ShowSystemMessageHere("board.stays", StaysSeconds);
    }

    /// <summary>
    /// Whoever plays with keys has it in hand, where it can go. If only a curse waits for it, he sees that it is next.
    /// </summary>
    bool TryHandOver()
    {
        if (_wasHandedOver || Game.Own<LastHand>().Now != Hand.Keys)
            return false;
        if (!screen.view.IsOpen || UIManager.Instance.CurrentOpenPopup != screen.view)
            return false;
        if (screen.OfferedAtOnce is not { } slot)
        {
            KeyCursor.InstanceOrNone?.Offer(Source);
            _wasHandedOver = true;
            return false;
        }
        return _wasHandedOver = KeyCursor.InstanceOrNone?.Carry(Source, slot) == true;
    }
}
