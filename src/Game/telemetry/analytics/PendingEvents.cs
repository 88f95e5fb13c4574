/*
 * Holds up to 100 events in the order they came, until Flush hands them to a sink and empties the
 * list. Further ones are only counted, and Flush logs that count beside the number of failed
 * writes.
 */
using Engine;

namespace OutGame.Analytics;

/// <summary>
/// Events that were told before any can be written. When there are too many, the oldest stay: they tell of the start.
/// </summary>
public sealed class PendingEvents
{
    const int Most = 100,
        RefusalsForWarning = 25;

    readonly List<(string Name, AnalyticsParam[] Parameters)> _events = [];
    int _refused;

    public void Add(string name, AnalyticsParam[] parameters)
    {
        if (_events.Count < Most)
        {
            _events.Add((name, parameters));
            return;
        }
        _refused++;
        // Warns at the first refusal, then at 25, 50, 75 and so on, so that a flood of events
        // doesn't flood the log too.
        if (_refused == 1 || _refused % RefusalsForWarning == 0)
            Log.Warning(
                $"{AnalyticsEventManager.LogPrefix} pending queue full ({Most}) — dropped {_refused} events so far "
                    + $"(latest: {name})"
            );
    }

    public void Flush(IAnalyticsSink into)
    {
        int failed = 0;
        foreach ((string name, AnalyticsParam[] parameters) in _events)
            try
            {
                into.Write(name, parameters);
            }
            catch (Exception)
            {
                // One failing event doesn't hold up the rest. It isn't tried again, as the list is
                // cleared below.
                failed++;
            }
        if (failed > 0 || _refused > 0)
            Log.Warning(
                $"{AnalyticsEventManager.LogPrefix} FlushPendingEvents sent={_events.Count - failed} "
                    + $"failed={failed} droppedBeforeInit={_refused}"
            );
        _events.Clear();
    }
}
