using Engine;

namespace OutGame.Analytics;

/// <summary>
/// A service that knows from where players come, and is told what they do then. The game itself brings none along.
/// </summary>
public interface IAttributionService
{
    /// <param name="semanticAttributes">What the service's own events tell by its own names. Null for ours.</param>
    void TrackEvent(
        string category,
        IReadOnlyDictionary<string, object>? semanticAttributes,
        IReadOnlyDictionary<string, object> customAttributes
    );

    /// <param name="received">Called in play with what the service has found out about this installation.</param>
    void SetOnAttributionReceived(Action<IReadOnlyDictionary<string, object?>> received);
}

/// <summary>Gives an <see cref="IAttributionService"/> its copy of events.</summary>
public static class AirbridgeEventMirror
{
    const string LogPrefix = "[Airbridge][Analytics]";

    /// <summary>How the names begin that the service gives by itself.</summary>
    internal const string ReservedNames = "airbridge.";

    /// <param name="semanticAttributes">Only for events that the service knows by itself.</param>
    public static void Track(
        string eventName,
        IReadOnlyList<AnalyticsParam> parameters,
        IReadOnlyDictionary<string, object>? semanticAttributes = null
    )
    {
        if (Game.Find<IAttributionService>() is not { } service)
            return;
        try
        {
            var attributes = new Dictionary<string, object>();
            foreach (AnalyticsParam parameter in parameters)
                if (!parameter.FirebaseOnly)
                    attributes[parameter.Name] = parameter.ToAirbridgeValue();
            service.TrackEvent(eventName, semanticAttributes, attributes);
        }
        catch (Exception problem)
        {
            Log.Warning($"{LogPrefix} '{eventName}' is lost: {problem.GetType().Name}: {problem.Message}");
        }
    }

    /// <summary>Adds what every event tells. That is put together only when there is a service to read it.</summary>
    internal static void Track(
        string eventName,
        AnalyticsParam[] parameters,
        AnalyticsSession session,
        long occurredAtMs
    )
    {
        if (Game.Find<IAttributionService>() is null)
            return;
        var all = new List<AnalyticsParam>(parameters.Length + AnalyticsCommon.MostParameters);
        all.AddRange(parameters);
        AnalyticsCommon.Add(all, session, occurredAtMs);
        Track(eventName, all);
    }
}
