namespace OutGame.Backend;

/// <summary>Looks every two seconds for items of the queue that are due.</summary>
public sealed class OutboundWatch : Singleton<OutboundWatch>
{
    const double LookSeconds = 2;

    double _next;

    protected override void Update()
    {
        if (Clock.RealTime < _next)
            return;
        _next = Clock.RealTime + LookSeconds;
        DurableOutboundQueue.FlushDue();
    }
}
