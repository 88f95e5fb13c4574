using Engine;

/// <summary>Shows and says that the new blessing wants to be carried to the board.</summary>
sealed class PlacementHints(BlessBingoPopupController screen)
{
    const float BeckonEverySeconds = 2.2f,
        MissingSeconds = 2.5f,
        StaysSeconds = 4;

    double _beckonsFrom;
    bool _wasHandedOver;

    BingoSlotUI Source => screen.view.SourceBlessSlot;

    /// <summary>Another blessing waits to be laid.</summary>
    public void Begin() => _wasHandedOver = false;

    /// <param name="isIdle">The blessing waits, and nobody has it in hand.</param>
    /// <param name="isReady">The blessing can be carried at once.</param>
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

    /// <summary>Says that the hero would lose a blessing that he had before.</summary>
    public void SayWhatStays()
    {
        screen.view.RemoveSlot.tile?.Refuse();
        PopupCanvasManager.Instance.ShowSystemMessageHere("board.stays", StaysSeconds);
    }

    /// <summary>
    /// Keys hold the blessing over the slot where it can go. If only a cursed slot is free, they stay with the
    /// blessing, and the player decides.
    /// </summary>
    bool TryHandOver()
    {
        if (_wasHandedOver || Game.Own<LastHand>().Now != Hand.Keys)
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
