using Engine;

namespace OutGame.Analytics;

/// <summary>Whoever knows from where players come, and may be told what they do then. This game asks nobody.</summary>
public interface IAttributionService
{
    /// <param name="semanticAttributes">Those that it names itself, for events of its own. Null for ours.</param>
    void TrackEvent(
        string category,
        IReadOnlyDictionary<string, object>? semanticAttributes,
        IReadOnlyDictionary<string, object> customAttributes
    );

    /// <summary>What it has found out about this installation; any thread may tell it.</summary>
    void SetOnAttributionReceived(Action<IReadOnlyDictionary<string, object?>?> received);
}

/// <summary>The copy of events for those who ask where players come from.</summary>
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
        if (string.IsNullOrEmpty(eventName) || Game.Find<IAttributionService>() is not { } service)
            return;
        try
        {
            var attributes = new Dictionary<string, object>();
            foreach (AnalyticsParam parameter in parameters)
                if (!string.IsNullOrEmpty(parameter.Name) && !parameter.FirebaseOnly)
                    attributes[parameter.Name] = parameter.ToAirbridgeValue();
            service.TrackEvent(eventName, semanticAttributes, attributes);
        }
        catch (Exception problem)
        {
            Log.Warning($"{LogPrefix} '{eventName}' 전송 실패(무시): {problem.GetType().Name}: {problem.Message}");
        }
    }

    /// <summary>With what every event tells, which is only put together for somebody.</summary>
    internal static void Track(
        string eventName,
        AnalyticsParam[] parameters,
        AnalyticsSession session,
        long occurredAtMs
    )
    {
        if (Game.Find<IAttributionService>() is null)
            return;
        var all = new List<AnalyticsParam>(parameters.Length + AnalyticsCommon.Most);
        all.AddRange(parameters);
        AnalyticsCommon.Add(all, session, occurredAtMs);
        Track(eventName, all);
    }
}
