namespace Audio.BGM;

/// <summary>
/// Passes the events of the music on, one at a time: the most urgent first, and equally urgent ones in the order in
/// which they were raised. Events wait here until <see cref="Open"/> is called, and while another event is being
/// handled.
/// </summary>
sealed class BgmEventQueue(Action<BgmEvent, BgmContext> handle)
{
    readonly List<WaitingEvent> _waiting = [];
    bool _isOpen,
        _isHandling;

    public void Add(BgmEvent happened, BgmContext context)
    {
        BgmEventPriority priority = PriorityOf(happened);
        // Never waits, not even for the event that is being handled.
        if (priority == BgmEventPriority.Critical)
        {
            _waiting.Clear();
            handle(happened, context);
            return;
        }
        int place = _waiting.Count;
        while (place > 0 && _waiting[place - 1].Priority < priority)
            place--;
        _waiting.Insert(place, new(happened, context, priority));
        if (_isOpen)
            HandleAll();
    }

    public void Open()
    {
        _isOpen = true;
        HandleAll();
    }

    public void Clear() => _waiting.Clear();

    void HandleAll()
    {
        if (_isHandling)
            return;
        _isHandling = true;
        try
        {
            while (_waiting.Count > 0)
            {
                WaitingEvent next = _waiting[0];
                _waiting.RemoveAt(0);
                handle(next.Event, next.Context);
            }
        }
        finally
        {
            _isHandling = false;
        }
    }

    static BgmEventPriority PriorityOf(BgmEvent happened) =>
        happened switch
        {
            BgmEvent.Resurrected or BgmEvent.StopBgm => BgmEventPriority.Critical,
            BgmEvent.PlayerDied => BgmEventPriority.High,
            // The game begins with the title's music unless another place has asked for its own.
            BgmEvent.AppBoot or BgmEvent.LowHp or BgmEvent.HpRecovered or BgmEvent.Pause or BgmEvent.Resume =>
                BgmEventPriority.Background,
            _ => BgmEventPriority.Normal,
        };

    readonly record struct WaitingEvent(BgmEvent Event, BgmContext Context, BgmEventPriority Priority);
}
