using OutGame.Analytics;

/// <summary>Asks where players come from, and keeps what it is told.</summary>
public sealed class ToldAttribution : IAttributionService
{
    /// <summary>With the attributes of both kinds.</summary>
    public List<(string Name, IReadOnlyDictionary<string, object> Told)> Events { get; } = [];
    public Action<IReadOnlyDictionary<string, object?>>? Found { get; private set; }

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

    public void SetOnAttributionReceived(Action<IReadOnlyDictionary<string, object?>> received) => Found = received;
}
