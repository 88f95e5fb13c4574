using System.Collections;
using Engine;

namespace OutGame.Backend;

/// <summary>Nobody has to remember what waits for the server: it is looked at every two seconds.</summary>
public sealed class OutboundWatch : Singleton<OutboundWatch>
{
    const float LookSeconds = 2;

    protected override void Started() => Run(Co_Look());

    static IEnumerator Co_Look()
    {
        while (true)
        {
            DurableOutboundQueue.FlushDue();
            yield return Wait.RealSeconds(LookSeconds);
        }
    }
}
