namespace OutGame.Backend;

/// <summary>Nobody has to remember what waits for the server: it is looked at every two seconds.</summary>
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
