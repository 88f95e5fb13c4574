using OutGame.Analytics;

/// <summary>Stands in for the service that finds out where players come from, and keeps what it is told.</summary>
public sealed class ToldAttribution : IAttributionService
{
    /// <summary>With the attributes of both kinds.</summary>
    public List<(string Name, IReadOnlyDictionary<string, object> Told)> Events { get; } = [];
    public Action<IReadOnlyDictionary<string, object?>>? Received { get; private set; }

    public void TrackEvent(
        string category,
        IReadOnlyDictionary<string, object>? semanticAttributes,
        IReadOnlyDictionary<string, object> customAttributes
    ) =>
        Events.Add(
            (
                category,
                new Dictionary<string, object>(
                    (semanticAttributes ?? new Dictionary<string, object>()).Concat(customAttributes)
                )
            )
        );

    public void SetOnAttributionReceived(Action<IReadOnlyDictionary<string, object?>> received) => Received = received;
}
